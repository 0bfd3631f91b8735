#include "rules/stamina.h"

#include "rules/gem_offers.h"
#include "rules/rewards.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Attackers : public Ruled {
 protected:
  Attackers() {
    auto rules = db()["gameSettings"]["pvpControl"];
    rules.SetField("battleCost", 10);
    rules.SetField("maxStamina", 100);
    for (int k = 1; k <= 9; ++k) rules.SetField("s" + std::to_string(k) + "RewardMin", 20 * k);
  }
  XSONObject today() { return info()["pvpData"]; }
  int claimAll() {
    int claimed = 0;
    for (Rounds rounds; i->stamina->isPvPRewardReady(); ++rounds, ++claimed) i->stamina->claimPvPRewards();
    return claimed;
  }
};

TEST_F(Attackers, PayStaminaForEachAttack) {
  today().SetField("currentStamina", 25);
  EXPECT_TRUE(i->stamina->decAttackStamina());
  EXPECT_TRUE(i->stamina->decAttackStamina());
  EXPECT_FALSE(i->stamina->decAttackStamina());
  EXPECT_EQ(today()["currentStamina"].n(), 5);
  EXPECT_EQ(i->d->ramSynckeys.Count(), 2);
  info()["advancedBuff"].SetField("StaminaUnlimited", now);
  EXPECT_TRUE(i->stamina->decAttackStamina());
  EXPECT_EQ(today()["usedStamina"].n(), 20);

  i->stamina->gemRequestBuyStamina();
  EXPECT_TRUE(i->gemOffers->doGemUsage());
  i->stamina->incStamina(5);
  EXPECT_EQ(today()["currentStamina"].n(), 100);
  i->stamina->gemRequestBuyStamina();
  EXPECT_FALSE(i->gemOffers->shown());

  db()["gameSettings"]["itemControlV2"]["StaminaLimit"].SetField("effect", 50);
  info()["advancedBuff"].SetField("StaminaLimit", now);
  i->stamina->incStamina(70);
  EXPECT_EQ(today()["currentStamina"].n(), 150);
  i->d->serverTime = now + 1;
  i->stamina->incStamina(0);
  EXPECT_EQ(today()["currentStamina"].n(), 100);
}

TEST_F(Attackers, EarnTheirChestsAnewEachDay) {
  today().SetField("usedStamina", 50);
  EXPECT_EQ(claimAll(), 2);
  EXPECT_EQ(i->rewards->onShow().size(), 10u);
  EXPECT_EQ(i->stamina->missingForReward(), 10);
  today().SetField("usedStamina", 1000);
  EXPECT_EQ(claimAll(), 7);
  EXPECT_EQ(i->stamina->missingForReward(), 0);
  i->d->serverTime = today()["nextReset"].n();
  EXPECT_EQ(claimAll(), 0);
  today().SetField("usedStamina", 20);
  EXPECT_EQ(claimAll(), 1);
}

}  // namespace
}  // namespace game
