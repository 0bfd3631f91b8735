#include <gtest/gtest.h>

#include <set>

#include "test_client.h"

namespace game {
namespace {

constexpr int64_t minute = 60'000;

XSONObject obj(std::initializer_list<std::pair<std::string_view, XSONObject>> members = {}) {
  return XSONObject::obj(members);
}

class MapTest : public testing::Test {
 protected:
  MapTest() {
    server.start();
    ada.emplace(server);
    ada->enroll("Ada", "secret1");
    EXPECT_EQ(ada->ask("InitRTSSession", obj({{"sessionKey", ada->key}}))["request"].str(), "success");
    for (const auto& [none, room] : operate("getAvailableArenaList")["availableArenas"]["arenaList"])
      if (room["arenaType"].str() == "World") uaid = room["uaid"].str();
    battlefield = operate("joinArena")["activeArenaData"];
  }

  XSONObject operate(const char* command, XSONObject body = XSONObject::obj()) {
    body.SetField("cmd", command);
    body.SetField("uaid", uaid);
    return ada->ask("RTSOperation", body);
  }

  XSONObject march(const char* from, const char* to, int units) {
    const auto army =
        obj({{"ModernHeavy", obj({{"own", units}, {"unitPhase", 6}, {"unitType", "heavyInfantry"}})}});
    return operate("rtsDeploy", obj({{"marchData", obj({{"units", army},
                                                        {"uaid", uaid},
                                                        {"sourceCity", from},
                                                        {"targetCity", to},
                                                        {"originalMarchEnd", server.now()},
                                                        {"ucid", ""}})}}));
  }

  XSONObject city(const char* key) {
    return operate("getRTSArenaStandardData")["activeArenaData"]["cities"][key];
  }

