#include "data/building_kinds.h"
#include "data/durations.h"
#include "engine/device.h"
#include "rules/civilizations.h"
#include "rules/research.h"
#include "rules/spies.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Growth : public Ruled {
 protected:
  Growth() {
    info()["material"].SetField("maxPoints", 100'000'000);
    info()["material"].SetField("curPoints", 50'000'000);
    info()["prestige"].SetNumber(200 * 30 * 30);
  }
  int64_t has(std::string_view store) const { return info()[store]["curPoints"].n(); }
  std::string add(const char* type, int64_t lv) {
    const auto id = i->buildings->initSetting(type, {});
    auto record = (*i->buildings)[id];
    record.SetField("upgrading", false);
    record.SetField("lv", lv);
    db()["buildings"].SetField(buildingKind(type)->level(), lv);
    return id;
  }
  void pass(int64_t milliseconds) {
    i->d->serverTime += milliseconds;
    i->buildings->frame();
    i->spies->frame();
    i->research->frame();
    i->civilizations->eachSecond();
  }
};

const std::string palace = "1", barrack = "2", bank = "3";

TEST_F(Growth, ALevelIsPaidAndCompletesOnceItsTimeIsOver) {
  const auto need = i->buildings->getUpgrade(palace).value();
  const auto material = has("material"), prestige = info()["prestige"].n();
  EXPECT_TRUE(i->buildings->upgrade(palace));
  EXPECT_FALSE(i->buildings->upgrade(palace));
  EXPECT_EQ(has("material"), material - need.material);
  pass(need.seconds * 1000 - 1);
  EXPECT_EQ(db()["buildings"]["palaceLv"].n(), 1);
  pass(1);
  pass(0);
  const auto row = i->buildings->row("Palace", 2);
  EXPECT_EQ((*i->buildings)[palace]["lv"].n(), 2);
  EXPECT_EQ(db()["buildings"]["palaceLv"].n(), 2);
  EXPECT_EQ(info()["palaceLv"].n(), 2);
  EXPECT_EQ(db()["battles"]["maxAtkTimes"].n(), row["maxAtkTimes"].n());
  EXPECT_EQ(info()["timeSand"]["maxPoints"].n(), row["maxTimeSand"].n());
  EXPECT_EQ(info()["prestige"].n(), prestige + row["expGained"].n());
}

// No end in an idle record gives a level, and none is waited for without an end.
TEST_F(Growth, OnlyWhatIsUnderWayCompletes) {
  auto record = (*i->buildings)[bank];
  record.SetField("upgradeUntil", 100);
  pass(0);
  EXPECT_EQ(record["lv"].n(), 1);
  EXPECT_FALSE(i->buildings->finishNow(bank));
  record.SetField("upgrading", true);
  record.SetField("upgradeUntil", 0);
  pass(0);
  EXPECT_EQ(record["lv"].n(), 2);
}

TEST_F(Growth, WhatALevelNeedsIsNamedAndAskedFor) {
  const auto possible = [&](const std::string& id) { return i->buildings->getUpgrade(id)->isPossible(); };
  EXPECT_FALSE(possible(bank));  // the palace has the same level
  EXPECT_FALSE(i->buildings->upgrade(bank));
  db()["buildings"].SetField("palaceLv", 2);
  EXPECT_TRUE(possible(bank));
  i->buildings->row("Bank", 2).SetField("unlockCiv", 3);
  EXPECT_FALSE(possible(bank));
  db()["civilizations"]["civilization3"].SetField("curStat", 1);
  EXPECT_TRUE(possible(bank));

  info()["prestige"].SetNumber(0);
  EXPECT_FALSE(possible(palace));

  // The unit of the present level counts, and one without stars passes.
  i->buildings->row("Barrack", 1).SetField("starNeed", 3);
  i->buildings->row("Barrack", 2).SetField("starNeed", 1);
  auto unit = db()["units"]["heavyInfantry"];
  unit.SetField("star", 2);
  EXPECT_FALSE(possible(barrack));
  unit.SetField("star", 3);
  EXPECT_TRUE(possible(barrack));
  unit.RemoveField("star");
  EXPECT_TRUE(possible(barrack));

  info()["material"].SetField("curPoints", i->buildings->getUpgrade(bank)->material);
  EXPECT_TRUE(i->buildings->upgrade(bank));
  EXPECT_EQ(has("material"), 0);
  (*i->buildings)[barrack].SetField("lv", 22);
  EXPECT_FALSE(i->buildings->getUpgrade(barrack));
}

TEST_F(Growth, TwoBuildingsGrowAtOnceAndNewOnesCount) {
  db()["buildings"].SetField("palaceLv", 2);
  EXPECT_TRUE(i->buildings->upgrade(bank));
  EXPECT_TRUE(i->buildings->upgrade(barrack));
  EXPECT_EQ(i->buildings->getBuildingUpgradeQuota(), 0);
  EXPECT_FALSE(i->buildings->upgrade(palace));
  EXPECT_TRUE(i->buildings->buy("Treasury"));
  EXPECT_NE(i->buildings->build({}), "");
  EXPECT_EQ(i->buildings->getBuildingUpgradeQuota(), -1);
}

