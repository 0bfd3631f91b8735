#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "net/session.h"

namespace asio {
class io_context;
}

namespace game {

// The I/O thread that all links share. It runs as long as a pointer to it exists.
class IoThread {
 public:
  static std::shared_ptr<IoThread> shared();
  ~IoThread();
  asio::io_context& io() const;

 private:
  IoThread();
  struct Engine;
  std::unique_ptr<Engine> engine_;
};

// A TCP connection. Calls its `Callbacks` on the I/O thread, perhaps still for a moment after its
// destruction.
class Connection {
 public:
  struct Callbacks {
    std::function<void(bool ipv6)> connected;
    std::function<void(std::string_view bytes)> received;  // an exception ends the connection
    std::function<void()> written;                         // one message was sent
    std::function<void(const std::string& why)> ended;     // once, when the server or a fault ends it
  };

  Connection(Route route, Callbacks callbacks);
  ~Connection();
  Connection(const Connection&) = delete;
  Connection& operator=(const Connection&) = delete;

  // Queues a message. Messages are sent in order, once connected. `make` builds the bytes on the I/O thread.
  void write(std::function<std::string()> make);

 private:
  struct Wire;
  std::shared_ptr<IoThread> thread_;
  std::shared_ptr<Wire> wire_;
};

}  // namespace game
