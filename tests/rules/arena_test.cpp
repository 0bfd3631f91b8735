#include "rules/arena.h"

#include "rules/ledger.h"
#include "rules/opponents.h"
#include "rules/rewards.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Fighters : public Ruled {
 protected:
  Fighters() {
    auto control = db()["gameSettings"]["arenaControl"];
    control.SetField("attackControl", XSONObject::obj({{"maxTSTimes", 2},
                                                       {"gemRatio", 3},
                                                       {"gemBase", 2},
                                                       {"gemMax", 40},
                                                       {"baseTS", 10},
                                                       {"palaceRatio", 2},
                                                       {"timeRatio", 5}}));
  }
  XSONObject period() { return info()["arena"]; }
  // As the server may tell the player in first place, who gets no opponents.
  void stand(int64_t place, int64_t of) {
    i->opponents->takeArena(XSONObject::obj({{"arenaRank", place}, {"arenaSize", of}}));
  }
};

TEST_F(Fighters, ArenaAttacksCostMoreEachTimeUntilTheReset) {
  struct Case {
    int64_t times, palace;
    const char* resource;
    int64_t amount, left;
  };
  for (const auto& [times, palace, resource, amount, left] : {Case{1, 0, "timeSand", 100, 2},
                                                              {1, 3, "timeSand", 300, 2},
                                                              {2, 3, "timeSand", 600, 1},
                                                              {3, 3, "gem", 24, 0},
                                                              {4, 3, "gem", 40, 0},
                                                              {2000, 3, "gem", 40, 0}}) {
    period().SetField("attackTimes", times);
    db()["buildings"].SetField("palaceLv", palace);
    const auto cost = i->arena->getArenaAttackCost();
    EXPECT_EQ(cost.resource, resource) << times;
    EXPECT_EQ(cost.amount, amount) << times;
    EXPECT_EQ(i->arena->getAttacksLeft(), left) << times;
    auto balance = cost.resource == "gem" ? info()["gem"] : info()["timeSand"]["curPoints"];
    balance.SetNumber(amount);
    EXPECT_FALSE(i->arena->getArenaAttackCost().isEnough);  // the player must have more than the price
    balance.SetNumber(amount + 1);
    EXPECT_TRUE(i->arena->getArenaAttackCost().isEnough);
    i->ledger->spend(i->arena->attackEntries());
    EXPECT_EQ(balance.n(), 1);
    EXPECT_EQ(period()["attackTimes"].n(), times + 1);
  }

  period().SetField("arenaCoin", 7);
  i->d->serverTime = period()["nextReset"].n() - 1;
  i->arena->checkArenaReset();
  EXPECT_GT(period()["attackTimes"].n(), 1);
  ++i->d->serverTime;
  i->arena->checkArenaReset();
  EXPECT_EQ(period()["attackTimes"].n(), 1);
  EXPECT_EQ(period()["arenaCoin"].n(), 7);
}

TEST_F(Fighters, TheArenaChestIsReadyEveryEightHours) {
  i->arena->getArenaRewards();
  EXPECT_TRUE(i->rewards->onShow().empty());  // the server has not sent the place yet
  stand(1, 120);
  const auto gems = info()["gem"].n();
  for (int press = 0; press < 2; ++press) i->arena->getArenaRewards();
  const auto& won = i->rewards->onShow();
  ASSERT_EQ(won.size(), 10u);
  EXPECT_EQ(won[0].kind, RewardKind::arenaCoin);
  EXPECT_EQ(period()["arenaCoin"].n(), i->arena->getArenaRankCoinNumber(1));
  EXPECT_EQ(info()["gem"].n(), gems + i->arena->getArenaRankGemNumber(1));
  EXPECT_GT(i->arena->getArenaRankGemNumber(1), i->arena->getArenaRankGemNumber(1'000'000));
  i->d->serverTime += 8 * 3'600'000;
  EXPECT_TRUE(i->arena->isArenaRewardsReady());
}

}  // namespace
}  // namespace game
