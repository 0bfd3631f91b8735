#pragma once

#include <string>

#include "data/xson_object.h"
#include "net/frame.h"
#include "server/server.h"
#include "tests/folder.h"

namespace game {

// A minimal client: one connection for each command, no queue, no retries.
class TestClient {
 public:
  explicit TestClient(const Server& server);  // opens a session and sends its key

  // The answer's body; no node when the server did not accept the frame.
  XSONObject ask(const std::string& service, XSONObject body = XSONObject::obj());
  Frame exchange(const XSONObject& header, const std::string& body = {}) const;

  // These remember the account that the answer contains.
  XSONObject enrollGuest(const std::string& language = "EN");
  XSONObject enroll(const std::string& username, const std::string& password);
  XSONObject login(const std::string& username, const std::string& password);
  XSONObject heartbeat(const XSONObject& playerData = XSONObject::obj());
  XSONObject firstHeartbeat(const XSONObject& playerData);

  // Commands on a battlefield of the world map; armies are heavy infantry of the last phase.
  XSONObject operate(const std::string& uaid, const char* command, XSONObject body = XSONObject::obj());
  XSONObject march(const std::string& uaid, const std::string& from, const std::string& to, int units,
                   const std::string& way = "");

  std::string session, key, uuid, password, username;
  XSONObject keyAnswer;  // the server's answer to the session key

 private:
  XSONObject keep(const XSONObject& answer);
  uint16_t port_;
  int beats_ = 0;  // makes each heartbeat different from the last
};

// A connection that stays open, for the chat or the map.
class TestLink {
 public:
  explicit TestLink(uint16_t port);
  ~TestLink();

 protected:
  void write(const std::string& bytes);
  std::string read();  // the next message without its length

 private:
  struct Socket;
  std::unique_ptr<Socket> socket_;
};

class TestChat : public TestLink {
 public:
  explicit TestChat(const Server& server) : TestLink(server.chatPort()) {}
  void say(const XSONObject& message);
  XSONObject hear();
};

class TestMap : public TestLink {
 public:
  TestMap(const Server& server, const TestClient& player);
  void say(const std::string& service, XSONObject message = XSONObject::obj());
  XSONObject hear();  // pushes are left out
  XSONObject ask(const std::string& service, const XSONObject& message = XSONObject::obj()) {
    say(service, message);
    return hear();
  }

 private:
  std::string uuid_, key_;
};

}  // namespace game
