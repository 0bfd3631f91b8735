#include "rules/gem_offers.h"

#include "data/durations.h"
#include "data/inventory_kinds.h"
#include "rules/campaigns.h"
#include "rules/chests.h"
#include "rules/civilizations.h"
#include "rules/expedition.h"
#include "rules/research.h"
#include "rules/scroll_upgrades.h"
#include "rules/scrolls.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Offers : public Ruled {
 protected:
  Offers() {
    info().SetField("gem", 100);
    i->gemOffers->offer({.event = "test",
                         .text = "?",
                         .price = 100,
                         .isWanted = [this] { return wanted; },
                         .grant = [this] { ++granted; }});
  }
  int64_t gems() { return info()["gem"].n(); }

  bool wanted = true;
  int granted = 0;
};

TEST_F(Offers, ArePaidOnceAndToldToTheServer) {
  EXPECT_TRUE(i->gemOffers->isAffordable());
  EXPECT_TRUE(i->gemOffers->doGemUsage());
  EXPECT_FALSE(i->gemOffers->doGemUsage());  // a second press
  EXPECT_EQ(granted, 1);
  EXPECT_EQ(gems(), 0);
  EXPECT_TRUE(i->r->isQueued("heartbeat"));  // carries what was bought; the price follows
  EXPECT_EQ(i->d->ramSynckeys.Count(), 1);
}

TEST_F(Offers, CostNothingWhenThereIsNothingLeftToBuy) {
  wanted = false;
  EXPECT_FALSE(i->gemOffers->doGemUsage());
  i->gemOffers->offer(
      {.event = "test", .text = "", .price = 1, .isWanted = [] { return false; }, .grant = [] {}});
  EXPECT_FALSE(i->gemOffers->shown());
  EXPECT_EQ(granted, 0);
  EXPECT_EQ(gems(), 100);
  EXPECT_FALSE(i->r->isQueued("heartbeat"));
}

TEST_F(Offers, WaitForMoreGems) {
  info().SetField("gem", 99);
  EXPECT_FALSE(i->gemOffers->doGemUsage());
  EXPECT_TRUE(i->gemOffers->shown());
  info().SetField("gem", 100);
  EXPECT_TRUE(i->gemOffers->doGemUsage());
}

TEST_F(Offers, RefundTheGemsWhenTheGrantFails) {
  i->gemOffers->offer({.event = "test",
                       .text = "",
                       .price = 5,
                       .isWanted = [] { return true; },
                       .grant = [this] { db()["nowhere"]["nothing"].n(); }});
  EXPECT_FALSE(i->gemOffers->doGemUsage());
  EXPECT_EQ(gems(), 100);
  EXPECT_EQ(i->d->ramSynckeys.Count(), 0);
}

TEST_F(Offers, FillAStore) {
  info()["money"].SetField("maxPoints", 1000);
  info()["money"].SetField("curPoints", 0);
  i->gemOffers->gemRequestBuyResource("money", 50);
  const auto price = i->gemOffers->shown()->price;
  info()["money"].SetField("curPoints", 800);  // while the player thinks it over
  i->gemOffers->frame();
  EXPECT_LT(i->gemOffers->shown()->price, price);
  EXPECT_TRUE(i->gemOffers->doGemUsage());
  EXPECT_EQ(info()["money"]["curPoints"].n(), 900);
  i->gemOffers->gemRequestBuyResource("money", 100);
  info()["money"].SetField("curPoints", 1000);
  i->gemOffers->frame();
  EXPECT_FALSE(i->gemOffers->shown());
}

// Here a second costs a gem, and each wait has 90 seconds left.
TEST_F(Offers, EndWaitsAtThePriceOfTheirTime) {
  for (const char* constant : {"GEM_TIME_EXPONENT", "GEM_TIME__TIMES"})
    db()["gameSettings"]["constControl"].SetField(constant, 100);
  db()["gameSettings"]["pvpControl"].SetField("maxStamina", 100);
  db()["gameSettings"]["pvpControl"].SetField("staminaMinPrice", 2);
  info()["pvpData"].SetField("currentStamina", 97);
  info()["expedition"].SetField("nextReset", now + 1);
  const auto until = now + 90 * secondMs;
  db()["battles"].SetField("aiNextAvaiable", until);
  info()["expedition"].SetField("nextAvailable", until);
  const auto begin = [&](XSONObject record, const char* running, const char* end) {
    record.SetField(running, true);
    record.SetField(end, until);
  };
  begin(db()["buildings"]["1"], "upgrading", "upgradeUntil");
  begin(db()["strategies"]["WaterBait"], "upgrading", "upgradeUntil");
  begin(db()["civilizations"]["civilization1"], "upgrading", "upgradeUntil");
  begin(db()["scrolls"], "upgrading", "harvestTime");
  begin(db()["scrolls"]["scroll18"], "activating", "activatingUntil");
  begin(info()["king"]["chest"], "openingChest", "openingChestUntil");
  begin(info()["king"]["policy"], "upgrading", "upgradeUntil");
  info()["king"]["policy"].SetField("harvestID", "cnCiv");

  const auto expedition = [&](int times) {
    info()["expedition"].SetField("gemResetTimes", times);
    i->expedition->gemRequestClearExpeditionCD();
  };
  const std::tuple<const char*, int64_t, std::function<void()>> cases[] = {
      {"campaigns", 180, [&] { i->campaigns->gemRequestClearCampaignCD(); }},
      {"first expedition", 270, [&] { expedition(0); }},
      {"sixth expedition", 720, [&] { expedition(5); }},
      {"building", 90, [&] { i->buildings->gemRequestFinishBuilding("1"); }},
      {"strategy", 90, [&] { i->research->gemRequestFinishStrategyUpgrading("WaterBait"); }},
      {"civilization", 90, [&] { i->civilizations->gemRequestFinishCivilizationUpgrading(1); }},
      {"better scroll", 90, [&] { i->scrollUpgrades->gemRequestFinishScrollUpgrading(); }},
      {"scroll", 90, [&] { i->scrolls->gemRequestFinishScrollActivate(scrollKind, "scroll18"); }},
      {"chest", 90, [&] { i->chests->gemRequestOpenChest(0); }},
      {"policy", 90,
       [&] { i->king->gemRequestFinishAdvantageUpgrading(King::Attr::main, "policy", "cnCiv"); }},
      {"stamina", 360, [&] { i->stamina->gemRequestBuyStamina(); }}};
  for (const auto& [wait, price, offer] : cases) {
    offer();
    ASSERT_TRUE(i->gemOffers->shown()) << wait;
    EXPECT_EQ(i->gemOffers->shown()->price, price) << wait;
  }
}

TEST_F(Offers, ArePricedByTheSettingsCurves) {
  auto constants = db()["gameSettings"]["constControl"];
  constants.SetField("GEM_TIME_EXPONENT", 100);
  constants.SetField("GEM_TIME__TIMES", 50);
  for (const auto& [milliseconds, gems] :
       {std::pair{-5000, 1}, {0, 1}, {3000, 2}, {3999, 2}, {5000, 2}, {7000, 4}})
    EXPECT_EQ(i->gemOffers->calcTimeToGem(milliseconds), gems) << milliseconds;
  constants.SetField("SHOP_RES_MONEY_EXPONENT", 50);
  constants.SetField("SHOP_RES_MONEY_TIMES", 100);
  EXPECT_EQ(i->gemOffers->calcResourceToGem(10'000, "money"), 100);
  EXPECT_EQ(i->gemOffers->calcResourceToGem(-4, "money"), 1);  // the curve has no value for negative amounts
}

}  // namespace
}  // namespace game
