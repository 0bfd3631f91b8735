#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "data/xson_object.h"
#include "server/links/connection.h"

namespace game::server {

class Account;
class World;

// The chats: who listens to which, and what was said last. Every player has three, his brotherhood's, his
// nation's and that of the world; computer players answer now and then.
class ChatRooms {
 public:
  explicit ChatRooms(World& world);

  // `speaker` is the account for which this connection has proved to stand; empty until then.
  void received(const std::shared_ptr<Connection>& from, std::string& speaker, const XSONObject& message);

 private:
  struct Listener {
    std::weak_ptr<Connection> link;
    std::string uuid;  // he may have lost his place since
  };
  struct Room {
    std::string channel, gid;
    XSONObject history;  // the last messages
    std::vector<Listener> listeners;
  };
  Room* roomFor(const Account& account, const XSONObject& message);  // none for one that is not his
  void say(Room& room, const XSONObject& sender, std::string_view text);
  void answerFromTheComputer(Room& room);

  World& world_;
  XSONObject histories_;  // by room, as the disk keeps them
  std::map<std::string, Room> rooms_;
};

std::shared_ptr<Connection> makeChatConnection(ChatRooms& rooms, asio::ip::tcp::socket socket);

}  // namespace game::server
