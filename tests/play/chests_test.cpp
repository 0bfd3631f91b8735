#include "rules/chests.h"

#include "engine/animation.h"
#include "rules/resources.h"
#include "rules/rewards.h"
#include "tests/play/played.h"
#include "ui/popups.h"

namespace game {
namespace {

class ChestsPlayed : public Played {};

TEST_F(ChestsPlayed, RewardsWonTogetherAreShownOneSetAfterTheOther) {
  playAs("captain");
  i()->rewards->claimRewards({{RewardKind::policyItem, 12, "wood", "Green"},
                              {RewardKind::pearl, 1, "pearl"},
                              {RewardKind::scroll, 1, "scroll18"},
                              {RewardKind::money, 12000},
                              {RewardKind::item, 1, "item3"}});
  i()->rewards->claimRewards(i()->rewards->getKingAdvantageItem());
  stage->step(12);
  picture("rewards turn");
  stage->step(60);
  picture("rewards");
  EXPECT_EQ(stage->find("rewardObjList")->children().size(), 5u);
  stage->tap("okTitle");
  stage->step(80);
  picture("rewards ten");
  EXPECT_EQ(stage->find("rewardObjList")->children().size(), 10u);
  stage->tap("okTitle");
  stage->step();
  EXPECT_FALSE(stage->find("rewardUI")->isVisible());
}

TEST_F(ChestsPlayed, OneChestIsPreparedWhileTheOthersWait) {
  playAs("emperor");
  auto& chests = *i()->chests;
  stage->tap("BtnKingChest");
  stage->step(10);
  picture("chests");
  ASSERT_TRUE(chests.isChestOpening(1));
  const auto held = chests.getOccupiedChestCount();
  stage->tapRow("slotList", 0);  // this chest has to wait
  stage->step(2);
  EXPECT_FALSE(stage->find("gemUsageUI")->isVisible());

  // A battle brings another chest meanwhile.
  chests.addChest("campaignChest");
  stage->step(2);
  EXPECT_EQ(chests.getOccupiedChestCount(), held + 1);

  const auto gems = db()["playerInfo"]["gem"].n();
  stage->tapRow("slotList", 1);
  stage->step(10);
  const auto price = std::stoll(stage->text("buttonUseGem"));
  stage->tap("buttonUseGem");
  stage->step(80);
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems - price);
  EXPECT_EQ(chests.getOccupiedChestCount(), held);
  stage->tap("okTitle");
  stage->step(5);
  EXPECT_TRUE(u()->popups->isNothingOpen());
  EXPECT_EQ(stage->find("BtnKingChest/icon")->get<engine::Animation>()->state(), "closed");
}

TEST_F(ChestsPlayed, ASpecialChestThatFoundNoPlaceIsWonInAnotherBattle) {
  playAs("captain");
  auto& chests = *i()->chests;
  while (chests.getOccupiedChestCount() + 3 < chests.getChestUnlockCount()) chests.addChest("vipChest");
  for (const char* type : {"campaignChest", "worldWarChest", "matchChest"}) chests.addChest(type);
  chests.prepareChest(0);
  pass(chests.getChestPrepareTime(0));
  chests.activateChest(0);
  i()->rewards->close();
  const auto last = size_t(chests.getOccupiedChestCount());
  stage->tap("BtnKingChest");
  stage->step(10);
  const auto place = stage->find("slotList")->children()[last];
  EXPECT_EQ(place->find("hint")->get<Text>()->text(), i()->lng->getLocalizedText("ChestSpecialUnlock"));
  chests.addChest("matchChest");
  EXPECT_EQ(chests[int(last)]["type"].str(), "specialChest");
}

TEST_F(ChestsPlayed, ASpecialChestGivesOnlyWhatIsTappedInTime) {
  playAs("emperor");
  pass(3600);  // until the chest that is being opened is ready
  int special = 0;
  while ((*i()->chests)[special]["type"].str() != "specialChest") ++special;
  ASSERT_TRUE(i()->chests->isChestReadyToActivate(special));
  const auto open = [&] {
    stage->tap("BtnKingChest");
    stage->step(10);
    stage->tapRow("slotList", size_t(special));
    stage->step(2);
  };
  open();
  restartGame();  // the game was killed before the first tap
  open();
  const auto left = [&] { return i()->chests->specialChestRewards().size(); };
  const auto all = left();
  const auto tap = [&](int times) {
    for (int k = 0; k < times; ++k) stage->tap("specialChestClaimUI");
  };
  EXPECT_EQ(stage->text("timeIndicator"), "3");
  tap(1);
  EXPECT_EQ(left(), all);
  stage->step(90);
  EXPECT_EQ(stage->text("timeIndicator"), "GO !!!");
  tap(7);
  picture("special chest");
  EXPECT_EQ(left(), all - 7);
  // What each tap has brought is shown in a line of its own.
  EXPECT_EQ(stage->find("fastToastUI")->children().size(), 7u);
  stage->pass(20);  // the machine hangs
  tap(1);
  EXPECT_EQ(left(), all - 8);

  stage->step(300);
  EXPECT_EQ(stage->text("timeIndicator"), "0");
  tap(1);
  EXPECT_EQ(left(), all - 8);
  const auto won = [&] {
    return db()["playerInfo"]["king"].ToString() + db()["scrolls"].ToString() + db()["items"].ToString();
  };
  const auto kept = won();
  stage->step(100);
  EXPECT_FALSE(stage->find("specialChestClaimUI")->isVisible());
  EXPECT_TRUE(u()->popups->isNothingOpen());
  restartGame();
  EXPECT_EQ(won(), kept);
}

TEST_F(ChestsPlayed, AChestIsPreparedAndOpenedOnce) {
  playAs("captain");
  auto& chests = *i()->chests;
  ASSERT_EQ(chests.getOccupiedChestCount(), 1);  // from the VIP level
  chests.addChest("matchChest");
  const auto open = [&](size_t chest) {
    stage->tap("BtnKingChest");
    stage->step(10);
    // The second tap doesn't offer gems yet.
    for (int tap = 0; tap < 2; ++tap) stage->tapRow("slotList", chest);
    stage->step(10);
    EXPECT_FALSE(stage->find("gemUsageUI")->isVisible());
  };
  const auto placeText = [&](size_t place, const char* part) {
    return stage->find("slotList")->children()[place]->find(part)->get<Text>()->text();
  };
  open(0);
  EXPECT_TRUE(chests.isChestOpening(0));
  EXPECT_EQ(placeText(0, "countdown"), placeText(1, "countdown"));

  // The offer to pay gems closes when the chest is ready by itself.
  const auto gems = db()["playerInfo"]["gem"].n();
  stage->tapRow("slotList", 0);
  stage->step(5);
  EXPECT_TRUE(stage->find("gemUsageUI")->isVisible());
  pass(chests.getChestPrepareTime(0));
  stage->step(40);
  EXPECT_FALSE(stage->find("gemUsageUI")->isVisible());
  EXPECT_EQ(chests.getOccupiedChestCount(), 2);
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems);

  stage->tapRow("slotList", 0);
  stage->step();
  EXPECT_EQ(i()->rewards->onShow().size(), 10u);
  const auto king = db()["playerInfo"]["king"].ToString();
  restartGame();  // the game was killed while it showed the rewards
  EXPECT_EQ(db()["playerInfo"]["king"].ToString(), king);

  // With too few gems, the offer for the next chest leads to the shop.
  i()->resources->incGem(-db()["playerInfo"]["gem"].n());
  open(0);
  stage->tapRow("slotList", 0);
  stage->step(5);
  EXPECT_TRUE(stage->find("buttonBuyMore")->isVisible());
}

}  // namespace
}  // namespace game
