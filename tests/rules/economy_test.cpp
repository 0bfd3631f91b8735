#include "rules/production.h"
#include "rules/training.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

constexpr int64_t second = 1000, minute = 60 * second, hour = 60 * minute;

class Balances : public Ruled {};

TEST_F(Balances, StayWithinTheirStores) {
  const struct {
    int64_t have, inc, now;
  } cases[] = {{900, 500, 1000}, {1500, 0, 1500}, {1500, -50, 1450}, {30, -50, -20}, {10, 5, 15}};
  info()["money"].SetField("maxPoints", 1000);
  auto money = info()["money"]["curPoints"];
  for (const auto& [have, inc, now] : cases) {
    money.SetNumber(have);
    i->resources->incMoney(inc);
    EXPECT_EQ(money.n(), now) << have << ' ' << inc;
  }
  info()["gem"].SetNumber(30);
  EXPECT_FALSE(i->resources->decGem(31));
  EXPECT_EQ(info()["gem"].n(), 30);
  EXPECT_TRUE(i->resources->decGem(30));
  i->resources->incGem(-5);
  EXPECT_EQ(info()["gem"].n(), 0);
  money.SetNumber(1200);
  EXPECT_EQ(i->resources->resourceVacancy("money"), -200);
  i->resources->incChest(9'000'000'000'000);  // boxes are drawn one by one
  EXPECT_EQ(info()["items"]["box1"].n() + info()["items"]["box2"].n(), 10'000);
}

TEST_F(Balances, ExperienceCountsMoreAtLowLevels) {
  db()["gameSettings"]["constControl"].SetField("EXP_BOOST_1_20", 10);
  const struct { int64_t have, gained; } cases[] = {{0, 100}, {5000, 110}, {51 * 51 * 200, 100}};
  auto prestige = info()["prestige"];
  for (const auto& [have, gained] : cases) {
    prestige.SetNumber(have);
    i->resources->incExp(100);
    EXPECT_EQ(prestige.n(), have + gained) << have;
  }
  for (const auto& [points, level] : {std::pair{0, 0}, {199, 0}, {200, 1}, {799, 1}, {800, 2}, {1800, 3}}) {
    prestige.SetNumber(points);
    EXPECT_EQ(i->resources->getCurrentLvNumber(), level) << points;
  }
}

TEST_F(Balances, UndeadAreCalledOnceAtATimeAndPrintedMoneyIsPaidOnce) {
  i->production.make<Production>();
  db().SetField("buildings",
                XSONObject::Parse(
                    R"({"buildingCount":1,"1":{"type":"Cemetery","lv":3,"summoning":false,"harvestTime":0,
                                     "summonUntil":0,"totalLoot":5}})"));
  db()["buildings"]["1"].SetField("summonUntil", now);
  EXPECT_FALSE(i->production->summon("1"));
  i->d->serverTime = now + 1;
  EXPECT_TRUE(i->production->summon("1"));
  EXPECT_FALSE(i->production->summon("1"));

  auto brotherhood = db()["brotherhood"];
  brotherhood.SetField("money", 999);
  brotherhood.SetField("reserve", 1000);
  EXPECT_FALSE(i->production->printMoney());
  brotherhood.SetField("money", 1000);
  EXPECT_TRUE(i->production->printMoney());
  EXPECT_FALSE(i->production->printMoney() || i->production->harvestPrintedMoney());
  i->d->serverTime += 10 * second;
  EXPECT_TRUE(i->production->harvestPrintedMoney());
  EXPECT_FALSE(i->production->harvestPrintedMoney());
  EXPECT_EQ(brotherhood["money"].n(), 1100);
}

