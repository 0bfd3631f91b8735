#pragma once

#include <array>
#include <deque>
#include <string>
#include <utility>

#include "net/long_link.h"

namespace game {

enum class Chat : uint8_t { brotherhood, nation, world };

// The link to the message server, with three chats.
class ActiveX : public LongLink {
 public:
  explicit ActiveX(RemoteDatabaseX& r);

  // One chat as the server knows it, with its last messages, oldest first.
  struct Channel {
    std::string name, gid;
    BSONObject msgReceived = BSONObject::arr();
    bool heard = false;  // the history has come on this connection
  };
  const Channel& channel(Chat chat) const { return channels_[size_t(chat)]; }

  void update() override;
  void addMsg(const BSONObject& message);
  void post(Chat chat, std::string_view text);  // kept until the link is connected

  engine::Signal<Chat, const BSONObject&> messageCame;

 private:
  const Address& server() const override;
  void greet() override;
  void sendHeartbeat() override;
  Unpack unpacker() const override;
  void received(Message message) override;
  void join(Chat chat, std::string name, std::string gid);
  void subscribe(const Channel& channel);
  void sendPosts();

  std::array<Channel, 3> channels_;
  std::deque<std::pair<Chat, std::string>> posts_;  // not sent yet
};

}  // namespace game
