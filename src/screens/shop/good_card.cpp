#include "screens/shop/good_card.h"

#include "data/database.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "texts/shop_texts.h"
#include "ui/marks.h"
#include "ui/pictures.h"

namespace game {

COMPONENT(GoodCard);

void GoodCard::fill(const Good& good) {
  good_ = good;
  const auto& texts = *u->shopTexts;
  picture->setSprite(getSprite(texts.getShopItemIcon(good)));
  goodNr->setText(texts.getTitle(good));
  if (goodDesc) goodDesc->setText(texts.getShopItemGoodDesc(good));
  if (bonusNr) bonusNr->setText(good.bonus > 0 ? "+ " + getNumberText(good.bonus) : "");
  if (bonusUI) {
    bonusUI->show(good.bonus > 0);
    bonusShare->setText(std::to_string(good.bonusPercent) + "%\n" + text("BONUS"));
  }
  if (itemCountdown)
    itemCountdown->setText(good.category == "playerItemV2" ? texts.getPlayerItemV2Countdown(good.package)
                                                           : "");
  showBuff();

  const auto obstacle = texts.getObstacle(good);
  coverNotice->setText(obstacle);
  coverNotice->show(!obstacle.empty());
  buyButton->show(obstacle.empty());
  // A grey button still reacts, and says why. That of a shield does not: a sign shows it instead.
  const bool isAffordable = i->shop->isAffordable(good), isShield = good.category == "shield";
  buyButton->get<Image>()->setAvailable(isAffordable);
  buyButton->setUsable(isAffordable || !isShield);
  if (priceCheck) {
    priceCheck->show(isShield);
    setCheck(*priceCheck, isAffordable);
  }
  priceIcon->setSprite(texts.getCurrencyIcon(good.currency));
  priceIcon->show(good.currency != Good::Currency::realMoney);
  price->setText(texts.getPrice(good));
  if (origionalGemPrice) {
    origionalGemPrice->setText(getNumberText(good.fullPrice));
    origionalGemPrice->show(good.fullPrice > good.price);
  }
}

// Goods that strengthen units show which attribute they raise, and by how much.
void GoodCard::showBuff() {
  if (!buffIcon) return;
  const bool isBuff = good_.category == "playerItem" && good_.package != "ShadowCard";
  buffIcon->show(isBuff);
  if (!isBuff) return;
  const auto rules = i->d->db["gameSettings"]["itemControl"][good_.package];
  buffIcon->setSprite(rules["subType"].str("") == "health" ? "IconHitpoint" : "IconDamage");
  buffNr->setText(std::to_string(rules["buffEffect"].n(0)) + "%");
}

}  // namespace game
