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

// The chat rooms with their listeners and last messages. Every player has three: those of the brotherhood, of
// the nation and of the world. Computer players answer now and then.
class ChatRooms {
 public:
  explicit ChatRooms(World& world);

  // `speaker` is the account that this connection has proved to belong to; empty until then, and set here.
  void received(const std::shared_ptr<Connection>& from, std::string& speaker, const XSONObject& message);

 private:
  struct Listener {
    std::weak_ptr<Connection> link;
    std::string uuid;  // may have left the brotherhood or nation since
  };
  struct Room {
    std::string channel, gid;
    XSONObject history;  // the last messages
    std::vector<Listener> listeners;
  };
  Room* roomFor(const Account& account, const XSONObject& message);  // null when the player may not enter it
  void say(Room& room, const XSONObject& sender, std::string_view text);
  void postAsComputerPlayer(Room& room);

  World& world_;
  XSONObject histories_;  // {room: its messages}, as saved
  std::map<std::string, Room> rooms_;
};

std::shared_ptr<Connection> makeChatConnection(ChatRooms& rooms, asio::ip::tcp::socket socket);

}  // namespace game::server
