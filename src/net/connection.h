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

// The one thread that moves the bytes of all links. It runs while somebody holds it.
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

// A TCP connection. What happens to it is told on the I/O thread, also for a moment after its end.
class Connection {
 public:
  struct Ears {
    std::function<void(bool ipv6)> connected;
    std::function<void(std::string_view bytes)> received;  // what it throws ends the connection
    std::function<void()> written;                         // one of the given messages has left
    std::function<void(const std::string& why)> ended;     // once, by the other side or a fault
  };

  Connection(Route route, Ears ears);
  ~Connection();
  Connection(const Connection&) = delete;
  Connection& operator=(const Connection&) = delete;

  // Messages leave in their order, once the connection stands. `make` packs one on the I/O thread.
  void write(std::function<std::string()> make);

 private:
  struct Wire;
  std::shared_ptr<IoThread> thread_;
  std::shared_ptr<Wire> wire_;
};

}  // namespace game
