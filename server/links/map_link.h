#pragma once

#include <map>
#include <memory>
#include <string>

#include "net/frame.h"
#include "server/links/connection.h"

namespace game::server {

class MapConnection;
class World;

// The connections of all players who have the world map open, and the answers to their requests.
class MapDesk {
 public:
  explicit MapDesk(World& world);
  ~MapDesk();

  void received(const std::shared_ptr<MapConnection>& from, const Frame& frame);

 private:
  void push(const std::string& uaid, const std::string& uuid, const XSONObject& content);

  World& world_;
  std::map<std::string, std::weak_ptr<MapConnection>> connections_;  // by uuid
};

std::shared_ptr<Connection> makeMapConnection(MapDesk& desk, asio::ip::tcp::socket socket);

}  // namespace game::server