  Folder folder;
  Server server{{.state = folder.path, .clockRate = 0, .readyCity = true}};
  std::optional<TestClient> ada;
  std::string uaid;
  XSONObject battlefield;
};

TEST_F(MapTest, AnArmyMarchesFightsAndTakesThePlace) {
  EXPECT_EQ(march("camp", "c01", 900)["callbackMarchData"]["targetCity"].str(), "c01");
  EXPECT_EQ(city("c01")["ownerInfo"]["username"].str(), "Ada");
  EXPECT_EQ(march("c01", "c03", 901)["request"].str(), "failed");
  EXPECT_NE(city("c03")["ownerID"].str(), "");

  const auto sent = march("c01", "c03", 800)["callbackMarchData"];
  ASSERT_GT(sent["channelMarchEnd"].n(), server.now());
  const auto key = uaid + ":c03:" + ada->uuid + ":" + sent["umid"].str();
  EXPECT_EQ(operate("rtsAccelerate", obj({{"unionKey", key}, {"deduction", 1000}}))["cityKey"].str(), "c03");
  server.advance(60 * minute);
  EXPECT_EQ(city("c03")["ownerID"].str(), ada->uuid);
  EXPECT_EQ(server.player("Ada")["battles"]["arenaReports"].Count(), 1);
  std::set<std::string> ranked;
  for (const auto& [none, row] : operate("getRank")["rankData"]["Player"])
    ranked.insert(row["username"].str());
  EXPECT_TRUE(ranked.contains("Ada"));
}

TEST_F(MapTest, NobodyBringsMoreThanHisCampsCouldEverHold) {
  for (const int units : {-1, 0, 1001})
    EXPECT_EQ(march("camp", "c01", units)["request"].str(), "failed") << units;
  EXPECT_EQ(march("camp", "c01", 1000)["request"].str(), "success");
}

TEST_F(MapTest, TheCastleArmsItsOwnerAndCrownsHim) {
  const auto player = [&] {
    return operate("getRTSArenaStandardData")["activeArenaData"]["player"]["cities"]["c06"];
  };
  const auto draw = [&] { return operate("rtsRandomWeapon", obj({{"cityKey", "c06"}}))["request"].str(); };
  march("camp", "c06", 900);
  EXPECT_GT(player()["weaponAvailableUntil"].n(), server.now());
  EXPECT_EQ(draw(), "failed");
  server.advance(9 * 60 * minute);
  EXPECT_EQ(draw(), "success");
  const auto control = operate("getRTSArenaStandardData")["activeArenaData"]["ctl"];
  EXPECT_EQ(control["winnerName"].str(), "Ada");
  server.advance(16 * 60 * minute);
  const auto throne = operate("rtsGetThroneData", obj({{"throneKey", "World"}}))["throne"];
  EXPECT_EQ(throne["positions"]["king"]["username"].str(), "Ada");
}

TEST_F(MapTest, BrothersSeeEachOthersArmies) {
  TestClient captain(server), emperor(server);
  captain.login("captain", "secret");
  emperor.login("emperor", "secret");
  const auto join = [&](TestClient& who) {
    return who.ask("RTSOperation", obj({{"cmd", "joinArena"}, {"uaid", uaid}}))["activeArenaData"];
  };
  const auto army =
      obj({{"ModernHeavy", obj({{"own", 100}, {"unitPhase", 6}, {"unitType", "heavyInfantry"}})}});
  join(emperor);
  emperor.ask(
      "RTSOperation",
      obj({{"cmd", "rtsDeploy"},
           {"marchData",
            obj({{"units", army}, {"uaid", uaid}, {"sourceCity", "camp"}, {"targetCity", "rally1"}})}}));
  const auto seen = join(captain)["brotherhood"]["cities"];
  EXPECT_EQ(seen["rally1"]["deployData"][emperor.uuid]["units"]["ModernHeavy"]["own"].n(), 100);
  EXPECT_EQ(seen["c06"]["marchChannels"].Count(), 1);
}

TEST_F(MapTest, ABattleOutlivesTheServer) {
  march("camp", "c01", 900);
  const auto end = march("c01", "c03", 800)["callbackMarchData"]["channelMarchEnd"].n();
  server.advance(end - server.now() + 1000);
  EXPECT_EQ(city("c03")["battleKeys"].Count(), 1);
  server.stop();
  server.start();
  server.advance(end - server.now() + minute);
  ada.emplace(server);
  ada->login("Ada", "secret1");
  EXPECT_EQ(city("c03")["ownerID"].str(), ada->uuid);
}

TEST_F(MapTest, ARecalledArmyGoesHome) {
  march("camp", "c01", 100);
  const auto key =
      uaid + ":c03:" + ada->uuid + ":" + march("c01", "c03", 100)["callbackMarchData"]["umid"].str();
  EXPECT_EQ(operate("rtsRecall", obj({{"unionKey", key}}))["recalledMarch"]["sourceCity"].str(), "c01");
  EXPECT_EQ(operate("rtsRecall", obj({{"unionKey", key}}))["request"].str(), "failed");
  server.advance(60 * minute);
  const auto cities = operate("getRTSArenaStandardData")["activeArenaData"]["player"]["cities"];
  EXPECT_EQ(cities["c01"]["deployData"]["units"]["ModernHeavy"]["own"].n(), 100);
}

// A client that applies each record newer than what it has ends with the server's tree.
TEST_F(MapTest, APullBringsWhatIsMissing) {
  TestMap map(server, *ada);
  EXPECT_EQ(map.ask("InitRTSSessionPhase2")["request"].str(), "success");
  map.ask("EnterArena", obj({{"activeUAID", uaid}}));
  const auto known =
      obj({{"uaid", uaid},
           {"arenaVersion", battlefield["ctl"]["version"].n()},
           {"playerPrivateVersion", battlefield["player"]["privateVersion"].n()},
           {"cityVersions", obj({{uaid + ":c01:Version", battlefield["cities"]["c01"]["version"].n()}})}});
  EXPECT_FALSE(map.ask("Pull", obj({{"activeArena", known}})).HasField("citiesData"));

  march("camp", "c01", 100);
  server.advance(minute);  // the place pays
  const auto news = map.ask("Pull", obj({{"activeArena", known}}));
  EXPECT_EQ(news["syncUAID"].str(), uaid);
  const auto records = news["citiesData"]["c01"]["versionsData"];
  ASSERT_EQ(records.Count(), 2);
  EXPECT_EQ(records[0]["notifyType"].str(), "cityNewOwner");
  EXPECT_LT(records[0]["version"].n(), records[1]["version"].n());
  std::string owner;
  for (const auto& [none, command] : records[1]["crudArray"])
    if (command["key"].str() == "ownerID") owner = command["value"].str();
  EXPECT_EQ(owner, ada->uuid);
  const auto paid = news["playerPrivateData"]["versionsData"][0]["crudArray"][0];
  EXPECT_EQ(paid["cmd"].str(), "inc");
  EXPECT_GT(paid["value"].n(), 0);
}

TEST_F(MapTest, OnlyTheRulerGivesPositionsAway) {
  const auto give = [&](TestClient& who) {
    return who
        .ask("RTSOperation", obj({{"cmd", "setPosition"},
                                  {"throneKey", "World"},
                                  {"positionToSet", "general"},
                                  {"candidateUUID", ada->uuid}}))["request"]
        .str();
  };
  EXPECT_EQ(give(*ada), "failed");
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  EXPECT_EQ(give(emperor), "success");
  EXPECT_EQ(ada->heartbeat()["playerUpdate"]["newThronePositions"]["World"].str(), "general");
}

TEST_F(MapTest, AStrangersFrameClosesTheLink) {
  TestClient eve(server);
  eve.enroll("Eve", "secret2");
  eve.uuid = ada->uuid;
  TestMap map(server, eve);
  map.say("Heartbeat");
  EXPECT_ANY_THROW(map.hear());
}

}  // namespace
}  // namespace game
