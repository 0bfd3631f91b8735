#include "test_client.h"

#define ASIO_STANDALONE
#include <asio.hpp>

#include "data/ciphers.h"
#include "engine/random.h"

namespace game {

TestClient::TestClient(const Server& server) : key(randomKey()), port_(server.port()) {
  const auto opened = exchange(XSONObject::obj({{"c", "bluemoon"}, {"v", "1"}})).header;
  session = opened["sessionID"].str();
  const auto wrapped = toBase64(rsaEncrypt(key, opened["xmlPubicKey"].str()).value());
  keyAnswer =
      decodeBody(exchange(XSONObject::obj({{"c", "sandbird"}, {"i", session}, {"r", wrapped}})).body, key)
          .value();
}

Frame TestClient::exchange(const XSONObject& header, const std::string& body) const {
  asio::io_context io;
  asio::ip::tcp::socket socket(io);
  socket.connect({asio::ip::make_address("127.0.0.1"), port_});
  asio::write(socket, asio::buffer(encodeFrame(header, body)));
  FrameReader frames;
  char bytes[4096];
  while (true) {
    if (auto frame = frames.next()) return *frame;
    frames.feed({bytes, socket.read_some(asio::buffer(bytes))});
  }
}

XSONObject TestClient::ask(const std::string& service, XSONObject body) {
  body.SetField("serviceClass", "Service" + service);
  if (!uuid.empty()) {
    body.AddField("uuid", uuid);
    body.AddField("password", password);
  }
  const auto answer =
      exchange(XSONObject::obj({{"c", "bluebird"}, {"i", session}, {"v", "1"}}), encodeBody(body, key));
  if (answer.header["c"].str() != "bluebird") return {};
  return decodeBody(answer.body, key).value();
}

XSONObject TestClient::keep(const XSONObject& answer) {
  if (answer["player"].exists()) {
    const auto info = answer["player"]["playerInfo"];
    uuid = info["uuid"].str();
    username = info["username"].str();
    password = info["password"].str();
  }
  return answer;
}

XSONObject TestClient::enrollGuest(const std::string& language) {
  return keep(ask("AutoRegister",
                  XSONObject::obj({{"permKey", randomKey()}, {"memKey", 7}, {"clientLng", language}})));
}

XSONObject TestClient::enroll(const std::string& name, const std::string& secret) {
  return keep(ask("Register", XSONObject::obj({{"username", name},
                                               {"password", secret},
                                               {"nation", "US"},
                                               {"invitationCode", ""},
                                               {"latitude", 3890},
                                               {"longitude", -7704},
                                               {"permKey", randomKey()},
                                               {"memKey", 7}})));
}

XSONObject TestClient::login(const std::string& name, const std::string& secret) {
  return keep(ask("Login", XSONObject::obj({{"username", name}, {"password", secret}})));
}

XSONObject TestClient::heartbeat(const XSONObject& playerData) {
  return ask("Heartbeat", XSONObject::obj({{"playerData", playerData},
                                           {"sessionID", session},
                                           {"gameSettingsVersion", 1},
                                           {"beat", ++beats_}}));
}

XSONObject TestClient::firstHeartbeat(const XSONObject& playerData) {
  return ask("Heartbeat", XSONObject::obj({{"playerData", playerData},
                                           {"heartbeatInitSession", session},
                                           {"gameSettingsVersion", 1}}));
}

XSONObject TestClient::operate(const std::string& uaid, const char* command, XSONObject body) {
  body.SetField("cmd", command);
  body.AddField("uaid", uaid);
  return ask("RTSOperation", body);
}

XSONObject TestClient::march(const std::string& uaid, const std::string& from, const std::string& to,
                             int units, const std::string& way) {
  const auto unit = XSONObject::obj({{"own", units}, {"unitPhase", 6}, {"unitType", "heavyInfantry"}});
  constexpr int asSoonAsPossible = 1;
  return operate(
      uaid, "rtsDeploy",
      XSONObject::obj({{"marchData", XSONObject::obj({{"units", XSONObject::obj({{"ModernHeavy", unit}})},
                                                      {"uaid", uaid},
                                                      {"sourceCity", from},
                                                      {"targetCity", to},
                                                      {"originalMarchEnd", asSoonAsPossible},
                                                      {"ucid", way}})}}));
}

struct TestLink::Socket {
  asio::io_context io;
  asio::ip::tcp::socket end{io};
  LengthCutter cutter{leastFrame, frameCap};
};

TestLink::TestLink(uint16_t port) : socket_(std::make_unique<Socket>()) {
  socket_->end.connect({asio::ip::make_address("127.0.0.1"), port});
}
TestLink::~TestLink() = default;

void TestLink::write(const std::string& bytes) { asio::write(socket_->end, asio::buffer(bytes)); }

std::string TestLink::read() {
  char bytes[4096];
  while (true) {
    if (const auto message = socket_->cutter.next()) return std::string(*message);
    socket_->cutter.feed({bytes, socket_->end.read_some(asio::buffer(bytes))});
  }
}

void TestChat::say(const XSONObject& message) { write(withLength(gzip(message.ToString()))); }

XSONObject TestChat::hear() { return XSONObject::Parse(gunzip(read(), frameCap).value()); }

TestMap::TestMap(const Server& server, const TestClient& player)
    : TestLink(server.mapPort()), uuid_(player.uuid), key_(player.key) {}

void TestMap::say(const std::string& service, XSONObject message) {
  message.SetField("ServiceName", service);
  write(encodeFrame(XSONObject::obj({{"c", "valor"}, {"v", "1"}, {"u", uuid_}}), encodeBody(message, key_)));
}

XSONObject TestMap::hear() {
  while (true) {
    FrameReader frames;
    frames.feed(withLength(read()));
    const auto body = decodeBody(frames.next()->body, key_).value();
    if (body["ServiceName"].str() != "Push") return body;
  }
}

}  // namespace game
