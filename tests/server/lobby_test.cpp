#include <set>

#include "data/unit_types.h"
#include "map_fixture.h"

namespace game {
namespace {

class LobbyTest : public MapFixture {
 protected:
  std::string join(TestClient& who, const std::string& room, const char* word = "") {
    return operate(who, "joinArena", obj({{"uaid", room}, {"roomWord", word}}))["request"].str();
  }
  std::multiset<std::string> kinds(TestClient& who) {
    std::multiset<std::string> all;
    for (const auto& [none, room] : lobby(who)["arenaList"]) all.insert(room["arenaType"].str());
    return all;
  }
};

TEST_F(LobbyTest, PlayersSeeTheBattlefieldsOpenToThem) {
  using Kinds = std::multiset<std::string>;
  EXPECT_EQ(kinds(*ada), (Kinds{"World", "NationWar", "Match"}));
  const auto soon = lobby(*ada)["countdownArenas"];
  EXPECT_EQ(soon.keys(), (std::vector<std::string>{"World", "US"}));
  server.advance(soon["US"].n() - server.now() + 1);
  EXPECT_EQ(kinds(*ada), (Kinds{"World", "World", "Nation", "NationWar", "Match"}));
  EXPECT_EQ(lobby(*ada)["countdownArenas"].Count(), 0);

  TestClient emperor(server);
  emperor.login("emperor", "secret");
  EXPECT_EQ(kinds(emperor), (Kinds{"World", "World", "Nation", "NationWar", "Match"}));
  EXPECT_EQ(join(*ada, roomOf("Nation", emperor)), "failed");
  EXPECT_EQ(join(*ada, roomOf("Nation", *ada)), "success");
}

TEST_F(LobbyTest, NationBattlefieldsHaveOnlyPlayersOfTheirNations) {
  server.advance(2 * hour);
  for (const auto& [type, nations] :
       {std::pair("Nation", std::set<std::string>{"US"}), {"NationWar", {"US", "RU"}}}) {
    const auto room = roomOf(type, *ada);
    ASSERT_EQ(join(*ada, room), "success") << type;
    std::set<std::string> there;
    for (const auto& [key, place] :
         ada->operate(room, "getRTSArenaStandardData")["activeArenaData"]["cities"])
      if (!place["ownerID"].str("").empty()) there.insert(place["ownerInfo"]["nation"].str());
    EXPECT_EQ(there, nations) << type;
  }
}

// On each nation's battlefield, the first place that somebody holds (c03) belongs to a weak player.
TEST_F(LobbyTest, NewcomersCanTakeAPlaceOnTheirNationsBattlefield) {
  server.advance(2 * hour);
  for (const char* language : {"EN", "ES", "AR"}) {
    TestClient guest(server);
    guest.enrollGuest(language);
    const auto room = roomOf("Nation", guest);
    ASSERT_EQ(join(guest, room), "success") << language;
    guest.march(room, "camp", "c01", 100);
    guest.march(room, "c01", "c03", 100);
    server.advance(hour);
    const auto place = guest.operate(room, "getRTSArenaStandardData")["activeArenaData"]["cities"]["c03"];
    EXPECT_EQ(place["ownerID"].str(), guest.uuid) << language;
  }
}

TEST_F(LobbyTest, BrotherhoodsHaveABattlefieldAsLongAsTheyAreAtWar) {
  TestClient emperor(server), captain(server);
  emperor.login("emperor", "secret");
  captain.login("captain", "secret");
  const auto count = [this](TestClient& who) { return kinds(who).count("BroWar"); };
  EXPECT_EQ(count(emperor), 0u);
  emperor.ask("BrotherhoodRandomMatch");
  EXPECT_EQ(count(captain), 1u);
  EXPECT_EQ(count(*ada), 0u);
  const auto room = roomOf("BroWar", captain);
  for (auto* who : {&captain, &emperor}) ASSERT_EQ(join(*who, room), "success");
  captain.march(room, "camp", "c10", 5);
  server.advance(24 * hour);
  const auto wish = obj({{"currentUAID", room}, {"useGem", true}, {"searchUUID", ""}});
  EXPECT_EQ(captain.operate(room, "rematchArena", wish)["request"].str(), "failed");
  server.advance(minute);
  for (auto* who : {&captain, &emperor}) EXPECT_EQ(count(*who), 0u);
  EXPECT_EQ(captain.operate(room, "getRTSArenaStandardData")["failReason"].str(), "notInArena");
  const auto letters = captain.heartbeat()["playerUpdate"]["messages"];
  EXPECT_EQ(letters[letters.Count() - 1]["reduceData"]["units"]["heavyInfantry"]["own"].n(), -5);
}

// A war is over when one of the two brotherhoods no longer exists.
TEST_F(LobbyTest, AWarsBattlefieldEndsWithEitherBrotherhood) {
  TestClient bob(server);
  bob.enroll("Bob", "secret2");
  for (auto* who : {&*ada, &bob})
    who->ask("BrotherhoodRegister", obj({{"brotherhoodName", who->username},
                                         {"brotherhoodIcon", "bro3"},
                                         {"brotherhoodNation", "US"},
                                         {"brotherhoodDesc", ""}}));
  ada->ask("BrotherhoodRandomMatch");
  ASSERT_EQ(join(bob, roomOf("BroWar", bob)), "success");
  ada->ask("BrotherhoodOperation", obj({{"mode", "quit"}}));
  server.advance(minute);
  EXPECT_EQ(kinds(bob).count("BroWar"), 0u);
}

// All armies on the old battlefield go home, as many soldiers as there are beds for; the others go to the
// next battlefield. There is always another one of the same kind.
TEST_F(LobbyTest, ARematchBringsTheArmyHome) {
  march("camp", "c01", 300);
  auto units = server.player("Ada")["units"];
  for (const auto& type : unitTypeNames) units[type]["own"].SetNumber(0);
  units["cavalry"]["own"].SetNumber(5);  // in a camp of a hundred beds
  ada->heartbeat(obj({{"units", units}}));
  march("c01", "c03", 100);
  const auto change = [&](const std::string& from, const char* wanted) {
    return operate("rematchArena", obj({{"currentUAID", from}, {"useGem", true}, {"searchUUID", wanted}}));
  };
  EXPECT_EQ(change(uaid, "nobody")["failReason"].str(), "searchUUIDNotInArena");
  const auto moved = change(uaid, "");
  EXPECT_EQ(moved["oldUAID"].str(), uaid);
  EXPECT_EQ(moved["activeArenaData"]["ctl"]["arenaType"].str(), "World");
  EXPECT_EQ(operate("getRTSArenaStandardData")["request"].str(), "failed");
  TestClient bob(server);
  bob.enroll("Bob", "secret2");
  ASSERT_EQ(join(bob, uaid), "success");
  EXPECT_EQ(seen(bob)["cities"]["c01"]["ownerID"].str(), "");
  const auto letter = ada->heartbeat()["playerUpdate"]["messages"][0];
  EXPECT_EQ(letter["reduceData"]["units"]["heavyInfantry"]["own"].n(), -95);
  const auto next = moved["activeArenaData"]["player"]["cities"]["rally1"]["deployData"]["units"];
  EXPECT_EQ(next["ModernHeavy"]["own"].n(), 205);
  server.advance(hour);  // the march that was ended never arrives

  // Soldiers on their way home keep their beds, though the client has not booked them yet.
  const auto war = uaid = roomOf("NationWar", *ada);
  ASSERT_EQ(join(*ada, war), "success");
  march("camp", "rally1", 50);
  const auto other = change(war, "")["activeArenaData"];
  EXPECT_EQ(other["ctl"]["arenaType"].str(), "NationWar");
  EXPECT_NE(other["ctl"]["uaid"].str(), war);
  EXPECT_EQ(other["player"]["cities"]["rally1"]["deployData"]["units"]["ModernHeavy"]["own"].n(), 50);
}

TEST_F(LobbyTest, GemsOpenAFreshBattlefield) {
  const auto open = [&] {
    std::set<std::string> all;
    for (const auto& [none, room] : lobby(*ada)["arenaList"]) all.insert(room["uaid"].str());
    return all;
  };
  const auto move = [&](bool useGem) {
    const auto order = obj({{"currentUAID", uaid}, {"useGem", useGem}, {"searchUUID", ""}});
    return uaid = operate("rematchArena", order)["activeArenaData"]["ctl"]["uaid"].str();
  };
  const auto before = open();
  EXPECT_FALSE(before.contains(move(true)));
  EXPECT_EQ(open().size(), before.size() + 1);
  EXPECT_TRUE(before.contains(move(false)));
  EXPECT_EQ(open(), before);  // the new one ended, as nobody is left there
}

// There are two world battlefields, so a player who moves on twice is back on the first. Records from before
// must not be sent again.
TEST_F(LobbyTest, APlayerWhoReturnsToABattlefieldGetsOnlyNewRecords) {
  TestMap map(server, *ada);
  const auto pull = [&] {
    const auto known = obj({{"uaid", uaid}, {"playerPrivateVersion", 1}});
    return map.ask("Pull", obj({{"activeArena", known}}))["playerPrivateData"];
  };
  march("camp", "c02", 100);
  for (int k = 0; k < 8; ++k) {
    march("c02", "c04", 10);
    server.advance(hour / 4);
    pull();  // gets the place's income
  }
  const auto before = uaid;
  for (int k = 0; k < 2; ++k) {
    const auto order = obj({{"currentUAID", uaid}, {"useGem", false}, {"searchUUID", ""}});
    uaid = operate("rematchArena", order)["activeArenaData"]["ctl"]["uaid"].str();
  }
  ASSERT_EQ(uaid, before);
  march("camp", "c04", 50);
  const auto news = pull();
  for (const auto& [none, record] : news["versionsData"])
    EXPECT_LE(record["version"].n(), news["currentVersion"].n()) << record.ToString();
}

// A battle ends when one side leaves the battlefield, and the other side gets the place.
class LeftBattle : public LobbyTest, public testing::WithParamInterface<const char*> {};

TEST_P(LeftBattle, LeavesThePlaceToTheOther) {
  TestClient captain(server);
  captain.login("captain", "secret");
  ASSERT_EQ(join(captain, uaid), "success");
  march(captain, "camp", "c01", 50);
  march("camp", "c02", 500);
  const auto end = march("c02", "c01", 500)["callbackMarchData"]["channelMarchEnd"].n();
  server.advance(end - server.now() + 1);
  EXPECT_EQ(city("c01")["battleKeys"].Count(), 1);

  const bool attackerLeaves = GetParam() == std::string("attacker");
  auto& gone = attackerLeaves ? *ada : captain;
  auto& other = attackerLeaves ? captain : *ada;
  operate(gone, "rematchArena", obj({{"currentUAID", uaid}, {"useGem", true}, {"searchUUID", ""}}));
  server.advance(hour);
  const auto place = seen(other)["cities"]["c01"];
  EXPECT_EQ(place["ownerID"].str(), other.uuid);
  EXPECT_EQ(place["battleKeys"].Count() + place["recentMarches"].Count(), 0);
  EXPECT_EQ(place["deployTotal"].n(), 1);
}
INSTANTIATE_TEST_SUITE_P(By, LeftBattle, testing::Values("attacker", "defender"));

class OwnRoomTest : public LobbyTest {
 protected:
  static XSONObject wishes(std::initializer_list<std::pair<std::string_view, XSONObject>> others = {}) {
    auto all = obj({{"name", "Friends"},
                    {"roomWord", "sesame"},
                    {"honorMin", 50},
                    {"honorMax", 2000},
                    {"vipLv", 1},
                    {"money", 10'000},
                    {"material", 10'000},
                    {"civilizationRes", 10'000}});
    for (const auto& [name, value] : others) all.SetField(name, value);
    return all;
  }
  static void enrich(TestClient& who, int64_t civilizationRes) {
    const auto stock = [](int64_t amount) {
      return obj({{"curPoints", amount}, {"maxPoints", 50'000}, {"doubleUntil", 0}});
    };
    who.heartbeat(obj({{"money", stock(20'000)},
                       {"material", stock(20'000)},
                       {"civilizationRes", stock(civilizationRes)}}));
  }
};

TEST_F(OwnRoomTest, JoiningNeedsThePasswordAndFulfilledConditions) {
  EXPECT_EQ(operate("createArena", wishes())["failReason"].str(), "notEnough");
  enrich(*ada, 10'000);
  for (const auto& wrong : {wishes({{"honorMin", 3000}}), wishes({{"money", 9999}}), wishes({{"vipLv", 11}}),
                            wishes({{"name", "Eleven signs"}})})
    EXPECT_EQ(operate("createArena", wrong)["failReason"].str(), "invalidData") << wrong.ToString();
  // Ada's game has booked the fee, and a heartbeat tells of it before the order arrives.
  const auto fee = obj({{"entries", obj({{"playerInfo.civilizationRes.curPoints", -10'000}})}});
  enrich(*ada, 0);
  ada->heartbeat(obj({{"openOrders", obj({{"founding", fee}})}}));
  const auto made =
      operate("createArena", wishes({{"syncKey", "founding"}, {"vipLv", 2}}))["activeArenaData"];
  const auto room = made["ctl"]["uaid"].str();
  EXPECT_EQ(operate("createArena", wishes())["failReason"].str(), "secondRoom");

  TestClient bob(server), emperor(server);
  bob.enroll("Bob", "secret2");
  emperor.login("emperor", "secret");
  const auto rooms = lobby(bob)["arenaList"];
  const auto listed = rooms[rooms.Count() - 1];
  EXPECT_EQ(listed["name"].str(), "Friends");
  EXPECT_EQ(listed["founder"].str(), "Ada");
  EXPECT_TRUE(listed["locked"].b());
  EXPECT_EQ(listed["players"][0]["username"].str(), "Ada");
  EXPECT_EQ(rooms.ToString().find("sesame"), std::string::npos);

  EXPECT_EQ(join(bob, room, "sesame"), "failed");  // Bob cannot pay the fee
  enrich(bob, 10'000);
  EXPECT_EQ(join(bob, room, "sesame"), "failed");  // and is no VIP
  bob.ask("UpdateVIPPoints", obj({{"currentPoints", 1000}}));
  EXPECT_EQ(join(bob, room, "Sesame"), "failed");
  EXPECT_EQ(join(bob, room, "sesame"), "success");
  enrich(bob, 0);
  EXPECT_EQ(join(bob, room), "success");               // whoever is in has paid
  EXPECT_EQ(join(emperor, room, "sesame"), "failed");  // too much honour
}

TEST_F(OwnRoomTest, ARematchNeverLeadsToAFoundedRoom) {
  TestClient bob(server);
  bob.enroll("Bob", "secret2");
  for (auto* player : {&*ada, &bob}) enrich(*player, 10'000);
  const auto match = roomOf("Match", bob);
  ASSERT_EQ(join(bob, match), "success");
  const auto own = operate("createArena", wishes())["activeArenaData"]["ctl"]["uaid"].str();
  const auto change = [&](const std::string& wanted) {
    return operate(bob, "rematchArena",
                   obj({{"currentUAID", match}, {"useGem", true}, {"searchUUID", wanted}}));
  };
  EXPECT_EQ(change(ada->uuid)["failReason"].str(), "searchUUIDNotInArena");
  const auto moved = change("")["activeArenaData"]["ctl"];
  EXPECT_EQ(moved["arenaType"].str(), "Match");
  EXPECT_NE(moved["uaid"].str(), own);
}

TEST_F(OwnRoomTest, AFoundedRoomYieldsNoGoodsAndEndsWithItsLastPlayer) {
  enrich(*ada, 10'000);
  uaid = operate("createArena", wishes({{"roomWord", ""}}))["activeArenaData"]["ctl"]["uaid"].str();
  for (const char* place : {"c02", "c06", "c10"}) march("camp", place, 10);
  server.advance(10 * hour);
  const auto player = seen(*ada)["player"];
  for (const char* total : {"moneyTotal", "gemTotal"}) EXPECT_EQ(player[total].n(), 0) << total;
  EXPECT_EQ(own("c06")["weaponAvailableUntil"].n(), 0);
  EXPECT_EQ(operate("rtsRandomWeapon", obj({{"cityKey", "c06"}}))["request"].str(), "failed");
  EXPECT_GT(city("c02")["points"].n(), 0);

  const auto match =
      operate("rematchArena", obj({{"currentUAID", uaid}, {"useGem", false}, {"searchUUID", ""}}));
  EXPECT_EQ(match["activeArenaData"]["ctl"]["arenaType"].str(), "Match");
  const auto rooms = lobby(*ada)["arenaList"];
  for (const auto& [none, room] : rooms) EXPECT_NE(room["uaid"].str(), uaid);
}

}  // namespace
}  // namespace game
