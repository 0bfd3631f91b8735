#include "rules/vip.h"

#include "rules/campaigns.h"
#include "rules/chests.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Vips : public Ruled {
 protected:
  XSONObject vip() { return info()["vip"]; }
};

TEST_F(Vips, LevelsBeginAtTheirPoints) {
  const struct {
    int64_t points;
    int level;
    float process;
  } cases[] = {{0, 1, 0},       {49, 1, 0.98f}, {50, 2, 0},
               {150, 3, 0},     {275, 3, 0.5f}, {99'999, 9, 59'999 / 60'000.0f},
               {100'000, 10, 1}};
  for (const auto& [points, level, process] : cases) {
    vip().SetField("currentPoints", points);
    EXPECT_EQ(i->vip->getVIPLevel(), level) << points;
    EXPECT_FLOAT_EQ(i->vip->getVIPProcess(), process) << points;
  }
  EXPECT_EQ(i->vip->getVIPPointsToLevel(11), 0);
  vip().SetField("currentPoints", 60);
  EXPECT_EQ(i->vip->getVIPPointsToLevel(2), 0);
  EXPECT_EQ(i->vip->getVIPPointsToLevel(3), 90);
}

TEST_F(Vips, ALevelUpUnlocksSlotsCampaignsAndFreeBets) {
  i->king->checkKingSlotUnlock();
  i->chests->checkChestSlotUnlock();
  const auto slots = i->king->getKingUnlockedSlotCount("policy"), chests = i->chests->getChestUnlockCount(),
             campaigns = i->campaigns->getCampaignsADay();
  vip().SetField("vipNextRefresh", now + 1000);
  i->vip->incVIPPoints(3);
  EXPECT_EQ(vip()["vipNextRefresh"].n(), now + 1000);
  i->vip->incVIPPoints(4);  // enough points to end the wait for new free bets
  EXPECT_EQ(vip()["vipNextRefresh"].n(), 0);
  vip().SetField("vipNextRefresh", now + 1000);
  i->vip->incVIPPoints(400);  // from level 1 to 4 at once
  EXPECT_EQ(i->king->getKingUnlockedSlotCount("policy"), slots + 1);
  EXPECT_EQ(i->chests->getChestUnlockCount(), chests + 1);
  EXPECT_EQ(i->campaigns->getCampaignsADay(), campaigns + 3);
  EXPECT_EQ(vip()["vipNextRefresh"].n(), 0);
  vip().SetField("vipBetLeft", 1);
  i->vip->refreshVIPBet();
  EXPECT_EQ(i->vip->getVIPBetLeft(), 2);
  for (int k = 0; k < 3; ++k) i->vip->useVIPBet();
  EXPECT_EQ(i->vip->getVIPBetLeft(), 0);
}

TEST_F(Vips, BattlesWonInARowPayMinutesOfTheBanks) {
  const auto money = info()["money"]["curPoints"];
  const auto before = money.n(), perMinute = db()["Buildings"]["Bank"]["lv1"]["auto"].n();
  vip().SetField("matchWinStreak", 7);  // VIP level 1 counts only two
  i->vip->getVIPSteakBonus();
  EXPECT_EQ(money.n(), before + 10 * perMinute);
  // Without a bonus the player is still told of the victories.
  db()["gameSettings"]["vip"].RemoveField("streak2");
  u->toasts->advance(0.1);
  i->vip->getVIPSteakBonus();
  EXPECT_EQ(money.n(), before + 10 * perMinute);
  u->toasts->advance(2);
  ASSERT_TRUE(u->toasts->shown());
  EXPECT_EQ(u->toasts->shown()->text, "Victories in a row: 7. Money: +0!");
}

}  // namespace
}  // namespace game