class Absences : public Ruled {
 protected:
  Absences() {
    auto buildings = XSONObject::Parse(
        R"({"buildingCount":6,"palaceLv":1,
            "1":{"type":"Palace","lv":1},"2":{"type":"Bank","lv":3,"printing":true,"harvestMoney":500,"harvestTime":7},
            "4":{"type":"Factory","lv":2},"5":{"type":"Factory","lv":0},"6":{"type":"EvolutionLab","lv":1},
            "7":{"type":"Bank","lv":1}})");
    db().SetField("buildings", buildings);
    for (auto resource : resources) {
      info()[resource].SetField("curPoints", 0);
      info()[resource].SetField("maxPoints", 1'000'000'000);
    }
    info()["pvpData"].SetField("currentStamina", 0);
  }
  std::string comeBackAfter(int64_t milliseconds) {
    info().SetField("lastServerTime", i->d->serverTime - milliseconds);
    i->production.make<Production>().collectOfflineProduction();
    std::string got;
    for (auto resource : resources) got += std::to_string(info()[resource]["curPoints"].n()) + " ";
    return got + std::to_string(info()["pvpData"]["currentStamina"].n());
  }
  int64_t rate(const char* kind, int lv) { return i->buildings->row(kind, lv)["auto"].n(); }

  static constexpr std::string_view resources[] = {"money", "material", "timeSand", "civilizationRes"};
};

TEST_F(Absences, ArePaidOnce) {
  const auto got = [&](int64_t minutes, int64_t seconds, int64_t printed, int64_t stamina) {
    return std::to_string(rate("Bank", 3) * minutes + printed) + " " +
           std::to_string(rate("Factory", 2) * minutes) + " " + std::to_string(rate("Palace", 1) * seconds) +
           " " + std::to_string(rate("EvolutionLab", 1) * minutes) + " " + std::to_string(stamina);
  };
  EXPECT_EQ(comeBackAfter(-hour), got(0, 0, 500, 0));
  EXPECT_EQ(db()["buildings"]["2"].ToString(),
            R"({"type":"Bank","lv":3,"printing":false,"harvestMoney":0,"harvestTime":0})");
  EXPECT_EQ(comeBackAfter(59 * second), got(0, 59, 500, 0));
  EXPECT_EQ(comeBackAfter(125 * minute), got(125, 59 + 125 * 60, 500, 20));
  EXPECT_EQ(info()["lastServerTime"].n(), i->d->serverTime);

  // Money that is still being printed waits.
  db()["buildings"]["2"].SetField("harvestMoney", 9);
  db()["buildings"]["2"].SetField("harvestTime", i->d->serverTime + 1);
  EXPECT_EQ(comeBackAfter(0), got(125, 59 + 125 * 60, 500, 20));
  EXPECT_EQ(db()["buildings"]["2"]["harvestMoney"].n(), 9);
}

class Bonuses : public Ruled {
 protected:
  Bonuses() {
    db().SetField("councils", XSONObject::Parse(R"({"current":{"policies":{},"brotherhoods":[
        {"ubid":"owls","buff":1500},{"ubid":"bees","buff":5}]}})"));
  }
  void activate(const char* policy, int status, int percent) {
    db()["councils"]["current"]["policies"].SetField(
        policy, XSONObject::obj({{"status", status}, {"funcNum", percent}}));
    i->bm->refresh();
  }
};

TEST_F(Bonuses, OfTheCouncil) {
  activate("policy2", 1, 10);
  EXPECT_FLOAT_EQ(i->bm->getTrainTimeFactor(), 0.9f);
  activate("policy16", 2, 20);
  EXPECT_FLOAT_EQ(i->bm->getTrainTimeFactor(), 0.9f);
  activate("policy16", 1, 50);
  for (const auto& [full, reduced] : {std::pair{0, 0}, {1, 1}, {3, 2}, {5, 2}, {100, 50}})
    EXPECT_EQ(i->bm->getReducedTrainTime(full), reduced) << full;
  activate("policy16", 1, 120);  // nobody is paid for training
  EXPECT_EQ(i->bm->getReducedTrainTime(100), 0);
  activate("policy6", 1, 10);
  EXPECT_EQ(i->bm->getCasinoResourceFinal(15), 16);

  for (const auto& [ubid, war, match] : {std::tuple{"", 0.0f, 0.0f},
                                         {"owls", 0.15f, 0.075f},
                                         {"bees", 0.0005f, 0.0002f},
                                         {"ants", 0.0f, 0.0f}}) {
    db()["interact"].SetField("ubid", ubid);
    i->bm->refresh();
    EXPECT_FLOAT_EQ(i->bm->getWorldWarBuff(), war) << ubid;
    EXPECT_FLOAT_EQ(i->bm->getWorldWarMatchBuff(), match) << ubid;
  }
}

