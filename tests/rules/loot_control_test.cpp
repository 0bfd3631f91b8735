#include "rules/loot_control.h"

#include "data/durations.h"
#include "rules/attack.h"
#include "rules/opponents.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Looters : public Ruled {
 protected:
  LootControl& loot() { return i->attack->loot; }
};

TEST_F(Looters, GetLessAndLessUntilTheNextDay) {
  auto today = info()["dailyResourceControl"];
  today.SetField("nextRefresh", now + 1);
  for (const auto& [limit, value] : {std::pair("moneyLimit", 100),
                                     {"moneySupress", 200},
                                     {"moneySupressRatio", 50},
                                     {"moneyMax", 400},
                                     {"moneyMaxRatio", 10}})
    today.SetField(limit, value);
  auto settings = db()["gameSettings"]["resControlv2"];
  for (const auto& [limit, value] : {std::pair("tsLimit", 100),
                                     {"tsSupress", 200},
                                     {"tsSupressRatio", 50},
                                     {"tsMax", 400},
                                     {"tsMaxRatio", 10}})
    settings.SetField(limit, value);
  const std::pair<int64_t, float> cases[] = {{0, 1},      {99, 1},     {100, 1},    {150, 0.75f},
                                             {200, 0.5f}, {300, 0.3f}, {400, 0.1f}, {9999, 0.1f}};
  for (const auto& [looted, part] : cases) {
    today.SetField("moneyLoot", looted);
    EXPECT_FLOAT_EQ(loot().getMoneyReduce(), part) << looted;
    today.SetField("timeSandLoot", looted);
    EXPECT_FLOAT_EQ(loot().getTimeSandReduce(), part) << looted;
  }
  i->d->serverTime = now + 1;
  loot().startDay();
  EXPECT_EQ(loot().getMoneyReduce(), 1);
  EXPECT_EQ(info()["dailyResourceControl"]["nextRefresh"].n(), now + 1 + 23 * hourMs);
}

TEST_F(Looters, TheWinRateCountsTheLastFifteenBattles) {
  for (int k = 0; k < 9; ++k) i->opponents->addRateBattleResult(0);
  EXPECT_EQ(i->opponents->getWinRate(), 65);
  for (int k = 0; k < 9; ++k) i->opponents->addRateBattleResult(1);
  EXPECT_EQ(i->opponents->getWinRate(), 60);  // six lost, nine won
}

}  // namespace
}  // namespace game
