#include "rules/player_items.h"

#include "rules/production.h"
#include "rules/rewards.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

constexpr int64_t day = 24 * 3600 * 1000;

class ItemsForLater : public Ruled {};

TEST_F(ItemsForLater, MakeUnitsStrongerForSomeDays) {
  i->production.make<Production>();
  i->playerItems->incCount("cavalryAtk1Day", 2);
  i->playerItems->incCount("allAtk7Day", 1);
  for (const char* item : {"cavalryAtk1Day", "cavalryAtk1Day", "allAtk7Day"})
    EXPECT_TRUE(i->playerItems->use(item));
  EXPECT_FALSE(i->playerItems->use("cavalryAtk1Day"));
  EXPECT_EQ(i->playerItems->getUnitItemBuff(UnitType::cavalry, "Atk"), 30);
  EXPECT_EQ(i->playerItems->getUnitItemBuff(UnitType::navy, "Atk"), 10);
  EXPECT_EQ(i->playerItems->getUnitItemBuff(UnitType::cavalry, "Health"), 0);
  EXPECT_EQ(i->playerItems->getUnitItemBuffCountdown(UnitType::cavalry, "Atk"), 7 * day);
  i->d->serverTime += 2 * day;
  EXPECT_EQ(i->playerItems->getUnitItemBuff(UnitType::cavalry, "Atk"), 30);  // the second one made it longer
  i->d->serverTime += 1;
  EXPECT_EQ(i->playerItems->getUnitItemBuff(UnitType::cavalry, "Atk"), 10);
}

TEST_F(ItemsForLater, HoldPrizes) {
  i->playerItems->incCount("box1", 1);
  EXPECT_TRUE(i->playerItems->use("box1"));
  EXPECT_EQ(i->rewards->onShow().size(), 10u);
  EXPECT_FALSE(i->playerItems->use("box1"));
  i->playerItems->incCount("ShadowCard", 1);
  EXPECT_FALSE(i->playerItems->use("ShadowCard"));
  EXPECT_EQ(i->playerItems->getCount("ShadowCard"), 1);
}

TEST_F(ItemsForLater, HaveTheirPrices) {
  auto items = db()["gameSettings"]["itemControl"], packages = db()["gameSettings"]["itemControlV2"];
  items["allAtk1Day"].SetField("gemPrice", 50);
  items["navyAtk1Day"].SetField("gemPrice", 1);
  for (const auto& [barrack, price] : {std::pair{0, 50}, {7, 17}, {8, 12}, {22, 5}}) {
    db()["buildings"].SetField("barrackLv", barrack);
    EXPECT_EQ(i->playerItems->getPlayerItemPrice("allAtk1Day"), price) << barrack;
    EXPECT_EQ(i->playerItems->getPlayerItemPrice("navyAtk1Day"), 1);
  }
  packages["DoubleLoot"].SetField("gemPrice", 30);
  for (const auto& [ratio, price] : {std::pair{20, 60}, {5, 30}, {25, 75}}) {
    packages["DoubleLoot"].SetField("palaceRatio", ratio);
    db()["buildings"].SetField("palaceLv", 10);
    EXPECT_EQ(i->playerItems->getPlayerItemV2SalePrice("DoubleLoot"), price);
  }
  items["ShadowCard"].SetField("gemPriceRatio", 25);
  for (const char* constant : {"SHOP_RES_MONEY_EXPONENT", "SHOP_RES_MONEY_TIMES"})
    db()["gameSettings"]["constControl"].SetField(constant, 100);  // a gem for each piece of money
  EXPECT_EQ(i->playerItems->getWWIllusionPrice(40), 10);
  EXPECT_EQ(i->playerItems->getExpeditionResurrectPrice(0), 1);
  EXPECT_EQ(i->playerItems->getWWIllusionPrice(1'000'000'000'000), items["ShadowCard"]["gemPriceMax"].n());
}

}  // namespace
}  // namespace game
