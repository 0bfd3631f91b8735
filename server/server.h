#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "data/xson_object.h"
#include "server/options.h"

namespace game {

// A small game server with a sample world, for people who play alone and for tests. It runs in a thread of
// its own; its functions may be called from any other thread.
class Server {
 public:
  explicit Server(ServerOptions options);
  ~Server();  // stops

  void start();  // throws when a port is taken
  void stop();   // what was answered is on disk; `start` begins again with the same ports and world, without
                 // sessions

  uint16_t port() const;
  uint16_t chatPort() const;
  uint16_t mapPort() const;

  int64_t now() const;                 // the world's time in milliseconds since 1970
  void advance(int64_t milliseconds);  // returns when everything that fell due has happened

  // A copy of a player's tree as the server holds it, by account name; no node when there is none.
  XSONObject player(const std::string& username);

  // Puts a message into a player's mailbox, as the game's makers do: `rewards`, `content`, `hotfix`, ...
  void send(const std::string& username, const XSONObject& message);

  // Answers of every command carry these until the next call: maintenance, announcements.
  void setGlobalSettings(const XSONObject& settings);

 private:
  class Running;
  ServerOptions options_;
  std::unique_ptr<Running> running_;
};

}  // namespace game
