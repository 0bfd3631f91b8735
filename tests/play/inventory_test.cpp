#include "rules/inventory.h"

#include "data/scroll_power.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/slider.h"
#include "rules/buildings.h"
#include "rules/player_items.h"
#include "rules/rewards.h"
#include "rules/scrolls.h"
#include "tests/play/played.h"
#include "texts/inventory_texts.h"
#include "ui/badges.h"
#include "ui/popups.h"
#include "ui/toasts.h"

namespace game {
namespace {

// The inventory from a tap on its screen to what is stored. The panel of the chosen thing is part of the
// screen.
class InventoryPlayed : public Played {
 protected:
  const std::string window = "inventoryUI/", operateUI = window + "operateUI", panel = operateUI + "/";

  std::string nameOfThing(const InventoryKind& kind, const std::string& id) {
    return u()->inventoryTexts->getLook(kind.name, id).name;
  }
  // The row of a thing in a list.
  size_t cellOf(const std::string& list, const InventoryKind& kind, const std::string& id) {
    const auto cells = stage->find(window + list)->children();
    for (size_t k = 0; k < cells.size(); ++k)
      if (cells[k]->find("itemName")->get<Text>()->text() == nameOfThing(kind, id)) return k;
    ADD_FAILURE() << id << " is not listed";
    return 0;
  }
  void touch(const InventoryKind& kind, const std::string& id) {
    const std::string list = kind.hasLevels() ? "scrollContainer" : "itemContainer";
    if (stage->find(operateUI)->isVisible()) stage->find(operateUI)->hide();
    stage->step(2);
    stage->tapRow(window + list, cellOf(list, kind, id), "tile");
    stage->step(2);
  }
  void tap(const std::string& name) {
    stage->tap(panel + name);
    stage->step(2);
  }
  bool isOn(const std::string& name) { return stage->find(panel + name)->isVisible(); }
  bool isUsable(const std::string& name) { return stage->find(panel + name)->get<Button>()->usable(); }
  void payGems() {
    stage->step(8);
    stage->tap("buttonUseGem");
    stage->step(2);
  }
  int64_t money() { return db()["playerInfo"]["money"]["curPoints"].n(); }
  int64_t count(const InventoryKind& kind, const std::string& id, int lv = 1) {
    return i()->inventory->getCount(kind, id, lv);
  }
  void setCount(const InventoryKind& kind, const std::string& id, int64_t wanted) {
    i()->inventory->incCount(kind, id, wanted - count(kind, id));
  }
};

TEST_F(InventoryPlayed, AnEmptyInventorySaysSo) {
  playAsGuest();
  auto infantry = db()["units"]["heavyInfantry"];
  infantry.SetField("unitPhase", 0);  // as before the first barrack
  u()->open("inventoryUI");
  stage->step(3);
  EXPECT_EQ(stage->text(window + "currentPowerProcess/words"), "0%");
  for (const auto& star : stage->find(window + "currentPowerStars")->children())
    EXPECT_EQ(star->get<Image>()->drawnTint(), (Colour{0, 1, 1, 1}));
  EXPECT_TRUE(stage->find(window + "noScrolls")->isVisible());
  picture("newcomer");
  infantry.SetField("unitPhase", 1);
}

TEST_F(InventoryPlayed, AnActivatedScrollMakesUnitsStrongerForGood) {
  playAs("emperor");
  const std::string scroll = "scroll52";  // of the player's tanks
  i()->inventory->addScroll(XSONObject::arr({scroll}));
  EXPECT_TRUE(u()->badges->newInventoryAdded);
  stage->tap("BtnInventory");
  stage->step(10);
  EXPECT_FALSE(u()->badges->newInventoryAdded);
  stage->tap(window + "cavalry");
  stage->step(2);
  const auto power = std::stoll(stage->text(window + "unitPowerNumber"));
  touch(scrollKind, scroll);
  tap("activateButton");
  EXPECT_FALSE(isOn("activateButton"));
  const auto cell =
      stage->find(window + "scrollContainer")->children()[cellOf("scrollContainer", scrollKind, scroll)];
  EXPECT_EQ(stage->text(panel + "running/countdown"), cell->find("finishNow/countdown")->get<Text>()->text());

  const auto stars = scrollPowerToStar(i()->scrolls->getScrollPower(scrollKind, scroll));
  stage->step(16);  // what appears under a tap can be tapped only after 0.5 s
  tap("running/finish");
  payGems();
  EXPECT_GT(std::stoll(stage->text(window + "unitPowerNumber")), power);
  EXPECT_GT(scrollPowerToStar(i()->scrolls->getScrollPower(scrollKind, scroll)), stars);
  heartbeat();
  expectAgreement();
  const auto now = stage->text(window + "unitPowerNumber");
  restartGame();
  stage->tap("BtnInventory");
  stage->step(3);
  stage->tap(window + "cavalry");
  stage->step(2);
  EXPECT_EQ(stage->text(window + "unitPowerNumber"), now);
  for (const char* tab : {"itemTab", "scrollTab"}) {
    stage->tap(window + tab);
    stage->step(2);
  }
  EXPECT_NE(stage->text(window + "unitPowerNumber"), now);  // the scrolls begin with heavy infantry again
}

TEST_F(InventoryPlayed, OneGemPurchaseBuysAllThatAScrollLacks) {
  playAs("emperor");
  const std::string scroll = "compoundScroll1";
  const auto missing = [&] {
    int gaps = 0;
    for (const auto& need : i()->scrolls->getActivateNeeds(compoundScrollKind, scroll).all())
      gaps += need.missing() > 0;
    return gaps;
  };
  const auto needs = i()->scrolls->getActivateNeeds(compoundScrollKind, scroll);
  setCount(scrollKind, needs.scrolls[0].id, 1);
  setCount(itemKind, needs.items[0].id, 0);
  ASSERT_EQ(missing(), 2);
  u()->open("inventoryUI");
  stage->step(5);
  touch(compoundScrollKind, scroll);
  EXPECT_FALSE(isUsable("activateButton"));
  tap("buyButton");
  payGems();
  EXPECT_EQ(missing(), 0);
  EXPECT_TRUE(isUsable("activateButton"));
  EXPECT_FALSE(isOn("buyButton"));

  do {  // a bank may produce it again in the same frame
    db()["playerInfo"]["money"]["curPoints"].SetNumber(needs.money.needed - 1);
    stage->step();
  } while (money() >= needs.money.needed);
  EXPECT_TRUE(isOn("buyButton"));
  until([&] { return money() >= needs.money.needed; });  // the banks produce it
  stage->step();
  EXPECT_FALSE(isOn("buyButton"));

  const auto copies = count(scrollKind, needs.scrolls[1].id);
  tap("activateButton");
  EXPECT_EQ(count(scrollKind, needs.scrolls[1].id), copies - needs.scrolls[1].needed);
  EXPECT_FALSE(i()->scrolls->useScroll(compoundScrollKind, scroll));
}

TEST_F(InventoryPlayed, CopiesAreUpgradedSoldAndCraftedOneAtATime) {
  playAs("emperor");
  u()->open("inventoryUI");
  stage->step(5);
  touch(scrollKind, "scroll18");
  tap("upgradeTab");
  tap("upgradeButton");
  EXPECT_EQ(count(scrollKind, "scroll18"), 57);
  EXPECT_TRUE(isOn("upgradingUI"));
  picture("an upgrade");

  touch(compoundScrollKind, "compoundScroll1");
  EXPECT_TRUE(isOn("craftTab"));
  tap("upgradeTab");
  EXPECT_FALSE(isOn("upgradeUI"));
  EXPECT_NE(stage->text(panel + "occupiedNotice").find(nameOfThing(scrollKind, "scroll18")),
            std::string::npos);
  expectTextsFit("an upgrade elsewhere");
  tap("checkButton");
  EXPECT_FALSE(isOn("craftTab"));
  tap("upgradingUI/work/finish");
  payGems();
  EXPECT_EQ(count(scrollKind, "scroll18", 2), 1);

  const auto slider = [&] { return stage->find(panel + "sliderItem")->get<Slider>(); };
  tap("sellTab");
  slider()->moveTo(1.0f / 57);
  stage->step();
  const auto price = std::stoll(stage->text(panel + "sellPrice"));
  tap("lv3");
  tap("lv2");  // the player looks for their copies level by level
  EXPECT_EQ(stage->text(panel + "sellAmount"), "0");
  slider()->moveTo(1);
  stage->step();
  EXPECT_EQ(std::stoll(stage->text(panel + "sellPrice")), 2 * price);
  tap("sellButton");
  EXPECT_EQ(count(scrollKind, "scroll18", 2), 0);

  touch(compoundScrollKind, "compoundScroll1");
  tap("craftTab");
  tap("craftButton");
  EXPECT_EQ(count(compoundScrollKind, "compoundScroll1"), 61);
  EXPECT_EQ(count(scrollKind, "scroll18"), 56);
  EXPECT_EQ(count(scrollKind, "scroll19"), 59);
}

TEST_F(InventoryPlayed, ASaleKeepsTheSlidersShareAndRemovesAnEmptyCell) {
  playAs("emperor");
  setCount(scrollKind, "scroll18", 7);
  u()->open("inventoryUI");
  stage->step(5);
  touch(scrollKind, "scroll18");
  tap("sellTab");
  stage->find(panel + "sliderItem")->get<Slider>()->moveTo(0.5);
  stage->step();
  EXPECT_EQ(stage->text(panel + "sellAmount"), "3");
  for (int hasty = 0; hasty < 2; ++hasty) tap("sellButton");
  EXPECT_EQ(count(scrollKind, "scroll18"), 4);
  EXPECT_EQ(stage->text(panel + "sellAmount"), "2");

  stage->tap(window + "itemTab");
  stage->step(2);
  EXPECT_FALSE(stage->find(operateUI)->isVisible());
  const auto cells = [&] { return stage->find(window + "itemContainer")->children().size(); };
  const auto before = cells();
  touch(itemKind, "item3");
  EXPECT_FALSE(isOn("sellTab"));
  stage->find(panel + "sliderItem")->get<Slider>()->moveTo(1);
  stage->step();
  const auto had = money(),
             price = i()->inventory->getSellPrice(itemKind, "item3", 1, count(itemKind, "item3"));
  tap("sellButton");
  EXPECT_GE(money(), had + price);
  EXPECT_EQ(cells(), before - 1);

  heartbeat();
  expectAgreement();
  sidesMayDiffer = true;
  db()["gameSettings"]["itemSellBase"].SetNumber(0);
  touch(itemKind, "item5");
  stage->find(panel + "sliderItem")->get<Slider>()->moveTo(1);
  stage->step();
  EXPECT_FALSE(isUsable("sellButton"));  // nothing can be sold for nothing

  db()["gameSettings"]["itemSellBase"].SetNumber(1);
  stage->step();
  EXPECT_TRUE(isUsable("sellButton"));
  EXPECT_FALSE(isOn("storeFull"));
  overfill("money");
  stage->step();
  picture("sale without room");
  EXPECT_TRUE(isOn("storeFull"));
  tap("sellButton");  // sells it for nothing, as the screen has warned
  EXPECT_EQ(count(itemKind, "item5"), 0);
}

TEST_F(InventoryPlayed, OnlyThePresidentTouchesTheBrotherhoodsStore) {
  const auto buttonOfMinistry = [&] {
    for (const auto& [id, building] : db()["buildings"])
      if (building.IsObject() && building["type"].str() == "ForeignMinistry") u()->popups->openButtons(id);
    stage->step(2);
    return stage->find("buttonBroInventory/button")->get<Button>()->usable();
  };
  const std::string cells = "broInventoryUI/scrollContainer", panel = "broInventoryUI/operateUI";
  playAs("captain");
  EXPECT_TRUE(buttonOfMinistry());
  u()->open("broInventoryUI");
  stage->step(5);
  stage->tapRow(cells, 0, "tile");
  stage->step(2);
  EXPECT_FALSE(stage->find(panel)->isVisible());

  playAs("emperor");
  u()->open("broInventoryUI");
  stage->step(5);
  stage->tapRow(cells, 0, "tile");
  stage->step(2);
  EXPECT_TRUE(stage->find(panel)->isVisible());
  // Somebody else was faster: the store holds more here than on the server.
  const auto copies = [&] { return db()["brotherhood"]["scrolls"]["scroll18"]["lv1Count"]; };
  const auto held = copies().n();
  copies().IncNumber(1000);
  stage->tap(panel + "/sellTab");
  stage->step(2);
  stage->find(panel + "/sliderItem")->get<Slider>()->moveTo(1);
  stage->step();
  stage->tap(panel + "/sellButton");
  until([&] { return u()->toasts->shown(); });
  EXPECT_GT(copies().n(), 0);  // given back
  EXPECT_EQ(u()->toasts->shown()->tone, Tone::bad);
  copies().SetNumber(held);

  playAsGuest();
  u()->open("broInventoryUI");  // has nothing to show, and does no harm
  stage->step(5);
  EXPECT_TRUE(stage->find(cells)->children().empty());
}

TEST_F(InventoryPlayed, ScrollsGiveTheStarsForTheNextBarrackLevel) {
  playAs("captain");
  std::string barrack;
  for (const auto& [id, building] : i()->buildings->all())
    if (building["type"].str() == "Barrack") barrack = id;
  const auto next = [&] { return *i()->buildings->getUpgrade(barrack); };
  ASSERT_FALSE(next().starsCheck) << next().unit << next().stars;
  for (const auto* kind : {&scrollKind, &compoundScrollKind})
    for (const auto& [id, row] : db()[kind->table]) {
      if (row["unlockUnit"].str() != next().unit) continue;
      for (int k = 0; k < 12 && !next().starsCheck; ++k) {
        for (const auto& need : i()->scrolls->getActivateNeeds(*kind, id).all())
          if (!need.id.empty()) setCount(*inventoryKind(need.type), need.id, need.needed);
        ASSERT_TRUE(i()->scrolls->useScroll(*kind, id));
        pass(i()->scrolls->getScrollActivateCountdown(*kind, id) / 1000 + 1);
        until([&] { return !i()->scrolls->isScrollActivating(*kind, id); });  // the server's clock decides
      }
    }
  EXPECT_TRUE(next().starsCheck);
  EXPECT_TRUE(i()->buildings->upgrade(barrack));
}

TEST_F(InventoryPlayed, ItemsAreUsedOnceAlsoWhenTheGameIsKilled) {
  playAs("captain");
  i()->playerItems->incCount("allAtk1Day", 1);
  u()->open("inventoryUI");
  stage->step(5);
  stage->tap(window + "shopItemsTab");
  stage->step(5);
  const auto use = [&](const std::string& name) {
    const auto rows = stage->find(window + "playerItemList")->children();
    for (size_t k = 0; k < rows.size(); ++k)
      if (rows[k]->find("itemName")->get<Text>()->text() == name)
        return stage->tapRow(window + "playerItemList", k, "activateButton");
    ADD_FAILURE() << "no " << name;
  };
  for (int k = 0; k < 2; ++k) {
    use("All units Bonus");
    stage->step(10);
  }
  picture("player items");
  EXPECT_EQ(i()->playerItems->getCount("allAtk1Day"), 0);
  stage->tap(window + "buffTab");
  stage->step(3);
  picture("buffs");
  EXPECT_EQ(stage->text(window + "navyBuff/atkBuffNr"), "+ 20%");
  EXPECT_GT(i()->playerItems->getUnitItemBuffCountdown(UnitType::navy, "Atk"), 47 * 3'600'000);
  untilAnswered();
  EXPECT_GT(onServer()["buff"]["allAtk1Day"].n(), server.now() + 47 * 3'600'000);

  stage->tap(window + "shopItemsTab");
  stage->step(3);
  use("King's chest - Majesty");
  stage->step();
  EXPECT_EQ(i()->rewards->onShow().size(), 10u);
  const auto king = db()["playerInfo"]["king"].clone();
  restartGame();
  EXPECT_EQ(i()->playerItems->getCount("box1"), 0);
  EXPECT_EQ(differences("king", db()["playerInfo"]["king"], king), "");
}

// The inventory opens the shop over itself.
TEST_F(InventoryPlayed, ItemsBoughtInTheShopAppearInTheInventory) {
  playAs("emperor");
  const auto items = db()["playerInfo"]["items"];
  for (const auto& item : items.keys()) i()->playerItems->incCount(item, -items[item].n());
  u()->open("inventoryUI");
  stage->step(5);
  stage->tap(window + "shopItemsTab");
  stage->step(5);
  stage->tap(window + "shopCover/toShop");
  stage->step(10);
  const std::string shelf = "shopUI/itemPage/shopList";
  const auto goods = stage->find(shelf)->children();
  size_t bonus = 0;
  while (goods.at(bonus)->find("goodNr")->get<Text>()->text() != "All units Bonus") ++bonus;
  stage->tapRow(shelf, bonus, "buyButton");
  payGems();
  u()->close("shopUI");
  stage->step(10);
  EXPECT_FALSE(stage->find(window + "shopCover")->isVisible());
  stage->tapRow(window + "playerItemList", 0, "activateButton");
  EXPECT_EQ(i()->playerItems->getCount("allAtk1Day"), 0);
  EXPECT_GT(i()->playerItems->getUnitItemBuff(UnitType::navy, "Atk"), 0);
}

}  // namespace
}  // namespace game
