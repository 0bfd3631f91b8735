#include "rules/scrolls.h"

#include "battle/army.h"
#include "rules/gem_offers.h"
#include "rules/inventory.h"
#include "rules/scroll_upgrades.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

// scroll18, scroll19 and the compound scroll that is made of them belong to the player's first unit, a heavy
// infantry.
class ScrollsAtWork : public Ruled {
 protected:
  ScrollsAtWork() {
    i->inventory->incCount(scrollKind, "scroll18", 20);
    i->inventory->incCount(scrollKind, "scroll19", 20);
    for (const char* store : {"money", "timeSand"}) balance(store).SetNumber(1'000'000);
    for (const auto& [id, item] : db()["items"]) item["count"].SetNumber(50);
  }
  XSONObject balance(const char* store) { return info()[store]["curPoints"]; }
  XSONObject unit() { return db()["units"]["heavyInfantry"]; }
  int64_t copies(const char* id) { return i->inventory->getCount(scrollKind, id); }
  void pass(int64_t milliseconds) {
    i->d->serverTime += milliseconds;
    i->scrolls->checkScrollActivate();
  }
};

TEST_F(ScrollsAtWork, MakeTheirUnitsStronger) {
  auto scroll = db()["scrolls"]["scroll18"];
  const auto row = db()["Scrolls"]["scroll18"];
  scroll.SetField("power", 11);  // of the second quality
  const auto atk = unit()["atk"].n(), money = balance("money").n(), sand = balance("timeSand").n();
  ASSERT_TRUE(i->scrolls->useScroll(scrollKind, "scroll18"));
  EXPECT_FALSE(i->scrolls->useScroll(scrollKind, "scroll18"));  // a second press
  const auto seconds = 4 * row["timeSand"].n();
  EXPECT_EQ(copies("scroll18"), 17);
  EXPECT_EQ(balance("money").n(), money - 4 * row["money"].n());
  EXPECT_EQ(balance("timeSand").n(), sand - seconds);
  EXPECT_EQ(i->inventory->getCount(itemKind, i->inventory->getItemIDByName(row["part1"].str())), 47);
  EXPECT_EQ(info()["dailyTask"]["task2"]["current"].n(), 1);

  pass(seconds * 1000 - 1);
  EXPECT_EQ(unit()["atk"].n(), atk);
  pass(1);
  EXPECT_EQ(unit()["atk"].n(), atk + 2 * row["atk"].n());
  EXPECT_EQ(unit()["price"].n(), calculatePrice(unit()["atk"].n(), unit()["health"].n()));
  EXPECT_EQ(scroll["power"].n(), 14);
  EXPECT_EQ(unit()["currentPower"].n(), 14);
  EXPECT_EQ(unit()["currentPowerMax"].n(), 300);
  EXPECT_EQ(unit()["star"].n(), 1);
  pass(1);
  EXPECT_EQ(scroll["power"].n(), 14);
}

