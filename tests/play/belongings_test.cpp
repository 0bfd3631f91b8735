#include "rules/chests.h"
#include "rules/inventory.h"
#include "rules/king.h"
#include "rules/player_items.h"
#include "rules/rewards.h"
#include "rules/scroll_upgrades.h"
#include "rules/scrolls.h"
#include "rules/stamina.h"
#include "tests/play/played.h"

namespace game {
namespace {

// Whatever these rules change must also be so on the server when the test ends.
class BelongingsPlayed : public Played {};

TEST_F(BelongingsPlayed, AChestIsOpenedAndItsContentKept) {
  playAs("captain");
  ASSERT_GT(i()->chests->getOccupiedChestCount(), 0);  // for his VIP level
  const auto chests = i()->chests->getOccupiedChestCount();
  if (!i()->chests->anyChestReadyToActivate()) {
    i()->chests->prepareChest(0);
    pass(i()->chests->getChestPrepareTime(0));
  }
  for (int k = 0; k < chests; ++k) i()->chests->activateChest(k);
  EXPECT_EQ(i()->chests->getOccupiedChestCount(), chests - 1);
  EXPECT_EQ(i()->rewards->onShow().size(), 10u);
  i()->rewards->claimRewards(i()->rewards->getScrollItems());
  for (const char* item : {"box1", "allAtk1Day"}) {
    i()->playerItems->incCount(item, 1);
    EXPECT_TRUE(i()->playerItems->use(item));
  }
}

TEST_F(BelongingsPlayed, AttacksTakeStaminaOnce) {
  playAs("captain");
  const auto stamina = db()["playerInfo"]["pvpData"]["currentStamina"];
  const auto before = stamina.n();
  for (int k = 0; k < 3; ++k) EXPECT_TRUE(i()->stamina->decAttackStamina());
  EXPECT_EQ(stamina.n(), before - 3 * i()->stamina->getPvPStaminaCost());
  until([&] { return !i()->r->isAwaited("uploadSyncData"); });
  ASSERT_TRUE(i()->stamina->isPvPRewardReady());
  i()->stamina->claimPvPRewards();
}

TEST_F(BelongingsPlayed, ScrollsWorkAndAreSold) {
  playAs("emperor");
  const auto attack = [&] { return db()["units"]["heavyInfantry"]["atk"].n(); };
  const auto before = attack();
  const auto& kind = compoundScrollKind;
  ASSERT_TRUE(i()->scrolls->useScroll(kind, "compoundScroll1"));
  EXPECT_FALSE(i()->scrolls->useScroll(kind, "compoundScroll1"));
  EXPECT_TRUE(i()->scrollUpgrades->scrollCraft("compoundScroll2"));
  EXPECT_TRUE(i()->inventory->sellInventoryItem(itemKind, "item3", 1, 2));
  pass(i()->scrolls->getScrollActivateCountdown(kind, "compoundScroll1") / 1000 + 1);
  EXPECT_GT(attack(), before);

  // Two sales of the brotherhood's goods within a moment are two.
  auto store = [&] { return db()["brotherhood"]["items"]; };
  const auto first = store()["item1"]["count"].n(), second = store()["item2"]["count"].n();
  ASSERT_GT(std::min(first, second), 0);
  EXPECT_TRUE(i()->inventory->sellBroInventoryItem(itemKind, "item1", 1, 1));
  EXPECT_TRUE(i()->inventory->sellBroInventoryItem(itemKind, "item2", 1, 1));
  until([&] { return !i()->r->isAwaited("brotherhoodSellItem"); });
  heartbeat();
  EXPECT_EQ(store()["item1"]["count"].n(), first - 1);
  EXPECT_EQ(store()["item2"]["count"].n(), second - 1);
}

TEST_F(BelongingsPlayed, TheKingsAdvantagesRise) {
  playAs("emperor");
  const auto id = i()->king->getSlotID("policy", 0);
  const auto lv = i()->king->getAttrLv(King::Attr::main, "policy", id);
  if (!i()->king->isUpgrading("policy")) {
    ASSERT_TRUE(i()->king->upgrade(King::Attr::main, "policy", id));
  }
  pass(i()->king->getUpgradeCountdown(King::Attr::main, "policy") / 1000 + 1);
  EXPECT_EQ(i()->king->getAttrLv(King::Attr::main, "policy", id), lv + 1);
  i()->king->changeSlotData("equipment", 0, i()->king->getSlotID("equipment", 1));
  EXPECT_TRUE(i()->king->exchangeItem("sceptre", "sceptre", "White", 12, "Green"));
}

}  // namespace
}  // namespace game
