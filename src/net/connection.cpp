#include "net/connection.h"

#define ASIO_STANDALONE
#include <asio.hpp>
#include <deque>

#include "net/host_search.h"

namespace game {

using asio::ip::tcp;
using Error = const std::error_code&;
using Places = tcp::resolver::results_type;

struct IoThread::Engine {
  asio::io_context io{1};
  asio::executor_work_guard<asio::io_context::executor_type> work{io.get_executor()};
  std::thread thread{[this] { io.run(); }};
};

IoThread::IoThread() : engine_(std::make_unique<Engine>()) {}

IoThread::~IoThread() {
  engine_->io.stop();
  engine_->thread.join();
}

asio::io_context& IoThread::io() const { return engine_->io; }

std::shared_ptr<IoThread> IoThread::shared() {
  static std::mutex lock;
  static std::weak_ptr<IoThread> current;
  const std::lock_guard hold(lock);
  auto thread = current.lock();
  if (!thread) current = thread = std::shared_ptr<IoThread>(new IoThread);
  return thread;
}

// The part of a connection that runs on the I/O thread. It outlives the `Connection` until no operation is
// pending any more.
struct Connection::Wire : std::enable_shared_from_this<Wire> {
  Wire(asio::io_context& io, Route route, Callbacks callbacks)
      : io(io), socket(io), route(std::move(route)), callbacks(std::move(callbacks)) {}

  void begin() {
    using enum Route::Family;
    if (route.family != shown) return find(route.family == v6);
    asio::co_spawn(io, findHost(route.network, ""),
                   [self = shared_from_this()](const std::exception_ptr& fault, const Places& all) {
                     const auto isFour = [](const auto& entry) { return entry.endpoint().address().is_v4(); };
                     self->find(!fault && !all.empty() && std::none_of(all.begin(), all.end(), isFour));
                   });
  }

  void find(bool six) {
    if (over) return;
    asio::co_spawn(
        io, findHost(route.server.host, std::to_string(route.server.port), six ? tcp::v6() : tcp::v4()),
        [self = shared_from_this(), six](const std::exception_ptr& fault, const Places& all) {
          if (fault) return self->end("host not found");
          self->connect(all, six);
        });
  }

  void connect(const Places& places, bool six) {
    if (over) return;
    asio::async_connect(socket, places, [self = shared_from_this(), six](Error error, const tcp::endpoint&) {
      if (error) return self->end(error.message());
      if (self->over) return;
      std::error_code ignored;
      self->socket.set_option(asio::socket_base::keep_alive(true), ignored);
      self->socket.set_option(tcp::no_delay(true), ignored);
      self->open = true;
      self->guarded([&] { self->callbacks.connected(six); });
      self->read();
      self->writeNext();
    });
  }

  void read() {
    if (over) return;
    socket.async_read_some(asio::buffer(in), [self = shared_from_this()](Error error, size_t count) {
      if (error) return self->end(error == asio::error::eof ? "closed by the server" : error.message());
      self->guarded([&] { self->callbacks.received({self->in.data(), count}); });
      self->read();
    });
  }

  void writeNext() {
    if (over || !open || writing || messages.empty()) return;
    guarded([&] { out = messages.front()(); });
    if (over) return;
    messages.pop_front();
    writing = true;
    asio::async_write(socket, asio::buffer(out), [self = shared_from_this()](Error error, size_t) {
      if (error) return self->end(error.message());
      self->writing = false;
      self->guarded([&] { self->callbacks.written(); });
      self->writeNext();
    });
  }

  void guarded(const std::function<void()>& call) {
    if (over) return;
    try {
      call();
    } catch (const std::exception& error) {
      end(error.what());
    }
  }

  void end(const std::string& why) {
    if (over) return;
    const auto ended = std::move(callbacks.ended);
    close();
    ended(why);
  }

  void close() {
    over = true;
    callbacks = {};
    messages.clear();
    std::error_code ignored;
    socket.close(ignored);
  }

  asio::io_context& io;
  tcp::socket socket;
  Route route;
  Callbacks callbacks;
  std::deque<std::function<std::string()>> messages;
  std::string out;
  std::array<char, 1 << 16> in;
  bool open = false, writing = false, over = false;
};

Connection::Connection(Route route, Callbacks callbacks)
    : thread_(IoThread::shared()),
      wire_(std::make_shared<Wire>(thread_->io(), std::move(route), std::move(callbacks))) {
  asio::post(wire_->io, [wire = wire_] { wire->begin(); });
}

Connection::~Connection() {
  asio::post(wire_->io, [wire = wire_] { wire->close(); });
}

void Connection::write(std::function<std::string()> make) {
  asio::post(wire_->io, [wire = wire_, make = std::move(make)]() mutable {
    if (wire->over) return;
    wire->messages.push_back(std::move(make));
    wire->writeNext();
  });
}

}  // namespace game
