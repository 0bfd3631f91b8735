#include "server_test.h"

namespace game {
namespace {

using HeartbeatTest = ServerTest;

// Every member of `playerData` has its place in the tree; the player's identity and what only the server sets
// stay as they are.
TEST_F(HeartbeatTest, HeartbeatsAreMerged) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  const auto before = server.player("Ada");
  auto data = obj({{"withUnits", true},
                   {"gem", 77},
                   {"money", obj({{"curPoints", 5}, {"maxPoints", 9}, {"doubleUntil", 0}})},
                   {"tasks", obj({{"task3", obj({{"assigned", 1}, {"done", 1}, {"rewarded", 0}})}})},
                   {"units", before["units"].clone()},
                   {"scrollHarvestTime", 12},
                   {"battleCount", 4},
                   {"rtsItem", obj({{"bomb2", obj({{"unlocked", 1}, {"own", 6}, {"cd", 0}})}})},
                   {"playerItems", obj({{"box1", 2}})},
                   {"interact", obj({{"kingCoin", 3}, {"ubid", "stolen"}})},
                   {"uuid", "other"},
                   {"username", "Eve"},
                   {"prestige", "a text"},
                   {"lastServerTime", server.now()}});
  data["units"]["navy"].SetField("own", 12);
  ASSERT_EQ(resultOf(client.heartbeat(data)), "success");
  const auto after = server.player("Ada");
  EXPECT_EQ(after["playerInfo"]["gem"].n(), 77);
  EXPECT_EQ(after["playerInfo"]["money"]["curPoints"].n(), 5);
  EXPECT_EQ(after["tasks"]["task3"]["done"].n(), 1);
  EXPECT_EQ(after["tasks"].Count(), before["tasks"].Count());
  EXPECT_EQ(after["units"]["navy"]["own"].n(), 12);
  EXPECT_EQ(after["scrolls"]["harvestTime"].n(), 12);
  EXPECT_EQ(after["battles"]["battleCount"].n(), 4);
  EXPECT_EQ(after["playerInfo"]["rts"]["items"]["bomb2"]["own"].n(), 6);
  EXPECT_EQ(after["playerInfo"]["rts"]["items"]["bomb1"]["own"].n(), 3);
  EXPECT_EQ(after["playerInfo"]["items"]["box1"].n(), 2);
  EXPECT_EQ(after["interact"]["kingCoin"].n(), 3);
  EXPECT_EQ(after["interact"]["ubid"].str(), "");
  EXPECT_EQ(after["playerInfo"]["uuid"].str(), client.uuid);
  EXPECT_EQ(after["playerInfo"]["prestige"].n(), 0);
  EXPECT_FALSE(after["playerInfo"].HasField("withUnits"));
}

// A damaged tree on one device must not spread to the player's other devices.
TEST_F(HeartbeatTest, MembersMissingFromAReportAreKept) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  client.heartbeat(XSONObject::Parse(R"({"pvpData": {"usedStamina": 7, "nextReset": "soon"},
    "king": {"chest": {"unlockedSlot": 4}}, "scrolls": {"scroll18": {"scrollStatus": 1}}})"));
  const auto player = server.player("Ada"), info = player["playerInfo"];
  EXPECT_EQ(info["pvpData"]["usedStamina"].n(), 7);
  EXPECT_EQ(info["pvpData"]["currentStamina"].n(), 100);
  EXPECT_GT(info["pvpData"]["nextReset"].n(), server.now());
  EXPECT_EQ(info["king"]["chest"]["unlockedSlot"].n(), 4);
  EXPECT_TRUE(info["king"]["policy"]["slotData"].IsArray());
  EXPECT_EQ(player["scrolls"]["scroll18"]["scrollStatus"].n(), 1);
  EXPECT_EQ(player["scrolls"]["scroll18"]["lv1Count"].n(), 0);
}

