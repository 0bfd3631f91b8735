#include "server/links/map_link.h"

#include <set>

#include "server/commands.h"
#include "server/map/battlefields.h"

namespace game::server {

// One client's link to the world map.
class MapConnection : public Connection {
 public:
  MapConnection(MapDesk& desk, asio::ip::tcp::socket socket) : Connection(std::move(socket)), desk_(desk) {}

  void say(const XSONObject& message) { send(encodeFrame(obj({{"c", "valor"}}), encodeBody(message, key))); }

  std::string uuid, key;          // known from the first frame on
  std::string activeBattlefield;  // id of the battlefield on the client's screen
  std::set<std::string> pushed;   // since the last pull, each once: a suspended client would get thousands

 private:
  void received(std::string_view bytes) override {
    frames_.feed(bytes);
    while (const auto frame = frames_.next())
      desk_.received(std::static_pointer_cast<MapConnection>(shared_from_this()), *frame);
  }

  MapDesk& desk_;
  FrameReader frames_;
};

MapDesk::MapDesk(World& world) : world_(world) {
  world.battlefields->push = [this](const auto& uaid, const auto& uuid, const auto& content) {
    push(uaid, uuid, content);
  };
}

MapDesk::~MapDesk() { world_.battlefields->push = nullptr; }

void MapDesk::received(const std::shared_ptr<MapConnection>& from, const Frame& frame) {
  const auto uuid = frame.header["u"].str("");
  if (from->uuid.empty()) {
    const auto key = world_.mapKeys.find(uuid);
    if (key == world_.mapKeys.end()) throw BadFrame("nobody who may see the map");
    from->uuid = uuid;
    from->key = key->second;
  }
  const auto body = decodeRequest(frame.body, from->key);
  if (uuid != from->uuid || !body) throw BadFrame("a frame of somebody else");
  connections_[uuid] = from;

  const auto service = (*body)["ServiceName"].str("");
  auto answer = obj({{"ServiceName", service}, {"request", "success"}});
  try {
    if (service == "Pull") {
      from->pushed.clear();
      const auto news = world_.battlefields->pull(uuid, (*body)["activeArena"]);
      world_.store.save();  // a server that is killed now must not pay the same income again under a new key
      add(answer, news);
    }
    if (service == "EnterArena") from->activeBattlefield = (*body)["activeUAID"].str();
    if (service == "QuitArena") from->activeBattlefield.clear();
  } catch (const std::runtime_error&) {  // refused, or a member is missing
    answer.SetField("request", "failed");
  }
  from->say(answer);
}

void MapDesk::push(const std::string& uaid, const std::string& uuid, const XSONObject& content) {
  const auto found = connections_.find(uuid);
  if (found == connections_.end()) return;
  const auto connection = found->second.lock();
  if (!connection) {
    connections_.erase(found);
  } else if (connection->activeBattlefield == uaid && connection->pushed.insert(content.ToString()).second) {
    connection->say(obj({{"ServiceName", "Push"}, {"request", "success"}, {"PushContent", content}}));
  }
}

std::shared_ptr<Connection> makeMapConnection(MapDesk& desk, asio::ip::tcp::socket socket) {
  return std::make_shared<MapConnection>(desk, std::move(socket));
}

}  // namespace game::server
