#pragma once

#define ASIO_STANDALONE
#include <asio.hpp>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace game::server {

// A client's connection to one port. Received bytes are passed on as they arrive; messages are sent whole and
// in order. Closes when the client disconnects, is silent for long, or reads too slowly.
class Connection : public std::enable_shared_from_this<Connection> {
 public:
  explicit Connection(asio::ip::tcp::socket socket);
  virtual ~Connection() = default;

  void open();
  void send(std::string bytes);
  void close();
  // This machine's address, as the client reaches it.
  std::string address() const;

 protected:
  virtual void received(std::string_view bytes) = 0;  // an exception closes the connection
  virtual void closed() {}

 private:
  void read();
  void write();
  void watch();

  asio::ip::tcp::socket socket_;
  asio::steady_timer silenceTimer_;
  std::array<char, 1 << 16> in_;
  std::deque<std::string> out_;
  size_t unsentBytes_ = 0;  // bytes in `out_`
};

// Listens on one port and makes a connection for each client.
class Listener {
 public:
  using Make = std::function<std::shared_ptr<Connection>(asio::ip::tcp::socket)>;

  Listener(asio::io_context& io, const std::string& address, uint16_t port, Make make);
  uint16_t port() const { return port_; }

 private:
  void accept();

  asio::ip::tcp::acceptor acceptor_;
  uint16_t port_;
  asio::steady_timer pause_;
  Make make_;
};

}  // namespace game::server