// Whatever else a client reports would only burden every opponent who loads the army.
TEST_F(HeartbeatTest, OpponentsSeeOnlyKnownMembersOfAnArmy) {
  TestClient ada(server), bob(server);
  ada.enroll("Ada", "secret1");
  bob.enroll("Bob", "secret2");
  auto units = server.player("Ada")["units"].clone();
  units["navy"].SetField("own", 12);
  units["navy"].SetField("ballast", std::string(100'000, 'x'));
  units.SetField("ballast", std::string(100'000, 'x'));
  units.SetField("broArmy", obj({{"unitType", "navy"}, {"own", 3}, {"ballast", std::string(100'000, 'x')}}));
  ada.heartbeat(obj({{"units", units}}));
  const auto shown = bob.ask("TargetMatch", obj({{"targetUUID", ada.uuid}, {"urid", ""}}))["targetPlayer"];
  EXPECT_EQ(shown["units"]["navy"]["own"].n(), 12);
  EXPECT_EQ(shown["units"]["broArmy"]["own"].n(), 3);
  EXPECT_LT(shown.ToString().size(), 20'000u);
}

TEST_F(HeartbeatTest, WhatBuildingsGiveFollowsTheirLevels) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  auto buildings = server.player("Ada")["buildings"].clone();
  for (const auto& [id, building] : buildings)
    if (building.IsObject()) building["lv"].SetNumber(4);
  buildings["palaceLv"].SetNumber(4);
  client.heartbeat(obj({{"buildings", buildings}}));
  const auto after = server.player("Ada");
  EXPECT_EQ(after["playerInfo"]["palaceLv"].n(), 4);
  EXPECT_EQ(after["battles"]["maxAtkTimes"].n(), 9);
  EXPECT_EQ(after["playerInfo"]["rts"]["maxPopulation"].n(),
            after["Buildings"]["Camp"]["lv4"]["maxPopulation"].n());
}

TEST_F(HeartbeatTest, AttacksAreToldUntilTheClientHasHeardOfThem) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  server.advance(40 * hour);  // the shield ended yesterday
  const auto beat = [&](int number) {
    return client.ask("Heartbeat", obj({{"playerData", obj({{"gem", number}})},
                                        {"sessionID", client.session}}))["playerUpdate"]["newBattles"];
  };
  const auto told = beat(1);
  ASSERT_GE(told.Count(), 1);
  EXPECT_EQ(beat(1).ToString(), told.ToString());  // a retry, as the answer was lost
  EXPECT_EQ(beat(2).Count(), 0);
}

// Letters are sent to each of a player's devices until the player has claimed or deleted them on one.
TEST_F(HeartbeatTest, LettersWaitForEachDevice) {
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  const auto letters = [&](const XSONObject& told = obj()) {
    int count = 0;
    for (const auto& [none, letter] : emperor.heartbeat(told)["playerUpdate"]["messages"])
      count += letter["timeStamp"].exists();
    return count;
  };
  const auto before = letters();
  ASSERT_GT(before, 1);
  const auto first = emperor.heartbeat()["playerUpdate"]["messages"][0]["umid"].str();
  EXPECT_EQ(letters(obj({{"syncKeys", obj({{first, server.now()}})}})), before - 1);
  server.advance(2 * 24 * hour + minute);
  EXPECT_LT(letters(), before - 1);
}

// Letters that came while a player was away expire two days after the player has seen them, on all devices
// alike. Without another heartbeat the answer may have been lost, so they are dated anew.
TEST_F(HeartbeatTest, LettersDoNotExpireWhileThePlayerIsAway) {
  TestClient(server).enroll("Bob", "secret1");
  server.send("Bob", obj({{"msgType", "News"}, {"content", "For you"}, {"rewards", obj({{"gem", 15}})}}));
  const auto seen = [&](bool isHeardAgain) {
    TestClient device(server);
    const auto last = device.login("Bob", "secret1")["player"]["playerInfo"]["lastServerTime"].n();
    const auto update = device.firstHeartbeat(obj({{"lastServerTime", last}}))["playerUpdate"];
    if (isHeardAgain) device.heartbeat(obj({{"lastServerTime", server.now()}}));
    return update["newMsg"].b() ? update["messages"][0]["timeStamp"].n() : 0;
  };
  for (const bool isHeardAgain : {false, true}) {
    stopServerFor(3 * 24 * hour);
    EXPECT_EQ(seen(isHeardAgain), server.now());
  }
  const auto back = server.now();
  stopServerFor(47 * hour);
  EXPECT_EQ(seen(true), back);
  server.advance(2 * hour);
  EXPECT_EQ(seen(true), 0);
}

}  // namespace
}  // namespace game
