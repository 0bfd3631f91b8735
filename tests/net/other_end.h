#pragma once

#define ASIO_STANDALONE
#include <asio.hpp>
#include <string>
#include <string_view>

namespace game {

// The other end of a long link, on a port of its own. A test reads and writes the bytes itself.
class RawLinkEnd {
 public:
  int port() const { return acceptor_.local_endpoint().port(); }

  bool accept() {  // false when no connection waits
    std::error_code error;
    acceptor_.non_blocking(true);
    acceptor_.accept(socket_ = asio::ip::tcp::socket(io_), error);
    return !error;
  }
  void say(std::string_view bytes) { asio::write(socket_, asio::buffer(bytes)); }
  std::string heard() {  // since the last call
    std::error_code error;
    std::string bytes(socket_.available(error), '\0');
    bytes.resize(socket_.read_some(asio::buffer(bytes), error));
    return bytes;
  }

 private:
  asio::io_context io_;
  asio::ip::tcp::acceptor acceptor_{io_, {asio::ip::address_v4::loopback(), 0}};
  asio::ip::tcp::socket socket_{io_};
};

}  // namespace game