TEST_F(Growth, SeveralStoresAddUp) {
  db()["buildings"].SetField("palaceLv", 4);
  const auto room = info()["money"]["maxPoints"].n();
  const auto gives = [&](int lv) { return i->buildings->row("Treasury", lv)["maxMoney"].n(); };
  for (int k = 0; k < 2; ++k) {
    EXPECT_NE(i->buildings->initSetting("Treasury", {}), "");
    pass(10 * dayMs);
  }
  EXPECT_EQ(info()["money"]["maxPoints"].n(), room + 2 * gives(1));
  EXPECT_TRUE(i->buildings->upgrade("5"));
  pass(10 * dayMs);
  EXPECT_EQ(info()["money"]["maxPoints"].n(), room + gives(2) + gives(1));
  EXPECT_EQ(db()["buildings"]["treasuryLv"].n(), 2);
}

TEST_F(Growth, ABarrackTeachesItsUnit) {
  EXPECT_FALSE(i->units->isUnitTypeUnlocked(UnitType::lightInfantry));
  EXPECT_TRUE(i->buildings->upgrade(barrack));
  pass(dayMs);
  const auto archer = db()["units"]["lightInfantry"];
  EXPECT_EQ(archer["unitPhase"].n(), 1);
  EXPECT_EQ(archer["star"].n(), 1);
  EXPECT_EQ(archer["atk"].n(), db()["Units"]["Archer"]["atk"].n());
  EXPECT_GT(archer["price"].n(), 0);
}

TEST_F(Growth, ThePalaceMaySkipLevels) {
  EXPECT_TRUE(i->buildings->upgrade(palace));
  const auto prestige = info()["prestige"].n();
  EXPECT_TRUE(i->buildings->directUpgardePalaceToLv(5));
  EXPECT_FALSE((*i->buildings)[palace]["upgrading"].b());
  EXPECT_EQ(info()["prestige"].n(), prestige + i->buildings->row("Palace", 5)["expGained"].n());
  EXPECT_FALSE(i->buildings->directUpgardePalaceToLv(5));
  EXPECT_FALSE(i->buildings->directUpgardePalaceToLv(99));
}

TEST_F(Growth, SpiesAreTrainedAndSentAndTheirHaulIsPaidOnce) {
  EXPECT_FALSE(i->spies->train(1));
  db()["buildings"].SetField("palaceLv", 2);
  add("BlackSuite", 2);
  EXPECT_EQ(i->spies->getMaxSpyNumber(), 10);
  EXPECT_FALSE(i->spies->march());
  for (const auto& [spies, possible] :
       {std::pair{0, false}, {-1, false}, {11, false}, {7, true}, {4, false}, {3, true}})
    EXPECT_EQ(i->spies->train(spies), possible) << spies;
  EXPECT_EQ(i->spies->getCurrentSpyNumber(), 10);

  EXPECT_TRUE(i->spies->march());
  EXPECT_FALSE(i->spies->march());
  EXPECT_EQ(i->spies->getCurrentSpyNumber(), 0);
  EXPECT_EQ(i->spies->getMarchCountdownTime(), 4 * hourMs);
  const auto money = has("money"), gems = info()["gem"].n();
  pass(4 * hourMs - 1);
  EXPECT_TRUE(i->spies->isMarching());
  pass(1);
  pass(0);
  ASSERT_EQ(db()["battles"]["attackReports"].Count(), 1);
  const auto report = db()["battles"]["attackReports"][0];
  EXPECT_EQ(report["lostSpy"].n(), 10);
  EXPECT_EQ(has("money"), money + report["oppLootMoney"].n());
  EXPECT_EQ(info()["gem"].n(), gems + report["oppLootGem"].n());
  EXPECT_LE(report["oppLootTimeSand"].n(), db()["gameSettings"]["spyTSMax"].n());
}

TEST_F(Growth, TheIntelligenceReportsAndExaggerates) {
  i->spies->updateLocalInfo();
  EXPECT_EQ(db()["intel"]["realDef"].n(), 0);
  db()["buildings"].SetField("intelligenceLv", 1);
  for (UnitType type : unitTypes) db()["units"][nameOf(type)].SetField("own", 0);
  auto unit = db()["units"]["cavalry"];
  for (const auto& [name, value] : {std::pair{"own", 10}, {"atk", 7}, {"health", 100}, {"armor", 100}})
    unit.SetField(name, value);
  db()["battles"].SetField("lootMoney", 1001);
  i->spies->updateLocalInfo();
  for (const auto& [name, value] : {std::pair{"realAtk", 70},
                                    {"realDef", 1500},
                                    {"fakeDef", 1949},
                                    {"fakeMoneyLoot", 700},
                                    {"isEarthCover", 1}})
    EXPECT_EQ(db()["intel"][name].n(), value) << name;
}

