#include "rules/casino.h"

#include <cmath>

#include "data/daily_tasks.h"
#include "rules/behavior_reaction.h"
#include "rules/missions.h"
#include "rules/rewards.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Bets : public Ruled {
 protected:
  Bets() {
    info()["money"].SetField("maxPoints", 1'000'000'000);
    info()["money"].SetField("curPoints", 1'000'000);
    info().SetField("gem", 1000);
    db().SetField("councils", XSONObject::Parse(R"({"current":{"brotherhoods":[],"policies":{
      "policy4":{"status":1,"funcNum":1,"funcStart":0,"funcEnd":9000000000000}}}})"));
  }
  XSONObject totals(const char* bet) { return db()["bet"][bet]; }
  size_t won() {
    const auto prizes = i->rewards->onShow().size();
    i->rewards->close();
    return prizes;
  }
};

TEST_F(Bets, CostTheirPriceAndCountWhatWasStaked) {
  using enum Casino::Bet;
  const auto gem = i->casino->getPrice(gemOnce);
  EXPECT_EQ(i->casino->getPrice(gemTenTimes), 9 * gem);
  EXPECT_TRUE(i->casino->play(gemTenTimes));
  EXPECT_EQ(info()["gem"].n(), 1000 - 9 * gem);
  EXPECT_EQ(won(), 10u);
  EXPECT_TRUE(i->casino->play(gemOnce));
  EXPECT_EQ(won(), 1u);
  EXPECT_EQ(totals("gemBet")["inputSum"].n() % 11, 0);  // ten and one equal stakes
  EXPECT_GT(totals("gemBet")["outputSum"].n(), 0);
  const auto aBet = db()["gameSettings"]["missionControl"]["bet"]["gem"].n();
  EXPECT_EQ(i->missions->getMissionPoints(4), 11 * aBet);
  EXPECT_EQ(info()["dailyTask"][daily::betGems]["current"].n(), 1);

  const auto gold = i->casino->getPrice(goldOnce);
  info()["money"].SetField("curPoints", gold);  // exactly enough
  EXPECT_FALSE(i->casino->isPossible(goldTenTimes));
  EXPECT_TRUE(i->casino->play(goldOnce));
  info()["money"].SetField("curPoints", gold - 1);
  EXPECT_FALSE(i->casino->play(goldOnce));
  EXPECT_EQ(totals("goldBet")["inputSum"].n(), gold);
}

// After losses a bet wins more. Knowledge comes in a tenth of the amount of money. Time sand comes in a
// larger part, which depends on the bet.
TEST_F(Bets, WinInProportionToTheirStake) {
  using enum Casino::Bet;
  const struct {
    Casino::Bet bet;
    const char* name;
    double stake, most, sand;
    int64_t lost = 0;  // before
  } cases[] = {{goldOnce, "goldBet", double(i->casino->getPrice(goldOnce)), 1.5, 6.8},
               {goldOnce, "goldBet", 3.0 * double(i->casino->getPrice(goldOnce)), 0.84, 6.8, 1'000'000'000},
               {gemOnce, "gemBet", std::pow(double(i->casino->getPrice(gemOnce)) * 33.3, 1.43), 3, 3.3}};
  auto control = db()["gameSettings"]["betControl"];
  for (const char* sandFrom : {"goldTsThres", "gemTsThres"}) control.SetField(sandFrom, 80);
  for (const auto& [bet, name, stake, most, sand, lost] : cases)
    for (int k = 0; k < 300; ++k) {
      totals(name).SetField("inputSum", lost);
      totals(name).SetField("outputSum", 0);
      info().SetField("gem", 1000);
      info()["dailyResourceControl"].SetField("timeSandLoot", 0);
      ASSERT_TRUE(i->casino->play(bet));
      const auto prize = i->rewards->onShow().front();
      i->rewards->close();
      if (!prize.id.empty()) continue;  // a scroll or a material
      const double less = prize.kind == RewardKind::civilizationRes ? 10
                          : prize.kind == RewardKind::timeSand      ? sand
                                                                    : 1;
      EXPECT_GT(double(prize.count + 1) * less, stake / 2) << name << int(prize.kind);
      EXPECT_LT(double(prize.count - 1) * less, stake * most) << name << int(prize.kind);
      const bool isSandForMoney = bet == goldOnce && prize.kind == RewardKind::timeSand;
      EXPECT_EQ(info()["dailyResourceControl"]["timeSandLoot"].n(), isSandForMoney ? prize.count : 0);
      if (bet == goldOnce && less == 1) {
        EXPECT_EQ(totals(name)["outputSum"].n(), prize.count);
      }
    }
}

// Every bet wins something, however much the player has won before.
TEST_F(Bets, AlwaysBringSomething) {
  totals("goldBet").SetField("inputSum", 10);
  totals("goldBet").SetField("outputSum", 1'000'000);
  for (int k = 0; k < 20; ++k) {
    ASSERT_TRUE(i->casino->play(Casino::Bet::goldOnce));
    for (const auto& prize : i->rewards->onShow()) EXPECT_GE(prize.count, 1);
    EXPECT_EQ(won(), 1u);
  }
}

TEST_F(Bets, ForMoneyBringLittleTimeSandAfterADayOfMuchLoot) {
  db()["gameSettings"]["betControl"].SetField("goldTsThres", 0);  // no other resources
  db()["gameSettings"]["resControlv2"].SetField("tsMaxRatio", 0);
  info()["dailyResourceControl"].SetField("timeSandLoot", 1'000'000);
  for (int k = 0; k < 20; ++k) {
    ASSERT_TRUE(i->casino->play(Casino::Bet::goldOnce));
    const auto prize = i->rewards->onShow().front();
    if (prize.kind == RewardKind::timeSand) {
      EXPECT_EQ(prize.count, 1);
    }
    i->rewards->close();
  }
}

TEST_F(Bets, BringTheirPrizeWhereTheSettingsKnowNoMissions) {
  db()["gameSettings"].RemoveField("missionControl");
  EXPECT_TRUE(i->casino->play(Casino::Bet::goldOnce));
  EXPECT_EQ(won(), 1u);
}

TEST_F(Bets, AreFreeForVIPsAsOftenAsTheirLevelSays) {
  const auto free = Casino::Bet::vip;
  info()["vip"].SetField("vipBetLeft", 1);
  EXPECT_TRUE(i->casino->play(free));
  EXPECT_EQ(won(), 10u);
  EXPECT_FALSE(i->casino->play(free));
  EXPECT_EQ(info()["gem"].n(), 1000);
  EXPECT_EQ(totals("gemBet")["inputSum"].n(), 0);
}

TEST(BetModel, GoesRoundByRound) {
  BehaviorReaction model;  // a hundred bets: eight rounds of twelve, and four more
  EXPECT_EQ(model.totalRounds(), 8);
  EXPECT_EQ(model.roundIndex(), 4);
  model.setReactionMode("never heard of");
  EXPECT_EQ(model.mode(), "");
  model.setReactionMode("plunge");
  model.doBet(5);  // without losses to come this mode pays its large win
  EXPECT_GE(model.output(), 15);
  EXPECT_EQ(model.mode(), "even");
}

}  // namespace
}  // namespace game