TEST_F(ScrollsAtWork, TheStarsOfAUnitComeFromAllItsScrolls) {
  db()["scrolls"]["scroll19"].SetField("power", 100);
  db()["compoundScrolls"]["compoundScroll1"].SetField("power", 48);
  ASSERT_TRUE(i->scrolls->useScroll(scrollKind, "scroll18"));
  pass(1'000'000'000);
  EXPECT_EQ(unit()["currentPowerPercent"].n(), 50);  // of 300
  EXPECT_EQ(unit()["star"].n(), 4);
}

TEST_F(ScrollsAtWork, ACompoundScrollUsesUpBothItsParts) {
  ASSERT_TRUE(i->scrolls->useScroll(compoundScrollKind, "compoundScroll1"));
  EXPECT_EQ(copies("scroll18"), 19);
  EXPECT_EQ(copies("scroll19"), 19);
  EXPECT_EQ(i->inventory->getCount(compoundScrollKind, "compoundScroll1"), 0);
}

TEST_F(ScrollsAtWork, AFaultyOneDoesNotStopTheOthers) {
  for (const char* id : {"scroll18", "scroll19"}) ASSERT_TRUE(i->scrolls->useScroll(scrollKind, id));
  db()["Scrolls"]["scroll18"].SetField("unlockUnit", "Nobody");
  i->d->serverTime += 1'000'000'000;
  EXPECT_THROW(i->scrolls->checkScrollActivate(), MissingField);
  i->scrolls->checkScrollActivate();
  EXPECT_EQ(i->scrolls->getScrollPower(scrollKind, "scroll18"), 0);
  EXPECT_EQ(i->scrolls->getScrollPower(scrollKind, "scroll19"), 2);
}

// The tables may list scrolls that are newer than the player's tree.
TEST_F(ScrollsAtWork, AMissingOneCountsAsNoneAndDoesNotStopTheOthers) {
  db()["scrolls"].RemoveField("scroll18");
  for (const auto& [kind, id] :
       {std::pair(&scrollKind, "scroll18"), {&compoundScrollKind, "compoundScroll1"}}) {
    i->scrolls->gemRequestBuyScrollMaterial(*kind, id);  // the compound scroll takes copies of the other
    EXPECT_FALSE(i->gemOffers->shown()) << id;
  }
  // Battles bring nothing that cannot be booked, though a compound scroll is made of it.
  for (int battle = 0; battle < 10; ++battle)
    for (const auto& [unused, id] : i->inventory->getScroll("campaign", 3)) EXPECT_NE(id.str(), "scroll18");
  db()["compoundScrolls"].RemoveField("compoundScroll1");
  EXPECT_EQ(copies("scroll18"), 0);
  EXPECT_FALSE(i->scrollUpgrades->getCraft("compoundScroll1").com1Check);
  EXPECT_FALSE(i->scrollUpgrades->getUpgrade(scrollKind, "scroll18", 1).copiesCheck);
  EXPECT_FALSE(i->scrolls->useScroll(scrollKind, "scroll18"));
  ASSERT_TRUE(i->scrolls->useScroll(scrollKind, "scroll19"));
  pass(1'000'000'000);
  EXPECT_EQ(i->scrolls->getScrollPower(scrollKind, "scroll19"), 2);
  EXPECT_EQ(i->inventory->getScroll("campaign", 3).Count(), 6);
}

TEST_F(ScrollsAtWork, CompleteAndLockedScrollsAreRefused) {
  i->inventory->incCount(scrollKind, "scroll20", 5);
  EXPECT_FALSE(i->scrolls->useScroll(scrollKind, "scroll20"));  // the second unit is locked
  db()["scrolls"]["scroll18"].SetField("power", 100);
  i->inventory->incCount(scrollKind, "scroll18", 500);
  EXPECT_FALSE(i->scrolls->useScroll(scrollKind, "scroll18"));
  balance("money").SetNumber(10);
  EXPECT_FALSE(i->scrolls->useScroll(scrollKind, "scroll19"));
  EXPECT_EQ(copies("scroll19") + copies("scroll20"), 25);
}

TEST_F(ScrollsAtWork, EverythingMissingIsBoughtAtOnce) {
  info().SetField("gem", 100'000);
  i->scrolls->gemRequestBuyScrollMaterial(compoundScrollKind, "compoundScroll1");
  EXPECT_FALSE(i->gemOffers->shown());  // nothing is missing
  i->inventory->incCount(scrollKind, "scroll19", -20);
  for (const auto& [id, item] : db()["items"]) item["count"].SetNumber(0);
  for (const char* store : {"money", "timeSand"}) {
    balance(store).SetNumber(0);
    info()[store].SetField("maxPoints", 1);  // bought things need no room
  }
  i->scrolls->gemRequestBuyScrollMaterial(compoundScrollKind, "compoundScroll1");
  const auto row = db()["CompoundScrolls"]["compoundScroll1"];
  const auto value = db()["Scrolls"]["scroll19"]["money"].n() + 2 * db()["gameSettings"]["itemGemRatio"].n() +
                     row["money"].n() + 3 * row["timeSand"].n();
  EXPECT_EQ(i->gemOffers->shown()->price, i->gemOffers->calcResourceToGem(value, "money"));
  ASSERT_TRUE(i->gemOffers->doGemUsage());
  EXPECT_TRUE(i->scrolls->useScroll(compoundScrollKind, "compoundScroll1"));
  EXPECT_EQ(balance("money").n() + balance("timeSand").n() + copies("scroll19"), 0);

  i->scrolls->gemRequestFinishScrollActivate(compoundScrollKind, "compoundScroll1");
  EXPECT_TRUE(i->gemOffers->doGemUsage());
  EXPECT_FALSE(i->scrolls->isScrollActivating(compoundScrollKind, "compoundScroll1"));
  EXPECT_EQ(db()["compoundScrolls"]["compoundScroll1"]["power"].n(), 2);
}

TEST_F(ScrollsAtWork, PackagesShortenTheActivation) {
  db()["gameSettings"]["itemControlV2"]["ReduceScrollTime2"].SetField("effect", 30);
  info()["advancedBuff"].SetField("ReduceScrollTime", now);
  EXPECT_FLOAT_EQ(i->bm->getScrollActTimeBuff(), 0.8f);
  info()["advancedBuff"].SetField("ReduceScrollTime2", now);
  EXPECT_FLOAT_EQ(i->bm->getScrollActTimeBuff(), 0.7f);
  ASSERT_TRUE(i->scrolls->useScroll(scrollKind, "scroll18"));
  EXPECT_EQ(i->scrolls->getScrollActivateCountdown(scrollKind, "scroll18"),
            db()["Scrolls"]["scroll18"]["timeSand"].n() * 700);
  EXPECT_FLOAT_EQ(i->bm->getWWTSBuff(), 1);
  db()["gameSettings"]["itemControlV2"]["ReduceWWTS"].SetField("effect", 40);
  info()["advancedBuff"].SetField("ReduceWWTS", now);
  EXPECT_FLOAT_EQ(i->bm->getWWTSBuff(), 0.6f);
}

TEST_F(ScrollsAtWork, ThreeCopiesBecomeOneOfTheNextLevel) {
  const auto row = db()["Scrolls"]["scroll18"];
  const auto money = balance("money").n();
  ASSERT_TRUE(i->scrollUpgrades->scrollUpgrade(scrollKind, "scroll18", 1));
  EXPECT_FALSE(i->scrollUpgrades->scrollUpgrade(scrollKind, "scroll19", 1));  // one at a time
  EXPECT_EQ(balance("money").n(), money - row["money"].n());
  i->scrollUpgrades->checkScrollUpgrade();
  EXPECT_TRUE(i->scrollUpgrades->isUpgrading());
  i->d->serverTime += row["timeSand"].n() * 1000;
  i->scrollUpgrades->checkScrollUpgrade();
  EXPECT_EQ(i->inventory->getCount(scrollKind, "scroll18", 2), 1);
  EXPECT_EQ(copies("scroll18"), 17);

  // Upgrades of later levels may fail: then the three copies are given back.
  balance("money").SetNumber(1'000'000);
  i->inventory->incCount(scrollKind, "scroll18", 3, 4);
  for (int lv : {0, 2, 3, 5})
    EXPECT_FALSE(i->scrollUpgrades->scrollUpgrade(scrollKind, "scroll18", lv)) << lv;
  ASSERT_TRUE(i->scrollUpgrades->scrollUpgrade(scrollKind, "scroll18", 4));
  EXPECT_EQ(balance("money").n(), 1'000'000 - 16 * row["money"].n());
  EXPECT_EQ(i->scrollUpgrades->getUpgradeCountdown(), 16 * row["timeSand"].n() * 1000);
  i->scrollUpgrades->gemRequestFinishScrollUpgrading();
  EXPECT_TRUE(i->gemOffers->doGemUsage());
  i->scrollUpgrades->checkScrollUpgrade();
  EXPECT_EQ(i->inventory->getCount(scrollKind, "scroll18", 4) +
                3 * i->inventory->getCount(scrollKind, "scroll18", 5),
            3);

  constexpr int attempts = 1000;
  engine::chance() = engine::Random(1);
  for (const auto& [lv, percent] : {std::pair{1, 100}, {2, 80}, {3, 60}, {4, 50}}) {
    const auto before = i->inventory->getCount(scrollKind, "scroll18", lv + 1);
    for (int k = 0; k < attempts; ++k) {
      db()["scrolls"].SetField("upgrading", true);
      db()["scrolls"].SetField("harvestScrollLv", lv + 1);
      db()["scrolls"].SetField("fallbackScrollLv", lv);
      i->scrollUpgrades->checkScrollUpgrade();
    }
    const auto made = i->inventory->getCount(scrollKind, "scroll18", lv + 1) - before;
    EXPECT_NEAR(double(made), attempts * percent / 100, lv == 1 ? 0 : 50) << lv;
  }
}

TEST_F(ScrollsAtWork, TwoScrollsAreCraftedIntoACompoundOne) {
  db()["compoundScrolls"]["compoundScroll1"].SetField("scrollStatus", 0);
  EXPECT_TRUE(i->scrollUpgrades->scrollCraft("compoundScroll1"));
  EXPECT_EQ(i->inventory->getCount(compoundScrollKind, "compoundScroll1"), 1);
  EXPECT_EQ(db()["compoundScrolls"]["compoundScroll1"]["scrollStatus"].n(), 1);
  EXPECT_EQ(copies("scroll18") + copies("scroll19"), 38);
  for (const char* price : {"money", "timeSand"})
    EXPECT_EQ(balance(price).n(), 1'000'000 - db()["CompoundScrolls"]["compoundScroll1"][price].n());
  for (int number : {0, -1, 20}) EXPECT_FALSE(i->scrollUpgrades->scrollCraft("compoundScroll1", number));
}

TEST_F(ScrollsAtWork, AreSoldAtTheirLevelsPrice) {
  auto settings = db()["gameSettings"];
  settings.SetField("scrollSellRatio", 33);
  settings.SetField("itemSellBase", 50);
  db()["Scrolls"]["scroll18"].SetField("money", 10);
  db()["buildings"].SetField("palaceLv", 7);
  EXPECT_EQ(i->inventory->getSellPrice(scrollKind, "scroll18", 1, 5), 15);
  EXPECT_EQ(i->inventory->getSellPrice(scrollKind, "scroll18", 3, 2), 24);
  EXPECT_EQ(i->inventory->getSellPrice(itemKind, "item1", 1, 3), 1050);
  EXPECT_EQ(i->inventory->getBroSellPrice(itemKind, "item1", 1, 3), 150);
  balance("money").SetNumber(0);
  for (int64_t amount : {21, 0, -2})
    EXPECT_FALSE(i->inventory->sellInventoryItem(scrollKind, "scroll18", 1, amount));
  EXPECT_TRUE(i->inventory->sellInventoryItem(scrollKind, "scroll18", 1, 20));
  EXPECT_EQ(balance("money").n(), 60);
}

}  // namespace
}  // namespace game