TEST_F(Growth, OneStrategyGrowsAtATimeAndNoneBeyondItsEnd) {
  info()["civilizationRes"].SetField("curPoints", 5000);
  const auto step = i->research->getStrategyUpgrade("WaterBait").value();
  EXPECT_TRUE(i->research->upgradeStrategy("WaterBait"));
  EXPECT_FALSE(i->research->upgradeStrategy("WaterBait"));
  EXPECT_FALSE(i->research->upgradeStrategy("WindMiss"));
  EXPECT_EQ(has("civilizationRes"), 5000 - step.civilizationRes);
  pass(step.seconds * 500);
  EXPECT_FLOAT_EQ(i->research->getStrategyUpgradeProcess("WaterBait"), 0.5f);
  pass(step.seconds * 500);
  EXPECT_EQ(db()["strategies"]["WaterBait"]["strength"].n(), 10);
  EXPECT_FALSE(i->research->finishStrategyUpgrading("WaterBait"));

  db()["strategies"]["WaterBait"].SetField("raw", 495);  // a further step would lead past the end
  EXPECT_FALSE(i->research->upgradeStrategy("WaterBait"));
  EXPECT_FALSE(i->research->isStrategyMaxStrength("WaterBait"));
}

TEST_F(Growth, MagicIsPaidFirstAndLastsFourHoursFromNow) {
  auto skill = db()["buff"]["EarthShake"];
  info()["gem"].SetNumber(299);
  EXPECT_EQ(i->research->useMagic("scroll4").words.substr(0, 21), "Earth Shake activated");
  pass(hourMs);
  EXPECT_EQ(i->research->useMagic("scroll4").words, "You have 4 more hours for Earth Shake.");
  EXPECT_EQ(i->research->getMagicCountdown("scroll4"), 7 * hourMs);
  EXPECT_FALSE(i->research->useMagic("scroll4").worked);
  EXPECT_EQ(info()["gem"].n(), 99);
  pass(8 * hourMs);
  EXPECT_EQ(skill["valid"].n(), 0);
  info()["gem"].SetNumber(100);
  EXPECT_TRUE(i->research->useMagic("scroll4").worked);
  EXPECT_EQ(i->research->getMagicCountdown("scroll4"), 4 * hourMs);

  for (const char* none : {"scroll0", "scroll18", "scroll", "item4", "scroll4x"})
    EXPECT_FALSE(i->research->useMagic(none).worked) << none;
}

TEST_F(Growth, TwoScrollsAskForTheTimeOfDay) {
  struct {
    float hour;
    bool night, day;
  } const cases[] = {{5.9f, true, false}, {6, false, true}, {18, false, true}, {18.1f, true, false}};
  for (const auto& [hour, night, day] : cases) {
    engine::device().setHour(hour);
    info()["gem"].SetNumber(200);
    EXPECT_EQ(i->research->useMagic("scroll1").worked, night) << hour;
    EXPECT_EQ(i->research->useMagic("scroll2").worked, day) << hour;
    EXPECT_EQ(info()["gem"].n(), 100);
  }
  engine::device().setHour(19);
  EXPECT_FALSE(i->research->dayOrNight());
  i->research->sunInfo(60, 10);  // in July
  EXPECT_TRUE(i->research->dayOrNight());
  engine::device().setHour({});
}

TEST_F(Growth, CivilizationsFollowTheirForerunnersAndStrengthenOnce) {
  using enum Civilizations::State;
  info()["civilizationRes"].SetField("curPoints", 5000);
  auto& civilizations = *i->civilizations;
  EXPECT_FALSE(civilizations.evolve(2));
  EXPECT_TRUE(civilizations.evolve(1));
  EXPECT_FALSE(civilizations.evolve(1));
  add("EvolutionLab", 1);
  pass(dayMs);
  pass(0);
  EXPECT_EQ(civilizations.getState(1), evolved);
  EXPECT_EQ(civilizations.getState(2), open);
  EXPECT_EQ(civilizations.getState(3), locked);

  db()["units"]["heavyInfantry"].SetField("atk", 20);
  const auto left = has("civilizationRes") - civilizations.getPrice(2);
  EXPECT_TRUE(civilizations.evolve(2));
  EXPECT_TRUE(civilizations.finishNow(2));
  EXPECT_FALSE(civilizations.finishNow(2));
  EXPECT_FALSE(civilizations.evolve(2));
  EXPECT_EQ(db()["units"]["heavyInfantry"]["atk"].n(), 25);
  EXPECT_EQ(has("civilizationRes"), left);

  db()["Civilizations"]["civilization4"].SetField("preID", "1$2");
  db()["Civilizations"]["civilization5"].SetField("preID", "1$99");
  db()["Civilizations"]["civilization5"].SetField("evolutionLabLv", 1);
  pass(0);
  EXPECT_EQ(civilizations.getState(4), open);
  EXPECT_EQ(civilizations.getState(5), locked);
  EXPECT_EQ(civilizations.getState(99), unknown);
}

}  // namespace
}  // namespace game
