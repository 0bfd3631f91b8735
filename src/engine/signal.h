#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

// The base of everything that can be connected to a `Signal`. Its connections end with it.
class Receiver {
 public:
  Receiver() = default;
  Receiver(const Receiver&) {}
  Receiver& operator=(const Receiver&) { return *this; }

  // Expires when the receiver is destroyed or disconnects.
  std::weak_ptr<const int> alive() const;

 protected:
  ~Receiver() = default;
  void disconnectAll() { alive_.reset(); }

 private:
  mutable std::shared_ptr<const int> alive_;
};

// Calls one receiver's function; an exception is reported, and the other receivers are still called.
void callReceiver(const std::function<void()>& call);

// Calls every connected function when something happens. Main thread only.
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
