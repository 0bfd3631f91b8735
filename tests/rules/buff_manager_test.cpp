#include "data/durations.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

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

TEST_F(Bonuses, OfCouncilPoliciesCountWhileActive) {
  activate("policy2", 1, 10);
  EXPECT_FLOAT_EQ(i->bm->getTrainTimeFactor(), 0.9f);
  activate("policy16", 2, 20);
  EXPECT_FLOAT_EQ(i->bm->getTrainTimeFactor(), 0.9f);
  activate("policy16", 1, 50);
  for (const auto& [full, reduced] : {std::pair{0, 0}, {1, 1}, {3, 2}, {5, 2}, {100, 50}})
    EXPECT_EQ(i->bm->getReducedTrainTime(full), reduced) << full;
  activate("policy16", 1, 120);  // more than 100 %: training takes no time sand, but brings none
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
      "1":{"factor":500,"curLv":10,"unlockForeignMinistryLv":2},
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
  EXPECT_TRUE(i->production->print("3"));
  EXPECT_EQ((*i->buildings)["3"]["harvestMoney"].n(), 3 * i->buildings->row("Bank", 1)["print"].n() / 2);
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
    EXPECT_EQ(i->bm->getMoneyProduced(now - 10 * minuteMs - 59 * secondMs, now), minutes) << ago;
  }
  info()["civilizationRes"].SetField("doubleUntil", now);
  EXPECT_EQ(i->bm->getCivilizationResProduced(now - 10 * minuteMs, now), 30);
  info()["timeSand"].SetField("doubleUntil", now);
  EXPECT_EQ(i->bm->getTimeSandProduced(now - 10 * secondMs, now), 30);

  db()["gameSettings"]["itemControlV2"]["ReduceBuildingTime"].SetField("effect", 40);
  info()["advancedBuff"].SetField("ReduceBuildingTime", now);
  EXPECT_FLOAT_EQ(i->bm->getUpgradeTimeFactor("Barrack"), 0.6f);
  i->d->serverTime += 1;
  EXPECT_FLOAT_EQ(i->bm->getUpgradeTimeFactor("Barrack"), 1);
}

}  // namespace
}  // namespace game
