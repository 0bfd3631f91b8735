#pragma once

#include "game/hubs.h"
#include "rules/shop.h"

namespace game {

// A thing on offer: its picture, what it gives, and its price on the button that buys it. Who can't have it
// now reads why.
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
