#include "server/links/chat_link.h"

#include <algorithm>

#include "data/ciphers.h"
#include "data/keep_last.h"
#include "data/typed_text.h"
#include "net/frame.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/sample/settings.h"
#include "server/world.h"

namespace game::server {
namespace {

constexpr const char* file = "chats.json";
constexpr size_t mostBytes = 64 << 10, mostLetters = 100;
constexpr int answeredPercent = 15;

std::string packed(const XSONObject& message) { return withLength(gzip(message.ToString())); }

// A player may enter three channels: those of their own brotherhood, of their nation and of the world.
bool mayEnter(const Account& account, const std::string& channel, const std::string& gid) {
  const auto server = account.serverName() == defaultServer ? "" : account.serverName();
  const std::pair<std::string, std::string> own[] = {{"Brotherhood", account.ubid()},
                                                     {"Nation" + server, account.nation() + server},
                                                     {"World" + server, "World" + server}};
  return !gid.empty() && std::ranges::find(own, std::pair(channel, gid)) != std::end(own);
}

class ChatConnection : public Connection {
 public:
  ChatConnection(ChatRooms& rooms, asio::ip::tcp::socket socket)
      : Connection(std::move(socket)), rooms_(rooms) {}

 private:
  void received(std::string_view bytes) override {
    cutter_.feed(bytes);
    while (const auto part = cutter_.next()) {
      const auto json = gunzip(*part, mostBytes);
      const auto message = json ? wellFormedObject(*json) : std::nullopt;
      if (!message) throw BadFrame("no chat message");
      rooms_.received(shared_from_this(), speaker_, *message);
    }
  }

  ChatRooms& rooms_;
  std::string speaker_;
  LengthCutter cutter_{leastFrame, mostBytes};
};

}  // namespace

ChatRooms::ChatRooms(World& world) : world_(world), histories_(world.store.read(file)) {
  if (!histories_.exists()) histories_ = obj();
  for (const auto& key : histories_.keys())  // drops those of brotherhoods that have ended
    if (const std::string brotherhood = "Brotherhood/";
        key.starts_with(brotherhood) && !world.brotherhoods->of(key.substr(brotherhood.size())).exists())
      histories_.RemoveField(key);
  world.store.put(file, histories_);
}

ChatRooms::Room* ChatRooms::roomFor(const Account& account, const XSONObject& message) {
  const auto channel = message["Channel"].str(""), gid = message["GID"].str("");
  if (!mayEnter(account, channel, gid)) return nullptr;
  const auto key = channel + "/" + gid;
  auto& room = rooms_[key];
  if (room.channel.empty()) {
    const bool isNew = !histories_.HasField(key);
    histories_.AddField(key, arr());
    room = {.channel = channel, .gid = gid, .history = histories_[key], .listeners = {}};
    for (int k = 0; k < 3 && isNew; ++k) postAsComputerPlayer(room);
  }
  return &room;
}

void ChatRooms::received(const std::shared_ptr<Connection>& from, std::string& speaker,
                         const XSONObject& message) {
  if (message["Type"].str("") == "Heartbeat") return from->send(packed(obj({{"Type", "Heartbeat"}})));
  const auto* account = world_.accounts.byId(message["SenderID"].str(""));
  if (!account) return;
  if (speaker.empty() && !account->run().empty() && message["sessionID"].str("") == account->run())
    speaker = account->uuid();
  auto* room = speaker == account->uuid() ? roomFor(*account, message) : nullptr;
  if (!room) return;
  const auto command = message["Cmd"].str("");
  if (command == "Sub") {
    from->send(packed(obj({{"Type", "MsgHistory"},
                           {"GID", room->gid},
                           {"Channel", room->channel},
                           {"MsgHistory", room->history.clone()}})));
    std::erase_if(room->listeners, [&](const auto& listener) {
      return listener.link.expired() || listener.link.lock() == from;
    });
    room->listeners.push_back({from, speaker});
  } else if (command == "Pub") {
    const auto text = message["Content"].str("");
    if (text.empty()) return;
    const auto info = account->info();
    say(*room,
        obj({{"SenderID", account->uuid()},
             {"SenderName", account->username()},
             {"SenderNation", account->nation()},
             {"SenderVIPLv", vipLevel(info["vip"]["currentPoints"].n())}}),
        text);
    if (engine::Random().whole(0, 100) < answeredPercent)
      world_.schedule.in(4000, [this, room] { postAsComputerPlayer(*room); });
  }
}

void ChatRooms::say(Room& room, const XSONObject& sender, std::string_view text) {
  auto message = obj({{"Type", "Msg"}, {"GID", room.gid}, {"Channel", room.channel}});
  add(message, sender);
  add(message, {{"Content", firstLetters(text, mostLetters)}, {"TS", world_.now()}});
  room.history.Add(message);
  keepLast(room.history, 50);
  const auto bytes = packed(message);
  std::erase_if(room.listeners, [&](const auto& listener) {
    const auto link = listener.link.lock();
    const auto* account = world_.accounts.byId(listener.uuid);
    const bool stays = link && account && mayEnter(*account, room.channel, room.gid);
    if (stays) link->send(bytes);
    return !stays;
  });
}

void ChatRooms::postAsComputerPlayer(Room& room) {
  constexpr std::string_view lines[] = {"Who joins me against the raiders tonight?",
                                        "My camp is full again. At last!",
                                        "Cavalry beats artillery, trust me.",
                                        "Anyone with ivory to spare?",
                                        "Good fight, well led.",
                                        "The council wants more respect...",
                                        "Shield up, then sleep.",
                                        "Three stars without a loss!"};
  engine::Random chance;
  auto people = world_.opponents.computers();
  std::erase_if(people, [&](const std::string& uuid) {  // keeps those who may enter the room
    if (room.channel == "Brotherhood") return world_.brotherhoods->ubidOf(uuid) != room.gid;
    return room.channel.starts_with("Nation") &&
           !room.gid.starts_with(world_.opponents.info(uuid)["nation"].str());
  });
  if (people.empty()) return;
  const auto& uuid = people[size_t(chance.whole(0, int64_t(people.size())))];
  const auto info = world_.opponents.info(uuid);
  say(room,
      obj({{"SenderID", uuid},
           {"SenderName", info["username"].str()},
           {"SenderNation", info["nation"].str()},
           {"SenderVIPLv", 1}}),
      lines[chance.whole(0, std::size(lines))]);
}

std::shared_ptr<Connection> makeChatConnection(ChatRooms& rooms, asio::ip::tcp::socket socket) {
  return std::make_shared<ChatConnection>(rooms, std::move(socket));
}

}  // namespace game::server