TEST_F(Bonuses, OfTheBrotherhoodNeedAMinistry) {
  db()["interact"].SetField("ubid", "owls");
  db().SetField("brotherhood", XSONObject::Parse(R"({"memberBuff":{
      "3":{"factor":50,"curLv":3,"unlockForeignMinistryLv":2},
      "9":{"factor":250,"curLv":1,"unlockForeignMinistryLv":1}}})"));
  db()["strategies"]["WindMiss"].SetField("raw", 1000);
  const auto at = [&](int ministry) {
    db()["buildings"].SetField("foreignMinistryLv", ministry);
    i->bm->refresh();
  };
  at(1);
  EXPECT_FLOAT_EQ(i->bm->getFactoryBuffTotal(), 0);
  EXPECT_EQ(db()["strategies"]["WindMiss"]["strength"].n(), 1025);
  at(2);
  EXPECT_FLOAT_EQ(i->bm->getFactoryBuffTotal(), 0.015f);
  db()["interact"].SetField("ubid", "");
  i->bm->refresh();
  EXPECT_EQ(db()["strategies"]["WindMiss"]["strength"].n(), 1000);
}

TEST_F(Bonuses, OfThronesLastAsLongAsThePosition) {
  info().SetField("thronePositions", XSONObject::Parse(R"({"World":"traitor","US":"king","CN":"nobody"})"));
  db()["gameSettings"].SetField(
      "RTSPositions",
      XSONObject::Parse(
          R"({"traitor":{"atk":110,"hp":100},"king":{"money":20,"material":10,"civilizationRes":5,"hp":15}})"));
  i->bm->refresh();
  EXPECT_FLOAT_EQ(i->bm->getThroneAtkBuff(), -0.1f);
  EXPECT_FLOAT_EQ(i->bm->getThroneHealthBuff(), 0.15f);
  EXPECT_FLOAT_EQ(i->bm->getBankBuffTotal(), 0.2f);
  EXPECT_FLOAT_EQ(i->bm->getFactoryBuffTotal(), 0.1f);
  EXPECT_FLOAT_EQ(i->bm->getEvolutionLabBuffTotal(), 0.05f);
  info()["thronePositions"].RemoveField("US");
  i->bm->refresh();
  EXPECT_FLOAT_EQ(i->bm->getBankBuffTotal(), 0);
}

TEST_F(Bonuses, OfDoublingEndWithItsTime) {
  for (const auto& [ago, minutes] : {std::pair{999, 20}, {1000, 10}}) {
    info()["money"].SetField("doubleUntil", now - ago);
    EXPECT_EQ(i->bm->getMoneyProduced(now - 10 * minute - 59 * second, now), minutes) << ago;
  }
  info()["civilizationRes"].SetField("doubleUntil", now);
  EXPECT_EQ(i->bm->getCivilizationResProduced(now - 10 * minute, now), 30);

  db()["gameSettings"]["itemControlV2"]["ReduceBuildingTime"].SetField("effect", 40);
  info()["advancedBuff"].SetField("ReduceBuildingTime", now);
  EXPECT_FLOAT_EQ(i->bm->getUpgradeTimeFactor("Barrack"), 0.6f);
  i->d->serverTime += 1;
  EXPECT_FLOAT_EQ(i->bm->getUpgradeTimeFactor("Barrack"), 1);
}

