#include "server/links/connection.h"

#include "engine/log.h"

namespace game::server {
namespace {

constexpr auto longestSilence = std::chrono::minutes(2);
constexpr size_t mostWaiting = 64 << 20;  // bytes that a client has not taken yet

asio::ip::tcp::acceptor listenOn(asio::io_context& io, const std::string& address, uint16_t port) try {
  return {io, asio::ip::tcp::endpoint(asio::ip::make_address(address), port)};
} catch (const std::system_error& fault) {
  throw std::runtime_error("port " + std::to_string(port) + " of " + address +
                           " cannot be opened: " + fault.code().message());
}

}  // namespace

Connection::Connection(asio::ip::tcp::socket socket)
    : socket_(std::move(socket)), silenceTimer_(socket_.get_executor()) {}

void Connection::open() {
  asio::error_code ignored;
  socket_.set_option(asio::ip::tcp::no_delay(true), ignored);
  watch();
  read();
}

void Connection::watch() {
  silenceTimer_.expires_after(longestSilence);
  silenceTimer_.async_wait([weak = weak_from_this()](asio::error_code stopped) {
    if (const auto self = weak.lock(); self && !stopped) self->close();
  });
}

void Connection::read() {
  socket_.async_read_some(asio::buffer(in_),
                          [self = shared_from_this()](asio::error_code fault, size_t count) {
                            if (fault || !self->socket_.is_open()) return self->close();
                            self->watch();
                            try {
                              self->received({self->in_.data(), count});
                            } catch (const std::exception& wrong) {
                              engine::log().info(std::string("server: a connection closes: ") + wrong.what());
                              return self->close();
                            }
                            self->read();
                          });
}

void Connection::send(std::string bytes) {
  if (!socket_.is_open()) return;
  unsentBytes_ += bytes.size();
  out_.push_back(std::move(bytes));
  if (unsentBytes_ > mostWaiting) return close();
  if (out_.size() == 1) write();
}

void Connection::write() {
  asio::async_write(socket_, asio::buffer(out_.front()),
                    [self = shared_from_this()](asio::error_code fault, size_t) {
                      if (fault) return self->close();
                      self->unsentBytes_ -= self->out_.front().size();
                      self->out_.pop_front();
                      if (!self->out_.empty()) self->write();
                    });
}

void Connection::close() {
  if (!socket_.is_open()) return;
  asio::error_code ignored;
  socket_.shutdown(asio::ip::tcp::socket::shutdown_both, ignored);
  socket_.close(ignored);
  silenceTimer_.cancel();
  closed();
}

std::string Connection::address() const {
  asio::error_code fault;
  const auto here = socket_.local_endpoint(fault);
  return fault ? "127.0.0.1" : here.address().to_string();
}

Listener::Listener(asio::io_context& io, const std::string& address, uint16_t port, Make make)
    : acceptor_(listenOn(io, address, port)),
      port_(acceptor_.local_endpoint().port()),
      pause_(io),
      make_(std::move(make)) {
  accept();
}

void Listener::accept() {
  acceptor_.async_accept([this](asio::error_code fault, asio::ip::tcp::socket socket) {
    if (fault == asio::error::operation_aborted) return;
    if (!fault) {
      make_(std::move(socket))->open();
      return accept();
    }
    // The system is out of sockets: accepting is retried, as other clients may have disconnected by then.
    pause_.expires_after(std::chrono::milliseconds(100));
    pause_.async_wait([this](asio::error_code stopped) {
      if (!stopped) accept();
    });
  });
}

}  // namespace game::server
