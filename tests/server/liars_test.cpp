#include <deque>

#include "data/ciphers.h"
#include "map_fixture.h"

namespace game {
namespace {

// Forged reports and commands of a client do not affect what other players see and can do.
class LiarsTest : public MapFixture {
 protected:
  LiarsTest() {
    for (auto* who : {&emperor, &captain}) who->login(who == &emperor ? "emperor" : "captain", "secret");
  }
  XSONObject fight(TestClient& who, const std::string& opponent, XSONObject more = obj()) {
    more.Merge(XSONObject::Parse(R"({"mode": "target", "moneyReduce": 100, "materialReduce": 100})"));
    more.SetField("defenderID", opponent);
    return who.ask("Battle", more);
  }
  TestClient emperor{server}, captain{server};
};

TEST_F(LiarsTest, UnknownMembersOfAReportNeverReachOtherPlayers) {
  const std::string heavy(5000, 'x');
  const auto burden = obj({{"own", 50}, {"note", heavy}, {"unitPhase", heavy}});
  auto units = server.player("captain")["units"];
  units["heavyInfantry"].SetField("note", heavy);
  units.SetField("note", heavy);
  captain.heartbeat(obj({{"units", units}, {"note", heavy}, {"palaceLv", heavy}}));
  captain.ask("TrainUnits", obj({{"units", units}}));
  operate(captain, "joinArena");
  const auto order = [&](const std::string& channel) {
    return operate(captain, "rtsDeploy",
                   obj({{"marchData", obj({{"units", obj({{"ModernHeavy", burden.clone()}})},
                                           {"uaid", uaid},
                                           {"sourceCity", "camp"},
                                           {"targetCity", "c01"},
                                           {"note", heavy},
                                           {"ucid", channel}})}}))["request"]
        .str();
  };
  EXPECT_EQ(order(heavy), "failed");
  EXPECT_EQ(order("normal"), "success");
  const auto loot = XSONObject::arr({heavy, "scroll18"});
  emperor.ask("Protect", obj({{"mode", "over"}}));
  for (int k = 0; k < 5; ++k)
    fight(captain, emperor.uuid,
          obj({{"estimateScrolls1", loot},
               {"estimateItems1", loot},
               {"estimateScrolls2", loot},
               {"estimateItems2", loot},
               {"estimateScrolls3", loot},
               {"estimateItems3", loot}}));
  const auto wanted = obj({{"urid", "unheard of"}, {"attackerName", heavy}, {"attackerPlayerInfo", obj()}});
  captain.ask("BrotherhoodOperation", obj({{"mode", "wanted"}, {"wantedItem", wanted}}));

  const auto attacked = emperor.heartbeat();
  EXPECT_GT(attacked["playerUpdate"]["newBattles"].Count(), 0);
  for (const auto& seen :
       {attacked, emperor.login("emperor", "secret"), seen(*ada), emperor.ask("ArenaMatch"),
        emperor.ask("TargetMatch", obj({{"targetUUID", captain.uuid}, {"urid", "x"}}))})
    EXPECT_EQ(seen.ToString().find("xxxxxxxxxx"), std::string::npos) << seen.ToString().substr(0, 300);
}

TEST_F(LiarsTest, NamesWithQuotesOrWithoutRoomOnTheScreenAreRefused) {
  TestClient bob(server);
  for (const char* name : {R"(Bob\"s)", "Bob the nineteenth!"})
    EXPECT_EQ(resultOf(bob.enroll(name, "secret1")), "failedinvalidData") << name;
  bob.enroll("Bob", "secret1");
  const auto badge = obj({{"brotherhoodName", R"(Owls\")"},
                          {"brotherhoodIcon", "bro3"},
                          {"brotherhoodNation", "US"},
                          {"brotherhoodDesc", ""}});
  EXPECT_EQ(resultOf(bob.ask("BrotherhoodRegister", badge)), "failedinvalidData");
}

// Read tolerantly, this report says that the player has 3 gems; and a text with such a quote would damage the
// files of everybody who gets it.
TEST_F(LiarsTest, AMalformedRequestIsRefusedAsAWhole) {
  const auto gems = server.player("captain")["playerInfo"]["gem"].n();
  const auto report = obj({{"serviceClass", "ServiceHeartbeat"},
                           {"uuid", captain.uuid},
                           {"sessionID", captain.session},
                           {"playerData", obj({{"gem", gems}, {"prestige", 3}})}});
  auto text = report.ToString();
  text[text.find(R"(,"prestige")")] = ';';
  const auto answer = captain.exchange(obj({{"c", "bluebird"}, {"i", captain.session}}),
                                       encodeBody(std::string_view(text), captain.key));
  EXPECT_EQ(answer.header["c"].str(), "error");
  EXPECT_EQ(server.player("captain")["playerInfo"]["gem"].n(), gems);
}

// Answers leave tabs out: the backslash before one would then escape the quote at the end of the text.
TEST_F(LiarsTest, ATextOfOnePlayerSwallowsNothingThatOthersGet) {
  const auto seen = [&] { return captain.login("captain", "secret")["player"].keys(); };
  const auto whole = seen();
  auto text = obj({{"serviceClass", "ServiceBrotherhoodAnnounce"},
                   {"uuid", emperor.uuid},
                   {"password", emperor.password},
                   {"announcement", "Hail\\\t"}})
                  .ToString();
  emperor.exchange(obj({{"c", "bluebird"}, {"i", emperor.session}}), aesEncrypt(gzip(text), emperor.key));
  EXPECT_EQ(seen(), whole);
}

// What stores and camp can hold follows from the buildings, and these must exist in the tables.
TEST_F(LiarsTest, ForgedBuildingsDoNotRaiseTheLimitOfGifts) {
  const auto give = [&](int64_t money, XSONObject more = obj()) {
    more.SetField("donationInfo", obj({{"resource", obj({{"money", money}})}}));
    return resultOf(captain.ask("BrotherhoodDonation2", more));
  };
  const auto before = server.player("captain");
  const auto most = 10 * before["playerInfo"]["money"]["maxPoints"].n();
  auto buildings = before["buildings"].clone();
  for (int k = 100; k < 200; ++k)
    buildings.SetField(std::to_string(k), obj({{"type", "Treasury"}, {"lv", 20}}));
  captain.heartbeat(
      obj({{"money", obj({{"curPoints", 1}, {"maxPoints", 1'000'000'000'000}, {"doubleUntil", 0}})},
           {"buildings", buildings}}));
  EXPECT_EQ(give(most + 1), "failedinvalidData");

  // An order that claims to raise the limit does not do so either.
  const auto counts = obj({{"playerInfo.money.maxPoints", 1'000'000'000'000}, {"buildings.palaceLv", 5}});
  const auto order =
      obj({{"syncKey", "k1"}, {"reduceData", obj()}, {"openOrder", obj({{"entries", counts}})}});
  EXPECT_EQ(give(1, order), "success");
  EXPECT_EQ(server.player("captain")["buildings"]["palaceLv"].n(), before["buildings"]["palaceLv"].n());
  EXPECT_EQ(give(most + 1), "failedinvalidData");
  EXPECT_EQ(give(most), "success");
}

TEST_F(LiarsTest, AnAttackWithMoreSoldiersThanTheCampAllowsIsRefused) {
  server.advance(25 * hour);
  const auto lead = [&](int64_t men) {
    auto units = server.player("captain")["units"].clone();
    units["heavyInfantry"]["own"].SetNumber(men);
    captain.heartbeat(obj({{"units", units}}));
    captain.ask("TargetMatch", obj({{"targetUUID", emperor.uuid}, {"urid", "x"}}));
    return resultOf(fight(captain, emperor.uuid));
  };
  EXPECT_EQ(lead(1'000'000), "failednotEnough");
  EXPECT_EQ(lead(500), "success");
}

// An attacker with an impossible palace level is among those who get a reward when the window closes.
TEST_F(LiarsTest, ACityClosesThoughAnAttackerReportsAnImpossiblePalace) {
  const auto cities = [&] {
    return emperor.ask("GetCitiesData", obj({{"query", obj()}}))["citiesData"]["majorCitiesData"];
  };
  const auto ucid = cities().keyAt(7);
  auto buildings = server.player("captain")["buildings"];
  buildings["palaceLv"].SetNumber(99);
  captain.heartbeat(obj({{"buildings", buildings}}));
  const auto opens = cities()[ucid]["pu2"].n();
  server.advance(opens - server.now() + minute);
  const auto army = obj({{"heavyInfantry", obj({{"own", 500}})}});
  EXPECT_EQ(resultOf(captain.ask("UploadCityBattleDetails3",
                                 obj({{"ucid", ucid}, {"units", army}, {"deployMulti", 0}}))),
            "success");
  server.advance(2 * hour);
  EXPECT_GT(cities()[ucid]["pu2"].n(), opens);
}

// Everybody on the battlefield gets the march, as text within a text.
TEST_F(LiarsTest, AQuoteInTheNameOfAMarchsChannelHidesNoNewsFromOthers) {
  operate(captain, "joinArena");
  march(captain, "camp", "rally1", 100);
  captain.march(uaid, "rally1", "c12", 10, R"(x\",\"y\":{)");
  const auto known = obj({{"uaid", uaid}, {"cityVersions", obj({{uaid + ":c12:Version", 0}})}});
  EXPECT_TRUE(TestMap(server, *ada).ask("Pull", obj({{"activeArena", known}})).HasField("citiesData"));
}

TEST_F(LiarsTest, APlayerWhoReportsHalfOfALentArmyCanBeAttacked) {
  server.advance(25 * hour);
  auto units = server.player("captain")["units"].clone();
  units.SetField("broArmy", obj({{"own", 5}, {"unitType", "navy"}}));
  captain.heartbeat(obj({{"units", units}}));
  emperor.ask("TargetMatch", obj({{"targetUUID", captain.uuid}, {"urid", "x"}}));
  EXPECT_EQ(resultOf(fight(emperor, captain.uuid)), "success");
}

// Among a throne's positions is one that weakens its holder.
TEST_F(LiarsTest, AKingPlacesNobodyOfAnotherNation) {
  EXPECT_EQ(resultOf(operate(
                emperor, "setPosition",
                obj({{"throneKey", "CN"}, {"positionToSet", "traitor"}, {"candidateUUID", captain.uuid}}))),
            "failednotAllowed");
}

// The first in the ranking would fall to the attacker's place.
TEST_F(LiarsTest, InTheArenaOnlyOfferedOpponentsCanBeAttacked) {
  const auto attack = [](TestClient& who, const std::string& id) {
    return resultOf(
        who.ask("Battle",
                obj({{"mode", "arena"}, {"defenderID", id}, {"moneyReduce", 100}, {"materialReduce", 100}})));
  };
  EXPECT_EQ(attack(captain, emperor.uuid), "failedrefused");

  // An offer stands though others overtake the player and the server is restarted.
  const auto offered = captain.ask("ArenaMatch")["oppPlayers"]["matchData"].keyAt(0);
  server.stop();
  rewrite("arena.json", [&](XSONObject places) {
    places.Remove(captain.uuid);
    places.Add(captain.uuid);
  });
  restartServer();
  TestClient again(server);
  again.login("captain", "secret");
  EXPECT_EQ(attack(again, offered), "success");
}

TEST_F(LiarsTest, SomebodyWhoOpensManySessionsEndsNobodyElses) {
  server.advance(minute);
  for (int k = 0; k < 10'000; ++k) captain.exchange(obj({{"c", "bluemoon"}, {"v", "1"}}));
  server.advance(minute);
  std::deque<TestClient> others;
  for (int k = 0; k < 20; ++k) others.emplace_back(server);
  for (auto& who : others) EXPECT_TRUE(who.ask("GetServerList").exists());
  EXPECT_TRUE(emperor.ask("GetServerList").exists());
}

// The attacker's game would book the loot and lose everything.
TEST_F(LiarsTest, DebtsAreNotLooted) {
  server.advance(25 * hour);
  auto told = obj();
  for (const char* stock : {"money", "material", "civilizationRes"})
    told.SetField(stock, obj({{"curPoints", -100'000'000}}));
  captain.heartbeat(told);
  const auto report = fight(emperor, captain.uuid)["battleFinale"];
  for (const char* loot : {"oppLootMoney", "oppLootMaterial", "oppLootCivRes"})
    EXPECT_EQ(report[loot].n(), 0) << loot;
}

// Computer players accept applicants while the president is away.
TEST_F(LiarsTest, APresidentCannotPlayInAdvance) {
  emperor.heartbeat(obj({{"lastServerTime", server.now() + 1000 * 24 * hour}}));
  server.advance(2 * hour);
  ada->ask("BrotherhoodApply", obj({{"ubid", server.player("emperor")["interact"]["ubid"].str()}}));
  server.advance(minute);
  EXPECT_EQ(server.player("Ada")["interact"]["ubid"].str(),
            server.player("emperor")["interact"]["ubid"].str());
}

// An eavesdropper knows the session's id, but not the password.
TEST_F(LiarsTest, ANewSessionKeyNeedsThePasswordAgain) {
  TestClient thief(server);
  const auto hello = thief.exchange(obj({{"c", "bluemoon"}, {"v", "1"}})).header;
  const auto wrapped = toBase64(rsaEncrypt(thief.key, hello["xmlPubicKey"].str()).value());
  thief.exchange(obj({{"c", "sandbird"}, {"i", ada->session}, {"r", wrapped}}));
  thief.session = ada->session;
  thief.uuid = ada->uuid;
  EXPECT_EQ(resultOf(thief.ask("GetKey")), "failedauthenticationFailed");
}

}  // namespace
}  // namespace game