class Armies : public Ruled {
 protected:
  void own(const char* type, int phase, int64_t number) {
    db()["units"][type].SetField("unitPhase", phase);
    db()["units"][type].SetField("own", number);
  }
};

TEST_F(Armies, TakeRoomByTheirPhase) {
  own("heavyInfantry", 0, 99);
  own("lightInfantry", 1, 10);
  own("cavalry", 1, 5);
  own("airForce", 2, 7);  // there is no such unit
  EXPECT_EQ(i->units->updateCurrentPopulation(), 20);
  EXPECT_EQ(info()["currentPopulation"].n(), 20);
  own("lightInfantry", 2, 0);
  for (const auto& [unit, active, unlocked] :
       {std::tuple{"Archer", false, true}, {"Crossbowman", true, true}, {"Longbowman", false, false}}) {
    EXPECT_EQ(i->units->isUnitActive(unit), active) << unit;
    EXPECT_EQ(i->units->isUnitUnlocked(unit), unlocked) << unit;
  }

  db()["gameSettings"]["broControl"].SetField("borrowRatio", 25);
  for (const auto& [most, room] : {std::pair{1002, 250}, {1006, 252}}) {
    info().SetField("maxPopulation", most);
    EXPECT_EQ(i->units->getMaxBorrowPopulation(), room);
  }
  db()["units"].SetField("broArmy",
                         XSONObject::obj({{"own", 100}, {"unitType", "cavalry"}, {"unitPhase", 1}}));
  EXPECT_EQ(i->units->getMaxBorrowPopulation(), 52);
}

TEST_F(Armies, OneOfThoseThatThereAreIsDrawn) {
  for (UnitType type : unitTypes) own(std::string(nameOf(type)).c_str(), 0, 0);
  EXPECT_EQ(i->units->getRandomUnlockedUnitType(), UnitType::heavyInfantry);
  own("cavalry", 1, 0);
  own("navy", 3, 0);
  std::set<UnitType> drawn;
  for (int k = 0; k < 60; ++k) drawn.insert(i->units->getRandomUnlockedUnitType());
  EXPECT_EQ(drawn, (std::set{UnitType::cavalry, UnitType::navy}));
}

TEST_F(Armies, AreWorthWhatFitsIntoTheCamp) {
  for (UnitType type : unitTypes) own(std::string(nameOf(type)).c_str(), 0, 0);
  EXPECT_EQ(i->units->calcMilitaryPower(), 0);
  own("lightInfantry", 1, 0);
  own("cavalry", 1, 0);  // a squad takes 3
  db()["units"]["lightInfantry"].SetField("price", 10);
  db()["units"]["cavalry"].SetField("price", 5);
  db()["units"]["heavyInfantry"].SetField("price", 0);
  for (const auto& [most, squads] : {std::pair{1, 0}, {9, 3}, {10, 3}, {11, 4}}) {
    info().SetField("maxPopulation", most);
    EXPECT_EQ(i->units->calcMilitaryPower(), squads * 15) << most;
  }
}

TEST_F(Armies, ForTheWorldMapFillTheCityToo) {
  i->training.make<Training>();
  info().SetField("maxPopulation", 100);
  info()["rts"].SetField("maxPopulation", 10);
  Training::Amounts amounts{};
  amounts[UnitType::heavyInfantry] = 10;
  const auto city = info()["currentPopulation"].n();
  EXPECT_TRUE(i->training->rtsTrain(amounts));
  EXPECT_EQ(info()["currentPopulation"].n(), city + 10);
  EXPECT_EQ(info()["rts"]["currentPopulation"].n(), 0);
  EXPECT_EQ(info()["rts"]["units"]["heavyInfantry"]["own"].n(), 10);
  EXPECT_EQ(db()["units"]["heavyInfantry"]["own"].n(), 0);
  amounts[UnitType::heavyInfantry] = 11;
  EXPECT_FALSE(i->training->rtsTrain(amounts));
}

}  // namespace
}  // namespace game
