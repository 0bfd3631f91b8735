#include "tests/rules/growth.h"

namespace game {
namespace {

TEST_F(Growth, SpiesAreTrainedAndSentAndTheirLootIsPaidOnce) {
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
  db()["gameSettings"].SetField("spyTSMax", 1);  // less than ten spies ever bring
  pass(4 * hourMs - 1);
  EXPECT_TRUE(i->spies->isMarching());
  pass(1);
  pass(0);
  ASSERT_EQ(db()["battles"]["attackReports"].Count(), 1);
  const auto report = db()["battles"]["attackReports"][0];
  EXPECT_EQ(report["lostSpy"].n(), 10);
  EXPECT_EQ(has("money"), money + report["oppLootMoney"].n());
  // At least a ninth of what training the ten spies cost.
  EXPECT_GE(report["oppLootMoney"].n(), 10 * i->buildings->row("BlackSuite", 2)["trainMaterial"].n() / 9);
  EXPECT_EQ(info()["gem"].n(), gems + report["oppLootGem"].n());
  EXPECT_LE(report["oppLootGem"].n(), 10);
  EXPECT_EQ(report["oppLootTimeSand"].n(), 1);
}

TEST_F(Growth, TheIntelligenceReportHasRealAndFakedFigures) {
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

}  // namespace
}  // namespace game
