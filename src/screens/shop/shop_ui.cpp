#include "data/database.h"
#include "data/numbers.h"
#include "data/times.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/shields.h"
#include "screens/shop/good_card.h"
#include "texts/resource_texts.h"
#include "texts/shop_texts.h"
#include "ui/banners.h"
#include "ui/rows.h"
#include "ui/tabs.h"

namespace game {
namespace {

// The shop: its shelves, and above them the player's balance in the currency that the open shelf takes.
class CtlShopUI : public GameComponent {
 public:
  SCENE(Image, balanceIcon);
  SCENE(Text, balanceNr);
  ACTIONS(openTreasure);

  void eachFrame() override;
  // Opens the shelf with gems, over the screen on which the player lacks them.
  void openTreasure() {
    object().call("openPage", "treasure");
    u->openOver(object().name());
  }

 private:
  bool noticeShown_ = false;
};
COMPONENT(CtlShopUI);

void CtlShopUI::eachFrame() {
  // The shelf that takes real money shows the balance of gems.
  const auto pageCurrency = Shop::currencyOf(get<Tabs>()->page);
  const auto shown = pageCurrency == Good::Currency::realMoney ? Good::Currency::gem : pageCurrency;
  balanceIcon->setSprite(u->shopTexts->getCurrencyIcon(shown));
  balanceNr->setText(getNumberText(i->shop->getBalance(shown)));
  if (!std::exchange(noticeShown_, true) && !i->d->db["playerInfo"]["firstPurchased"].b(false))
    u->banners->addHelpMessage(text("FirstPurchaseNotice"), "FirstPurchaseNotice", 2);
}

// A shelf whose things stand side by side.
class ShopShelf : public GameComponent {
 public:
  SCENE(std::string, shelf);
  SCENE(Object, shopList);

  void eachFrame() override { showRows<GoodCard>(shopList, "GoodCard", i->shop->goods(shelf)); }
};
COMPONENT(ShopShelf);

// The shelf with gem packages, the largest first. Some players first choose how to pay.
class CtlShopTreasureUI : public GameComponent {
 public:
  SCENE(Object, chooseUI, packages, shopList, closedNotice);
  SCENE(GoodCard, largest);
  SCENE(Text, vipBonus);
  ACTIONS(choose);

  void shown() override { chosen_ = Shop::Treasure::choice; }
  void eachFrame() override;
  void choose(std::string_view how) { chosen_ = how == "vip" ? Shop::Treasure::vip : Shop::Treasure::normal; }

 private:
  Shop::Treasure chosen_ = Shop::Treasure::choice;  // `choice` until the player has chosen
};
COMPONENT(CtlShopTreasureUI);

void CtlShopTreasureUI::eachFrame() {
  using enum Shop::Treasure;
  auto way = i->shop->getTreasure();
  if (way == choice) way = chosen_;
  chooseUI->show(way == choice);
  closedNotice->show(way == none);
  packages->show(way == normal || way == vip);
  vipBonus->setText("+" + std::to_string(i->d->db["gameSettings"]["shopControl"]["vipBonus"].n(0)) + "%");
  if (!packages->isOn()) return;
  auto goods = i->shop->goods(way == vip ? "vipTreasure" : "treasure");
  if (goods.empty()) return packages->hide();
  const auto most = std::ranges::max_element(goods, {}, &Good::amount);
  largest->fill(*most);
  goods.erase(most);
  std::ranges::sort(goods, std::greater(), &Good::amount);
  showRows<GoodCard>(shopList, "GemPackage", goods);
}

// The stock of a resource, and the goods that refill it.
class ShopStore : public GameComponent {
 public:
  SCENE(std::string, resName);
  SCENE(Image, icon, process);
  SCENE(Text, title, stock);
  SCENE(Object, shopList);

  void eachFrame() override;
};
COMPONENT(ShopStore);

void ShopStore::eachFrame() {
  icon->setSprite(u->resourceTexts->getResourceIcon(resName));
  title->setText(u->resourceTexts->getResourceShowName(resName));
  process->setFill(u->resourceTexts->getCurrentPercent(resName));
  stock->setText(u->resourceTexts->getCurrentDetail(resName));
  auto goods = i->shop->goods("resource");
  std::erase_if(goods, [this](const Good& good) { return good.kind != resName; });
  showRows<GoodCard>(shopList, "GoodHeap", goods);
}

// Covers the shields in the shop while the player can't buy the next one yet.
class ShieldRest : public GameComponent {
 public:
  SCENE(Object, shieldCoverUI);
  SCENE(Text, shieldCountdown);

  void eachFrame() override {
    const auto left = i->shields->getShieldAvaiableCountdown();
    shieldCoverUI->show(left > 0);
    shieldCountdown->setText(getCountdownText(left));
  }
};
COMPONENT(ShieldRest);

}  // namespace
}  // namespace game
