#include "net/rtsx.h"

#include "data/debug_log.h"
#include "net/frame.h"
#include "net/remote_database_x.h"

namespace game {

const Address& RTSX::server() const { return r.rtsServer; }

void RTSX::update() {
  LongLink::update();
  answers.update();
}

void RTSX::addAndEncodeMsg(const BSONObject& msg) {
  const auto body = withSender(msg);
  xDebug::logRemote("map link: sends ", body);
  send([json = body.ToString(), key = r.tempkey, version = r.settings.clientVersion,
        uuid = r.value("uuid").str()] {
    const auto header = BSONObject::obj({{"c", "valor"}, {"v", version}, {"u", uuid}});
    return encodeFrame(header, encodeBody(std::string_view(json), key));
  });
}

void RTSX::greet() {
  addAndEncodeMsg(BSONObject::obj({{"ServiceName", "InitRTSSessionPhase2"},
                                   {"uuid", r.value("uuid")},
                                   {"ubid", r.value("ubid")},
                                   {"nation", r.value("nation")}}));
  beat();
}

void RTSX::sendHeartbeat() {
  addAndEncodeMsg(BSONObject::obj({{"ServiceName", "Heartbeat"}}));
  beat();
}

LongLink::Unpack RTSX::unpacker() const {
  return [reader = std::make_shared<FrameReader>(), key = r.tempkey](std::string_view bytes) {
    std::vector<Message> messages;
    reader->feed(bytes);
    while (auto frame = reader->next())
      messages.push_back({std::move(frame->header), decodeBody(frame->body, key).value_or(BSONObject())});
    return messages;
  };
}

void RTSX::received(Message message) {
  r.updateGlobalSettings(message.header);
  if (!message.body.exists()) return xDebug::logRemoteError("map link: a message cannot be read");
  xDebug::logRemote("map link: receives ", message.body);
  const auto service = message.body["ServiceName"].str();
  if (service == "Heartbeat") {
    if (!Answers::isSuccess(message.body))
      xDebug::logRemoteError("map link: the server refuses the heartbeat");
    return heartbeatAnswered();
  }
  answers.add("rtsx" + service + "Callback", std::move(message.body));
}

}  // namespace game
