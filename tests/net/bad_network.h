#pragma once

#define ASIO_STANDALONE
#include <asio.hpp>
#include <atomic>
#include <deque>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "engine/random.h"

namespace game {

// A proxy between the client and its servers that cuts, garbles, repeats, drops or delays data, as bad
// networks do. The seed decides when.
class BadNetwork {
 public:
  BadNetwork(const std::vector<uint16_t>& servers, uint64_t seed) : chance_(seed) {
    for (const auto server : servers) doors_.emplace_back(io_, server);
    thread_ = std::thread([this] {
      for (auto& door : doors_) accept(door);
      io_.run();
    });
  }
  ~BadNetwork() {
    io_.stop();
    thread_.join();
  }

  int port(size_t server = 0) const { return doors_[server].port; }
  std::atomic<bool> isReliable = false;  // passes on everything unchanged
  std::atomic<int> troubles = 0;         // how often it has interfered so far

 private:
  using Socket = asio::ip::tcp::socket;

  struct Door {
    Door(asio::io_context& io, uint16_t server)
        : server(server),
          acceptor(io, {asio::ip::address_v4::loopback(), 0}),
          port(acceptor.local_endpoint().port()) {}
    uint16_t server;
    asio::ip::tcp::acceptor acceptor;
    uint16_t port;
  };

  struct Line {
    explicit Line(Socket socket) : client(std::move(socket)), server(client.get_executor()) {}
    void cut() {
      std::error_code ignored;
      client.close(ignored);
      server.close(ignored);
    }
    Socket client, server;
  };

  void accept(Door& door) {
    door.acceptor.async_accept([this, &door](std::error_code error, Socket client) {
      if (error) return;
      const auto line = std::make_shared<Line>(std::move(client));
      line->server.connect({asio::ip::address_v4::loopback(), door.server}, error);
      if (!error) {
        carry(line, line->client, line->server);
        carry(line, line->server, line->client);
      }
      accept(door);
    });
  }

  void carry(const std::shared_ptr<Line>& line, Socket& from, Socket& to) {
    const auto piece = std::make_shared<std::string>(1 << 16, '\0');
    from.async_read_some(asio::buffer(*piece), [=, this, &from, &to](std::error_code error, size_t count) {
      if (error) return line->cut();
      piece->resize(count);
      lead(*piece);
      if (!isReliable && chance_.whole(0, 12) == 0) {
        ++troubles;
        if (corrupt(*piece)) {
          asio::write(to, asio::buffer(*piece), error);
          return line->cut();
        }
      }
      asio::write(to, asio::buffer(*piece), error);
      carry(line, from, to);
    });
  }

  // Puts this proxy's ports in place of those that a server names, so that all links lead through it.
  void lead(std::string& piece) const {
    for (const auto& door : doors_) {
      const auto named = "@" + std::to_string(door.server);
      if (const auto at = piece.find(named); at != piece.npos)
        piece.replace(at, named.size(), "@" + std::to_string(door.port));
    }
  }

  // Interferes with one piece of data. True when the connection must be cut after it.
  bool corrupt(std::string& piece) {
    const auto somewhere = [&] { return size_t(chance_.whole(0, int64_t(piece.size()))); };
    switch (chance_.whole(0, 5)) {
      case 0:
        piece.resize(somewhere());
        return true;
      case 1:
        piece[somewhere()] ^= char(chance_.whole(1, 256));
        return false;
      case 2:
        piece += piece;
        return false;
      case 3:
        piece.clear();
        return false;
      default:
        std::this_thread::sleep_for(std::chrono::milliseconds(chance_.whole(1, 50)));
        return false;
    }
  }

  engine::Random chance_;
  asio::io_context io_;
  std::deque<Door> doors_;
  std::thread thread_;
};

}  // namespace game
