#include <gtest/gtest.h>

#include "tests/battle/armies.h"

using namespace game;

namespace {

XSONObject player(const std::string& name, int64_t own) {
  auto made = record(name, {{UnitType::lightInfantry, own, 50, 101}});
  made["playerInfo"].Merge(
      XSONObject::Parse(R"({"password": "hidden", "permKey": "hidden", "memKey": "hidden",
    "cards": {"4242": "hidden"}, "qorPwd": "hidden",
    "king": {}, "notice": {}, "nation": "US", "palaceLv": 3, "battleID": "battle7",
    "money": {"curPoints": 10000}, "material": {"curPoints": 5000}, "civilizationRes": {"curPoints": 100}})"));
  made.SetField("battles", XSONObject::obj({{"gloryMedals", 1000}}));
  made.SetField("aiArmyValue", 0);
  made.SetField("brotherhood", XSONObject::obj({{"brotherhoodName", "Stone"}, {"money", 1}}));
  return made;
}

XSONObject report(const std::string& mode, int64_t defenders = 1, bool first = false) {
  engine::Random chance(1);
  Battle battle({.attacker = player("A", 1000),
                 .defender = player("D", defenders),
                 .gameSettings = plainSettings(),
                 .mode = mode,
                 .now = 5000,
                 .bonuses = {.worldWarMatch = 0.05f}},
                chance);
  const auto won = [](int stars) { return XSONObject::arr({"scroll" + std::to_string(stars)}); };
  const BattleStakes stakes{
      .oppID = "opp",
      .barrackLv = 5,
      .scrolls = won,
      .items = won,
      .unitsTable =
          XSONObject::Parse(R"({"Archer": {"unitType": "lightInfantry", "unitPhase": 1, "population": 2}})"),
      .ubid = "ours",
      .oppUBID = "theirs",
      .broURID = "wanted"};
  if (first) return buildFirstBattleResult(battle, stakes, chance);
  battle.runBattleRounds();
  return buildBattleResult(battle, stakes, chance);
}

}  // namespace

TEST(BattleResult, ContainsEverythingButSecrets) {
  const auto won = report("normal");
  const auto expected = XSONObject::Parse(R"({
    "attackerTotalValue": 87000, "defenderTotalValue": 87, "attackerLostPercentage": 0, "defenderLostPercentage": 40,
    "bazinga": false, "validTimestamp": 15000, "stars": 3, "attackerHonorInc": 24, "defenderHonorInc": -8,
    "oppLootMoney": 2000, "oppLootMoneyWithReward": 2100, "moneyLootReduce": 20, "oppLootMaterial": 1000,
    "oppLootMaterialWithReward": 1100, "materialLootReduce": 20, "oppLootCivRes": 10, "civResLootReduce": 10,
    "oppLootTimeSand": 0, "oppLootGem": 0, "expGained": 25, "lootScrolls": ["scroll3"], "lootItems": ["scroll3"],
    "warValue": 0, "populationRelease": 0, "unitsLost": {"lightInfantry": 0}, "defenderWarValue": 87,
    "defenderPopulationRelease": 2, "defenderUnitsLost": {"lightInfantry": 1}, "handled": false, "canRevenge": true,
    "broRevengeRequested": false, "rawRevenue": 3300, "relativeRevenue": 3300, "revenueRatio": 100,
    "defenderName": "D", "attackerName": "A", "mode": "normal", "oppID": "opp", "councilAtkBuff": 5})");
  for (auto [name, value] : expected) EXPECT_EQ(won[name].ToString(), value.ToString()) << name;
  EXPECT_EQ(won["urid"].str().size(), 36u);
  EXPECT_EQ(won["attackerUnits"]["lightInfantry"]["own"].n(), 1000);
  EXPECT_EQ(won["attackerPlayerInfo"]["brotherhoodName"].str(), "Stone");
  EXPECT_EQ(won["attackerBuffList"]["navyAtkBuff"].n(), 5);
  for (const char* mode : {"normal", "target", "arena", "campaign", "broWar", "expedition"})
    EXPECT_EQ(report(mode).ToString().find("hidden"), std::string::npos) << mode;
}

TEST(BattleResult, ShowsTheUnitsThatFought) {
  auto defender = player("D", 1001);
  defender["playerInfo"].SetField("militaryReduce", 50);
  engine::Random chance(1);
  const Battle battle({.attacker = player("A", 1000),
                       .defender = defender,
                       .gameSettings = plainSettings(),
                       .mode = "normal"},
                      chance);
  const auto told = buildBattleResult(battle, {.barrackLv = 5, .unitsTable = XSONObject::obj()}, chance);
  EXPECT_EQ(told["attackerUnits"]["lightInfantry"]["own"].n(), 1000);
  EXPECT_EQ(told["defenderUnits"]["lightInfantry"]["own"].n(), 500);
  EXPECT_EQ(defender["units"]["lightInfantry"]["own"].n(), 1001);
}

TEST(BattleResult, DiffersByMode) {
  struct Case {
    const char* mode;
    std::vector<const char*> there, missing;
  };
  const Case cases[]{
      {"normal", {"attackerHonorInc"}, {"battleID", "broURID", "ubid", "ignoreShield"}},
      {"target", {"attackerHonorInc", "broURID", "isBroRevenge", "attackerUBID"}, {"broRevengeRequested"}},
      {"campaign", {"battleID"}, {"attackerHonorInc", "defenderHonorInc"}},
      {"arena", {}, {"attackerHonorInc", "battleID"}},
      {"broWar", {"ubid", "oppUBID", "attackerHonorInc"}, {"broURID"}},
  };
  for (const Case& c : cases) {
    const auto made = report(c.mode);
    for (const char* name : c.there) EXPECT_TRUE(made.HasField(name)) << c.mode << name;
    for (const char* name : c.missing) EXPECT_FALSE(made.HasField(name)) << c.mode << name;
  }
  EXPECT_EQ(report("campaign")["defenderPlayerInfo"]["playerInfo"]["battleID"].str(), "battle7");
  EXPECT_EQ(report("arena")["lootScrolls"].Count(), 0);
}

TEST(BattleResult, ADefeatBringsNoItems) {
  const auto lost = report("normal", 1000000);
  EXPECT_EQ(lost["stars"].n(), 0);
  EXPECT_EQ(lost["lootItems"].Count(), 0);
  EXPECT_EQ(lost["attackerHonorInc"].n(), -8);
  EXPECT_EQ(lost["defenderHonorInc"].n(), 8);
  EXPECT_LT(lost["relativeRevenue"].n(), lost["rawRevenue"].n());
}

TEST(BattleResult, TheFirstBattleIsWon) {
  const auto first = report("normal", 1000000, true);
  EXPECT_EQ(first["stars"].n(), 3);
  EXPECT_EQ(first["attackerHonorInc"].n(), 30);
  EXPECT_EQ(first["unitsLost"].Count(), 0);
  EXPECT_FALSE(first["canRevenge"].b());
}
