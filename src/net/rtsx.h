#pragma once

#include "net/answers.h"
#include "net/long_link.h"

namespace game {

// The link to the world-map server.
//
//   rtsx->answers.on("rtsxPushCallback", this, &Battlefields::rtsxPushCallback);
//   rtsx->addAndEncodeMsg(BSONObject::obj({{"ServiceName", "EnterArena"}, {"activeUAID", uaid}}));
class RTSX : public LongLink {
 public:
  explicit RTSX(RemoteDatabaseX& r) : LongLink(r, "map link", 30) {}

  void addAndEncodeMsg(const BSONObject& msg);
  void update() override;

  Answers answers{Answers::Unwanted::logged};  // named "rtsx", the answer's ServiceName, "Callback"
  // Emitted after connecting and with each heartbeat: the time to tell the server which battlefield is shown,
  // and to request all that is there.
  engine::Signal<> beat;
  bool allowed = false;  // the server knows the key of this session

 private:
  const Address& server() const override;
  void greet() override;
  void sendHeartbeat() override;
  Unpack unpacker() const override;
  void received(Message message) override;
};

}  // namespace game
