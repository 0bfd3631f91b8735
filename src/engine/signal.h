#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

// Whatever can be connected to a `Signal`. Its connections end with it.
class Receiver {
 public:
  Receiver() = default;
  Receiver(const Receiver&) {}
  Receiver& operator=(const Receiver&) { return *this; }

  // Empty once the receiver is gone or has let go of its connections.
  std::weak_ptr<const int> alive() const;

 protected:
  ~Receiver() = default;
  void disconnectAll() { alive_.reset(); }

 private:
  mutable std::shared_ptr<const int> alive_;
};

// Runs one receiver's function; what it throws is reported and stops nobody else.
void callReceiver(const std::function<void()>& call);

// Tells whoever is connected that something happened. Main thread only.
template <class... Values>
class Signal {
 public:
  template <class Object, class Base>
  void connect(Object* receiver, void (Base::*operation)(Values...)) {
    connect(receiver, [receiver, operation](Values... values) { (receiver->*operation)(values...); });
  }

  void connect(const Receiver* receiver, std::function<void(Values...)> operation) {
    connections_.push_back({receiver->alive(), std::move(operation)});
  }

  bool connected() const {
    return std::any_of(connections_.begin(), connections_.end(),
                       [](const Connection& c) { return !c.alive.expired(); });
  }

  void operator()(Values... values) {
    std::erase_if(connections_, [](const Connection& c) { return c.alive.expired(); });
    const auto now = connections_;  // receivers may connect and disconnect meanwhile
    for (const auto& connection : now)
      if (!connection.alive.expired()) callReceiver([&] { connection.operation(values...); });
  }

 private:
  struct Connection {
    std::weak_ptr<const int> alive;
    std::function<void(Values...)> operation;
  };
  std::vector<Connection> connections_;
};

}  // namespace engine
