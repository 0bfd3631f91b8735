#include <set>

#include "server_test.h"

namespace game {
namespace {

// Two players with an army of 100 soldiers each.
class BattlesTest : public ServerTest {
 protected:
  BattlesTest() {
    for (auto* client : {&player, &other}) {
      auto tree = client->enrollGuest()["player"];
      tree["units"]["heavyInfantry"].SetField("own", 100);
      client->firstHeartbeat(XSONObject::obj({{"lastServerTime", server.now()}, {"units", tree["units"]}}));
    }
  }

  // Ends the last battle: its losses count as booked, and the camp is full again.
  void rest() {
    server.advance(10'000);
    player.heartbeat(XSONObject::obj({{"lastServerTime", server.now()}}));
  }

  XSONObject attack(const std::string& mode, const std::string& id, XSONObject more = XSONObject::obj()) {
    more.Merge(XSONObject::Parse(R"({"moneyReduce": 100, "materialReduce": 100, "honorStage": "1",
      "isNationWarTarget": false, "isBroRevenge": false, "estimateScrolls1": ["scroll18"], "estimateItems1": [],
      "estimateScrolls2": ["scroll18"], "estimateItems2": [], "estimateScrolls3": ["scroll18"], "estimateItems3": []})"));
    more.SetField("mode", mode);
    more.SetField("defenderID", id);
    return player.ask("Battle", more);
  }

  TestClient player{server}, other{server};
};

TEST_F(BattlesTest, AMatchedOpponentIsFoughtAndLosesWhatTheReportSays) {
  const auto offer = player.ask("RandomMatch")["oppPlayers"];
  ASSERT_EQ(offer.Count(), 6);  // five opponents and "validUntil"
  EXPECT_EQ(offer["validUntil"].n(), server.now() + 600'000);
  const auto id = offer.keyAt(0);
  for (const auto& [other, none] : this->other.ask("RandomMatch")["oppPlayers"])
    EXPECT_TRUE(other == "validUntil" || !offer.HasField(other)) << "offered to two players";

  const auto report = attack("normal", id)["battleFinale"];
  EXPECT_EQ(report["oppID"].str(), id);
  EXPECT_EQ(report["attackerName"].str(), player.username);
  EXPECT_EQ(report["lootScrolls"].Count(), report["stars"].n() > 0 ? 1 : 0);
  // The honour is shown when the army is back; before, it would tell the player how the battle ends.
  const auto honour = [&] {
    const auto update = player.heartbeat(XSONObject::obj({{"lastServerTime", server.now()}}))["playerUpdate"];
    return update["battles"]["gloryMedals"].n();
  };
  EXPECT_EQ(honour(), 100);
  server.advance(report["validTimestamp"].n() - server.now());
  EXPECT_EQ(honour(), 100 + report["attackerHonorInc"].n());

  const auto after =
      player.ask("TargetMatch", XSONObject::obj({{"targetUUID", id}, {"urid", "x"}}))["targetPlayer"];
  const auto before = offer[id];
  EXPECT_EQ(after["playerInfo"]["money"]["curPoints"].n(),
            before["playerInfo"]["money"]["curPoints"].n() - report["oppLootMoney"].n());
  int64_t lost = 0;
  for (const auto& [type, units] : report["defenderUnitsLost"]) {
    EXPECT_EQ(after["units"][type]["own"].n(), before["units"][type]["own"].n() - units.n());
    lost += units.n();
  }
  EXPECT_GT(lost, 0);

  server.advance(11 * hour);  // the opponent has regained all losses
  const auto rested =
      player.ask("TargetMatch", XSONObject::obj({{"targetUUID", id}, {"urid", "x"}}))["targetPlayer"];
  EXPECT_EQ(rested["units"].ToString(), before["units"].ToString());
}

TEST_F(BattlesTest, PlayersAreAttackedOnlyWithoutAShieldAndAreTold) {
  const auto target = XSONObject::obj({{"targetUUID", other.uuid}, {"urid", "x"}});
  EXPECT_FALSE(player.ask("TargetMatch", target)["targetPlayer"]["isPlayerAttackable"].b());
  EXPECT_EQ(attack("target", other.uuid)["request"].str(), "failed");
  EXPECT_EQ(attack("normal", player.uuid)["request"].str(), "failed");
  for (int k = 0; k < 20; ++k)  // matches offer only players without a shield
    EXPECT_FALSE(player.ask("RandomMatch")["oppPlayers"].HasField(other.uuid));

  server.advance(25 * hour);
  EXPECT_TRUE(player.ask("TargetMatch", target)["targetPlayer"]["isPlayerAttackable"].b());
  const auto honour = [&] { return server.player(other.username)["battles"]["gloryMedals"].n(); };
  const auto before = honour();
  const auto report = attack("target", other.uuid)["battleFinale"];
  EXPECT_NE(report["defenderHonorInc"].n(), 0);
  EXPECT_EQ(honour(), before + report["defenderHonorInc"].n());
  const auto heard = other.heartbeat()["playerUpdate"]["newBattles"];
  ASSERT_GE(heard.Count(), 1);
  EXPECT_EQ(heard[heard.Count() - 1]["urid"].str(), report["urid"].str());
  EXPECT_EQ(other.heartbeat()["playerUpdate"]["newBattles"].Count(), 0);
  EXPECT_EQ(report.ToString().find("password"), std::string::npos);
}

// An attack can be avenged only once, so a shield raised after the match must not cost the player the
// revenge.
TEST_F(BattlesTest, AShieldRaisedAfterTheMatchDoesNotStopTheAttack) {
  server.advance(25 * hour);
  const auto shield = [&] {
    EXPECT_EQ(other.ask("Protect", XSONObject::obj({{"mode", "start"}, {"addHours", 8}}))["request"].str(),
              "success");
  };
  EXPECT_TRUE(player
                  .ask("TargetMatch", XSONObject::obj({{"targetUUID", other.uuid},
                                                       {"urid", "x"}}))["targetPlayer"]["isPlayerAttackable"]
                  .b());
  shield();
  EXPECT_EQ(attack("target", other.uuid)["request"].str(), "success");
  rest();
  server.advance(hour / 6);
  EXPECT_EQ(attack("target", other.uuid)["request"].str(), "failed");
}

TEST_F(BattlesTest, ComputerPlayersRaidAndCanBeAttackedInRevenge) {
  server.advance(47 * hour);  // a new player has a shield for a day
  const auto heard = player.heartbeat()["playerUpdate"]["newBattles"];
  ASSERT_GE(heard.Count(), 1);
  for (int k = 0; k + 1 < heard.Count(); ++k)
    EXPECT_EQ(heard[k]["stars"].n(), 0) << "whoever was beaten has a day's rest";
  EXPECT_TRUE(heard[0]["canRevenge"].b());
  const auto raider = heard[0]["attackerPlayerInfo"]["uuid"].str();
  rest();
  player.ask("TargetMatch", XSONObject::obj({{"targetUUID", raider}, {"urid", heard[0]["urid"].str()}}));
  EXPECT_EQ(attack("target", raider)["request"].str(), "success");
  const auto paidBack = server.player(player.username)["battles"]["defenseReports"][0];
  EXPECT_EQ(paidBack["urid"].str(), heard[0]["urid"].str());
  EXPECT_FALSE(paidBack["canRevenge"].b()) << "each raid is paid back once";
}

// The client books the losses of all raids of an absence at once.
TEST_F(BattlesTest, RaidsDuringAnAbsenceKillNoSoldierTwice) {
  server.advance(120 * hour);
  int64_t fallen = 0;
  for (const auto& [none, report] : player.heartbeat()["playerUpdate"]["newBattles"])
    for (const auto& [type, units] : report["defenderUnitsLost"]) fallen += units.n();
  EXPECT_GT(fallen, 50);
  EXPECT_LE(fallen, 100);
}

// There are raids for ten days, however long a player stays away.
TEST_F(BattlesTest, PlayersAwayForTenDaysAreNotRaided) {
  server.advance(15 * 24 * hour);
  const auto heard = player.heartbeat()["playerUpdate"]["newBattles"].Count();
  EXPECT_GT(heard, 5);  // there is a day without raids after each defeat
  EXPECT_LT(heard, 15);
}

// Two players attack each other before either client has booked any losses.
TEST_F(BattlesTest, CrossingAttacksKillNoSoldierTwice) {
  server.advance(25 * hour);
  for (auto* who : {&player, &other})  // with earlier raids confirmed, the camp is full again
    for (int k = 0; k < 2; ++k) who->heartbeat();
  const auto first = attack("target", other.uuid)["battleFinale"];
  std::swap(player, other);
  const auto second = attack("target", other.uuid)["battleFinale"];
  const auto left = [&](const char* lost) { return 100 - first[lost]["heavyInfantry"].n(0); };
  EXPECT_EQ(second["attackerUnits"]["heavyInfantry"]["own"].n(), left("defenderUnitsLost"));
  EXPECT_EQ(second["defenderUnits"]["heavyInfantry"]["own"].n(), left("unitsLost"));
}

// The player's own game books what was taken, but only when it hears of the raid.
TEST_F(BattlesTest, UntilARaidIsHeardOfThereIsLessToTake) {
  server.advance(25 * hour);
  auto units = server.player(other.username)["units"];
  units["heavyInfantry"]["own"].SetNumber(0);
  const auto hear = [&] {
    for (int k = 0; k < 2; ++k) other.heartbeat(XSONObject::obj({{"units", units.clone()}}));
  };
  const auto percentLeft = [&] {
    const auto found =
        player.ask("TargetMatch", XSONObject::obj({{"targetUUID", other.uuid}, {"urid", "x"}}));
    return found["targetPlayer"]["playerInfo"]["moneyLootReduce"].n(100);
  };
  hear();
  EXPECT_EQ(percentLeft(), 100);
  EXPECT_GT(attack("target", other.uuid)["battleFinale"]["oppLootMoney"].n(), 0);
  EXPECT_LT(percentLeft(), 100);
  hear();
  EXPECT_EQ(percentLeft(), 100);
}

TEST_F(BattlesTest, WinningInTheArenaTakesTheOpponentsPlace) {
  const auto places = player.ask("ArenaMatch")["oppPlayers"];
  ASSERT_EQ(places["matchData"].Count(), 5);
  const auto own = places["arenaRank"].n();
  EXPECT_EQ(places["arenaSize"].n(), own);
  for (const auto& [id, record] : places["matchData"]) {
    const auto answer = attack("arena", id);
    const bool won = answer["battleFinale"]["stars"].n() > 0;
    EXPECT_EQ(answer["oppPlayers"].exists(), won);
    EXPECT_EQ(player.ask("ArenaMatch")["oppPlayers"]["arenaRank"].n(), won ? record["arenaRank"].n() : own);
    if (won) return;
    rest();
  }
}

// Players can pay for other opponents. The next one above the player is always among them.
TEST_F(BattlesTest, TheArenaOffersOtherOpponentsEachTime) {
  std::set<std::string> offers;
  for (int k = 0; k < 3; ++k) {
    const auto places = player.ask("ArenaMatch")["oppPlayers"];
    const auto offered = places["matchData"];
    ASSERT_EQ(offered.Count(), 5);
    EXPECT_EQ(offered[4]["arenaRank"].n(), places["arenaRank"].n() - 1);
    std::string names;
    for (const auto& id : offered.keys()) names += id;
    offers.insert(names);
  }
  EXPECT_EQ(offers.size(), 3u);
}

// When the opponent is the same, only the key distinguishes a new attack from a retry.
TEST_F(BattlesTest, EqualAttacksWithDifferentKeysBothCount) {
  auto defender = player.ask("GetExpeditionMatch")["oppPlayers"][0].clone();
  defender["playerInfo"].SetField("battleID", "battle0");
  defender["units"]["heavyInfantry"].SetField("own", 1);  // somebody is left for the next attack
  std::set<std::string> reports;
  for (const char* key : {"k1", "k1", "k2"})
    reports.insert(
        attack("campaign", "ai",
               XSONObject::obj({{"defenderRaw", defender}, {"syncKey", key}}))["battleFinale"]["urid"]
            .str());
  EXPECT_EQ(reports.size(), 2u);
}

// The heartbeat after an attack already contains its loot, so no other device may book it again.
TEST_F(BattlesTest, LootThatAClientHasReportedIsNotBookedAgain) {
  attack("normal", player.ask("RandomMatch")["oppPlayers"].keyAt(0));
  const auto isHandled = [&] {
    return server.player(player.username)["battles"]["attackReports"][0]["handled"].b();
  };
  player.heartbeat(XSONObject::obj({{"lastServerTime", server.now()}}));
  EXPECT_FALSE(isHandled());
  server.advance(10'000);
  player.heartbeat(XSONObject::obj({{"lastServerTime", server.now()}}));
  EXPECT_TRUE(isHandled());
}

TEST_F(BattlesTest, TheFirstBattleBringsItsHonour) {
  const auto honour = [&] { return server.player(player.username)["battles"]["gloryMedals"].n(); };
  for (const int count : {1, 1, 2}) player.heartbeat(XSONObject::obj({{"battleCount", count}}));
  EXPECT_EQ(honour(), 130);
}

TEST_F(BattlesTest, CampaignsAndExpeditionsHaveTheirOwnOpponents) {
  const auto armies = player.ask("GetExpeditionMatch", XSONObject::obj({{"nation", "US"}}))["oppPlayers"];
  ASSERT_EQ(armies.Count(), 6);
  EXPECT_GT(armies[5]["units"]["heavyInfantry"]["own"].n(), armies[0]["units"]["heavyInfantry"]["own"].n());
  std::set<std::string> names;
  for (const auto& [none, army] : armies) {
    const auto [name, isNew] = names.insert(army["playerInfo"]["username"].str());
    EXPECT_TRUE(isNew && name->find(' ') == std::string::npos) << *name << " is no player's name";
  }

  const auto fight = [&](const XSONObject& army) {
    auto defender = army.clone();
    defender["playerInfo"].SetField("battleID", "battle0");
    return attack("campaign", "ai", XSONObject::obj({{"defenderRaw", defender}}))["battleFinale"];
  };
  auto units = server.player(player.username)["units"];
  units["heavyInfantry"].SetField("own", 300);
  player.heartbeat(XSONObject::obj({{"units", units}}));
  const auto report = fight(armies[0]);
  EXPECT_EQ(report["battleID"].str(), "battle0");
  // A player who spends a third of what they have beats the first army, but not the last.
  EXPECT_GT(report["stars"].n(), 0);
  EXPECT_EQ(fight(armies[5])["stars"].n(), 0);
  EXPECT_FALSE(report.HasField("attackerHonorInc"));
  EXPECT_GE(report["oppLootMoney"].n(), 300);
  // Only campaigns take an opponent that the client has made up.
  EXPECT_EQ(
      attack("normal", "bazinga1", XSONObject::obj({{"defenderRaw", armies[0].clone()}}))["request"].str(),
      "failed");
}

// The emperor's brotherhood has the first seat of the council.
TEST_F(BattlesTest, ACouncilSeatStrengthensItsBrotherhood) {
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  const auto defender = player.ask("GetExpeditionMatch")["oppPlayers"][0].clone();
  defender["playerInfo"].SetField("battleID", "battle0");
  const auto councilBonus = [&](TestClient& who) {
    std::swap(who, player);
    const auto report =
        attack("campaign", "ai", XSONObject::obj({{"defenderRaw", defender}}))["battleFinale"];
    std::swap(who, player);
    return report["councilAtkBuff"].n();
  };
  EXPECT_EQ(councilBonus(other), 0);
  EXPECT_EQ(councilBonus(emperor), 2);  // half of 500 hundredths, rounded to the even number
}

}  // namespace
}  // namespace game
