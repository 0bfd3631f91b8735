#include <filesystem>
#include <thread>

#include "rules/casino.h"
#include "rules/chests.h"
#include "rules/inventory.h"
#include "rules/king.h"
#include "rules/player_items.h"
#include "rules/rewards.h"
#include "rules/scroll_upgrades.h"
#include "rules/scrolls.h"
#include "rules/spies.h"
#include "rules/stamina.h"
#include "rules/vip.h"
#include "tests/play/played.h"

namespace game {
namespace {

// What these rules change must be the same on the server when the test ends; `Played` checks it.
class BelongingsPlayed : public Played {};

TEST_F(BelongingsPlayed, AChestIsOpenedAndItsContentKept) {
  playAs("captain");
  ASSERT_GT(i()->chests->getOccupiedChestCount(), 0);  // from the VIP level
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

TEST_F(BelongingsPlayed, ScrollsWorkAndMaterialsAreSold) {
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

  // Two quick sales from the brotherhood's store both count.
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

// The machine crashes in the frame of an action, or right after it: the disk has both the price and the gain,
// or neither.
TEST_F(BelongingsPlayed, ACrashSavesAnActionWholeOrNotAtAll) {
  playAs("emperor");
  i()->vip->refreshVIPBet();
  const auto won = [&] {
    auto things = db()["playerInfo"]["gem"].n();
    for (const auto* kind : {&scrollKind, &itemKind})
      for (const auto& [id, thing] : db()[kind->section])
        if (thing.IsObject()) things += thing[kind->hasLevels() ? "lv1Count" : "count"].n();
    return things;
  };
  struct Deed {
    const char* name;
    std::function<void()> act;
    std::function<int64_t()> price;  // falls when the action is done
  };
  const Deed deeds[] = {{"a free bet", [&] { i()->casino->play(Casino::Bet::vip); },
                         [&] { return db()["playerInfo"]["vip"]["vipBetLeft"].n(); }},
                        {"spies come home",
                         [&] {
                           i()->d->serverTime += i()->spies->getMarchCountdownTime();
                           i()->spies->frame();
                         },
                         [&] { return int64_t(i()->spies->isMarching()); }}};
  std::string machine = "machine";
  for (const auto& [name, act, price] : deeds)
    for (const int frames : {0, 2}) {
      SCOPED_TRACE(name + std::to_string(frames));
      i()->spies->train(5);
      i()->spies->march();
      heartbeat();
      i()->d->finishSaves();
      const auto priceBefore = price(), wonBefore = won();
      act();
      EXPECT_LT(price(), priceBefore);
      EXPECT_GT(won(), wonBefore);
      stage->step(frames);
      std::this_thread::sleep_for(std::chrono::milliseconds(200));  // lets a running save finish
      const auto dead = std::exchange(machine, name + std::to_string(frames));
      std::filesystem::copy(folder.path / dead, folder.path / machine,
                            std::filesystem::copy_options::recursive);
      useMachine(machine.c_str());
      restartGame();
      EXPECT_EQ(price() < priceBefore, won() > wonBefore);
    }
}

}  // namespace
}  // namespace game
