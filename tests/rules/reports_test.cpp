#include "rules/reports.h"

#include "data/durations.h"
#include "rules/attack.h"
#include "rules/production.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class DefenceReports : public Ruled {
 protected:
  void receive(std::string_view members) {
    i->reports->takeDefenseReports(BSONObject::Parse("[{" + std::string(members) + "}]"));
  }
  XSONObject stored() { return db()["battles"]["defenseReports"]; }
  XSONObject money() { return info()["money"]["curPoints"]; }
};

TEST_F(DefenceReports, TakeNoMoreLootThanThePlayerHas) {
  const struct {
    std::string_view mode;
    int64_t have, loot, left, told;
  } cases[] = {{"normal", 500, 800, 0, 500},
               {"target", 1000, 300, 700, 300},
               {"normal", (1 << 24) + 1, 1 << 25, 0, (1 << 24) + 1},
               {"normal", 10, -50, 60, -50},
               {"normal", -20, 30, 0, 0},
               {"broWar", 500, 800, 500, 0},
               {"Normal", 500, 800, 500, 800}};
  int number = 0;
  for (const auto& [mode, have, loot, left, told] : cases) {
    money().SetNumber(have);
    receive(R"("urid":"r)" + std::to_string(++number) + R"(","handled":false,"mode":")" + std::string(mode) +
            R"(","oppLootMoney":)" + std::to_string(loot));
    EXPECT_EQ(money().n(), left) << mode << ' ' << have;
    EXPECT_EQ(stored()[number - 1]["oppLootMoney"].n(), told) << mode << ' ' << have;
  }
  EXPECT_EQ(stored().Count(), number);
}

TEST_F(DefenceReports, AreBookedOnceHoweverOftenTheyCome) {
  money().SetNumber(1000);
  auto units = db()["units"];
  units["cavalry"].SetField("own", 25);
  units["navy"].SetField("own", 9);
  units.SetField("broArmy", XSONObject::obj({{"own", 20}, {"unitType", "navy"}, {"unitPhase", 1}}));
  const auto report = R"("urid":"r1","handled":false,"mode":"normal","oppLootMoney":300,
                         "defenderUnitsLost":{"cavalry":40,"navy":2},"defenderBroUnitsLost":[12,99])";
  for (int k = 0; k < 2; ++k) receive(report);
  EXPECT_EQ(money().n(), 700);
  EXPECT_EQ(units["cavalry"]["own"].n(), 0);
  EXPECT_EQ(units["navy"]["own"].n(), 7);
  EXPECT_EQ(units["broArmy"]["own"].n(), 8);
  EXPECT_EQ(stored().Count(), 1);
  EXPECT_TRUE(stored()[0]["handled"].b());

  u->badges->newDefenseReport = false;
  receive(R"("urid":"r2","handled":true,"mode":"normal","oppLootMoney":300)");
  receive(R"("urid":"r1","handled":false,"mode":"normal","oppLootMoney":300)");
  EXPECT_FALSE(u->badges->newDefenseReport);
  receive(
      R"("urid":"r3","handled":false,"mode":"broWar","defenderUnitsLost":{"navy":2},"defenderBroUnitsLost":[5])");
  EXPECT_EQ(units["broArmy"]["own"].n(), 8);
  EXPECT_EQ(units["navy"]["own"].n(), 5);
  receive(
      R"("urid":"r4","handled":false,"mode":"target","defenderUnitsLost":{},"defenderBroUnitsLost":[30])");
  EXPECT_EQ(units["broArmy"].ToString(), "{}");
  receive(R"("urid":"r5","handled":false)");  // without other members: kept, so that it isn't handled again
  EXPECT_EQ(stored().Count(), 4);
  EXPECT_EQ(money().n(), 700);
  i->reports->remove(Reports::defences, "r1");  // the server does not know of the deletion yet
  receive(report);
  EXPECT_EQ(money().n(), 700);
}

// The server sends these reports with each heartbeat, until it knows of a deletion.
TEST_F(DefenceReports, OfTheWorldMapStayDeleted) {
  const auto told = [&](const char* reports) {
    db()["battles"].SetField("arenaReports", XSONObject::Parse(reports));
    i->reports->leaveOutDeleted();
    return i->reports->all(Reports::onMap).Count() * 10 + db()["battles"]["deletedReports"].Count();
  };
  const auto both = R"([{"urid":"r2"},{"urid":"r1"}])";
  db()["battles"].SetField("arenaReports", XSONObject::Parse(both));
  i->reports->remove(Reports::onMap, "r1");
  i->reports->remove(Reports::onMap, "r3");  // there is no such report
  EXPECT_EQ(told(both), 11);
  EXPECT_EQ(told(both), 11);
  EXPECT_EQ(told(R"([{"urid":"r3"},{"urid":"r2"}])"), 20);
}

