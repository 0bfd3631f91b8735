#pragma once

#include <optional>

#include "server_test.h"

namespace game {

// A server with Ada on the first world battlefield.
class MapFixture : public ServerTest {
 protected:
  MapFixture() {
    ada.emplace(server);
    ada->enroll("Ada", "secret1");
    EXPECT_EQ(ada->ask("InitRTSSession", obj({{"sessionKey", ada->key}}))["request"].str(), "success");
    uaid = roomOf("World", *ada);
    battlefield = operate("joinArena")["activeArenaData"];
  }

  XSONObject operate(TestClient& who, const char* command, XSONObject body = XSONObject::obj()) {
    return who.operate(uaid, command, body);
  }
  XSONObject operate(const char* command, const XSONObject& body = XSONObject::obj()) {
    return operate(*ada, command, body);
  }

  XSONObject lobby(TestClient& who) { return operate(who, "getAvailableArenaList")["availableArenas"]; }
  // Id of the last battlefield of a kind that the player may enter; empty when there is none.
  std::string roomOf(std::string_view type, TestClient& who) {
    std::string found;
    for (const auto& [none, room] : lobby(who)["arenaList"])
      if (room["arenaType"].str() == type) found = room["uaid"].str();
    return found;
  }

  XSONObject march(TestClient& who, const char* from, const char* to, int units) {
    return who.march(uaid, from, to, units);
  }
  XSONObject march(const char* from, const char* to, int units) { return march(*ada, from, to, units); }

  XSONObject seen(TestClient& who) { return operate(who, "getRTSArenaStandardData")["activeArenaData"]; }
  XSONObject city(const char* key) { return seen(*ada)["cities"][key]; }
  XSONObject own(const char* key) { return seen(*ada)["player"]["cities"][key]; }

  std::optional<TestClient> ada;
  std::string uaid;
  XSONObject battlefield;
};

}  // namespace game
