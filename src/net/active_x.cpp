#include "net/active_x.h"

#include "data/ciphers.h"
#include "data/debug_log.h"
#include "data/keep_last.h"
#include "net/frame.h"
#include "net/remote_database_x.h"

namespace game {
namespace {

// A message with these members in their order, and random ones between them.
BSONObject scattered(std::initializer_list<std::pair<std::string_view, BSONObject>> members) {
  auto message = BSONObject::obj();
  addRandomSegment(message);
  for (const auto& [name, value] : members) {
    message.SetField(name, value);
    addRandomSegment(message);
  }
  return message;
}

}  // namespace

ActiveX::ActiveX(RemoteDatabaseX& r) : LongLink(r, "chat link", 3) {}

const Address& ActiveX::server() const { return r.msgServer; }

void ActiveX::greet() {
  const auto server = r.value("serverName").str();
  const auto suffix = server == r.settings.defaultServer ? "" : server;
  const auto nation = r.value("nation").str();
  join(Chat::brotherhood, "Brotherhood", r.value("ubid").str());
  join(Chat::nation, "Nation" + suffix, nation.empty() ? "" : nation + suffix);
  join(Chat::world, "World" + suffix, "World" + suffix);
}

void ActiveX::join(Chat chat, std::string name, std::string gid) {
  auto& channel = channels_[size_t(chat)];
  if (!channel.gid.empty() && gid != channel.gid) {  // drops the old group's messages, and the posts for it
    channel.msgReceived = BSONObject::arr();
    std::erase_if(posts_, [&](const auto& post) { return post.first == chat; });
  }
  channel.name = std::move(name);
  channel.gid = std::move(gid);
  channel.heard = false;
  if (isConnected) subscribe(channel);
}

// Without a group there is nothing to subscribe to. The session id proves who the player is; posts must not
// contain it, as other players receive them.
void ActiveX::subscribe(const Channel& channel) {
  if (channel.gid.empty()) return;
  for (const auto& [command, content] : {std::pair("RegGID", "test"), std::pair("Sub", "")})
    addMsg(scattered({{"Type", "Cmd"},
                      {"Cmd", command},
                      {"GID", channel.gid},
                      {"Channel", channel.name},
                      {"Content", content},
                      {"sessionID", r.run}}));
}

void ActiveX::update() {
  if (isConnected) sendPosts();
  LongLink::update();
  // The player can join and leave a brotherhood while the link is connected, and while it is down.
  const auto& brotherhood = channel(Chat::brotherhood);
  const auto ubid = r.value("ubid").str();
  if (ubid != brotherhood.gid) join(Chat::brotherhood, brotherhood.name, ubid);
}

void ActiveX::sendHeartbeat() {
  addMsg(scattered({{"Type", "Heartbeat"}}));
  for (const auto& channel : channels_)
    if (!channel.heard) subscribe(channel);  // the subscription may have been lost
}

void ActiveX::post(Chat chat, std::string_view text) { posts_.emplace_back(chat, text); }

// Posts go to the channel's present group: before the first connection it had none.
void ActiveX::sendPosts() {
  for (; !posts_.empty(); posts_.pop_front()) {
    const auto& [chat, text] = posts_.front();
    const auto& to = channel(chat);
    addMsg(scattered(
        {{"Type", "Cmd"}, {"Cmd", "Pub"}, {"GID", to.gid}, {"Channel", to.name}, {"Content", text}}));
  }
}

void ActiveX::addMsg(const BSONObject& message) {
  const auto whole = withSender(message);
  xDebug::logRemote("chat link: sends ", whole);
  send([json = whole.ToString()] { return withLength(gzip(oneLine(json))); });
}

LongLink::Unpack ActiveX::unpacker() const {
  return [cutter = std::make_shared<LengthCutter>(leastFrame, frameCap)](std::string_view bytes) {
    std::vector<Message> messages;
    cutter->feed(bytes);
    while (const auto packed = cutter->next()) {
      const auto json = gunzip(*packed, frameCap);
      if (auto message = json ? parsedObject(*json) : std::nullopt)
        messages.push_back({{}, std::move(*message)});
      else
        xDebug::logRemoteError("chat link: a message cannot be read");
    }
    return messages;
  };
}

void ActiveX::received(Message message) {
  const auto& body = message.body;
  const auto& type = body["Type"].str();
  if (type == "Heartbeat") return heartbeatAnswered();
  if (type != "Msg" && type != "MsgHistory") return;
  const auto name = body["Channel"].str();
  for (const auto chat : {Chat::brotherhood, Chat::nation, Chat::world}) {
    auto& channel = channels_[size_t(chat)];
    if (name != channel.name) continue;
    if (chat == Chat::brotherhood && body["GID"].str() != r.value("ubid").str()) continue;
    if (type == "MsgHistory") {
      if (!body["MsgHistory"].IsArray()) return;
      channel.msgReceived = body["MsgHistory"];
      channel.heard = true;
      continue;
    }
    constexpr int most = 50;
    channel.msgReceived.Add(body);
    keepLast(channel.msgReceived, most);
    messageCame(chat, body);
  }
}

}  // namespace game
