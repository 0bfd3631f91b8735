#pragma once

#include "game/hubs.h"
#include "rules/shop.h"

namespace game {

// A good in the shop: its picture, what it gives, and a button with its price. If the player can't buy it
// now, a text says why.
class GoodCard : public GameComponent {
 public:
  SCENE(Image, picture, priceIcon);
  SCENE(Text, goodNr, price, coverNotice);
  SCENE(Button, buyButton);
  SCENE_MAYBE(Text, goodDesc, bonusNr, itemCountdown, buffNr, origionalGemPrice);
  SCENE_MAYBE(Text, bonusShare);
  SCENE_MAYBE(Image, buffIcon, bonusUI, priceCheck);
  ACTIONS(buy);

  void fill(const Good& good);
  void buy() { i->shop->tryBuy(good_); }

 private:
  void showBuff();

  Good good_;
};

}  // namespace game