class AttackReports : public Ruled {
 protected:
  AttackReports() { i->production.make<Production>(); }
  void add(const std::string& members) {
    i->reports->addAttackReport(XSONObject::Parse("{" + members + "}"));
  }
  void frames(int count = 3) {
    for (; count > 0; --count) i->reports->checkAttackReports();
  }
  XSONObject money() { return info()["money"]["curPoints"]; }
};

TEST_F(AttackReports, AreBookedOnceAndWhenTheyAreDue) {
  auto units = db()["units"];
  units["cavalry"].SetField("own", 30);
  units.SetField("broArmy", XSONObject::obj({{"own", 30}, {"unitType", "navy"}, {"unitPhase", 1}}));
  money().SetNumber(1000);
  info()["dailyResourceControl"].SetField("nextRefresh", now + 1);
  info()["vip"].SetField("matchWinStreak", 4);
  const auto experience = info()["prestige"].n();
  const auto due = std::to_string(now + 10);
  for (int k = 0; k < 2; ++k)  // the second is the same one
    add(R"("urid":"r1","handled":false,"mode":"normal","stars":0,"unitsLost":{"cavalry":12},
           "broUnitsLost":{"navy":30},"oppLootMoney":90,"oppLootMoneyWithReward":100,
           "oppLootMaterialWithReward":50,"expGained":8,
           "lootScrolls":[],"lootItems":[],"validTimestamp":)" +
        due);
  frames();
  EXPECT_EQ(money().n(), 1000);
  i->d->serverTime += 10;
  frames();
  EXPECT_EQ(money().n(), 1100);
  EXPECT_EQ(units["cavalry"]["own"].n(), 18);
  EXPECT_EQ(units["broArmy"].ToString(), "{}");
  EXPECT_EQ(info()["dailyResourceControl"]["moneyLoot"].n(), 100);
  EXPECT_EQ(info()["dailyResourceControl"]["materialLoot"].n(), 50);
  EXPECT_GE(info()["prestige"].n(), experience + 8);
  EXPECT_EQ(info()["vip"]["matchWinStreak"].n(), 0);
  EXPECT_EQ(info()["rateBattles"].ToString(), R"(["lose"])");
  EXPECT_TRUE(u->badges->newAttackReport);
}

TEST_F(AttackReports, WithAMissingMemberBringTheRestOnce) {
  db()["gameSettings"].RemoveField("maxAtkReports");
  money().SetNumber(1000);
  add(R"("urid":"r1","handled":false,"mode":"target","oppLootMoneyWithReward":100)");
  frames();
  EXPECT_EQ(money().n(), 1100);
}

// The battle has been fought, so its report is kept even when the rest of the answer is broken.
TEST_F(AttackReports, AreTakenFromAnAnswerThatIsBroken) {
  i->r->answers.add("normalBattleCallback", BSONObject::Parse(R"({"request":"success",
      "battleFinale":{"urid":"r1"},"oppPlayers":"none"})"));
  i->r->answers.update();
  EXPECT_TRUE(i->reports->byURID(Reports::attacks, "r1").exists());
}

// The clock was years ahead when the battle began, and has been corrected since.
TEST_F(AttackReports, OfAWrongClockAreDueAtOnce) {
  money().SetNumber(1000);
  const auto later = now + 10'000 * dayMs;
  add(R"("urid":"r1","handled":false,"oppLootMoneyWithReward":100,"validTimestamp":)" +
      std::to_string(later));
  auto battles = db()["battles"];
  battles.SetField("matchBattling", true);
  battles.SetField("matchBattlingUntil", later);
  frames();
  i->attack->checkBattleStatus();
  EXPECT_EQ(money().n(), 1100);
  EXPECT_FALSE(battles["matchBattling"].b());
}

TEST_F(AttackReports, LeaveTheListOldestFirstButNeverUnbooked) {
  db()["gameSettings"].SetField("maxAtkReports", 2);
  const auto later = std::to_string(now + 10);
  add(R"("urid":"r1","handled":false,"validTimestamp":)" + later);
  for (const std::string urid : {"r2", "r3", "r4"}) add(R"("handled":true,"urid":")" + urid + '"');
  frames();
  std::string left;
  for (const auto& [none, report] : i->reports->all(Reports::attacks)) left += report["urid"].str();
  EXPECT_EQ(left, "r1r4");
  i->reports->remove(Reports::attacks, "r4");
  EXPECT_FALSE(i->reports->byURID(Reports::attacks, "r4").exists());
}

}  // namespace
}  // namespace game
