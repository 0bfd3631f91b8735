#pragma once

#include <string>

#include "game/hubs.h"
#include "rules/king.h"

namespace game {

// Five stars are a quality: level 5 has five of them, level 6 one of the next.
constexpr int64_t starsOf(int64_t mainLv) { return (mainLv - 1) % 5 + 1; }

// What the next levels of one advantage take, and what they bring.
class CtlKingAdvantageUpgradeUI : public GameComponent {
 public:
  SCENE(class ItemTile, now, next);
  SCENE(Text, itemName, mainAttrDesc, attachAttrDesc, attachUnlockCoverTitle);
  SCENE(class CtlStars, mainAttrStarsNow, mainAttrStarsNext, attachAttrStarsNow, attachAttrStarsNext);
  SCENE(Object, mainUpgradeList, attachUpgradeList, mainNeeds, mainMaxCover, attachNeeds, attachUnlockCover,
        mainBuy, attachUnlockButton, attachUpgradeButton);
  SCENE(Button, mainUpgradeButton);
  SCENE(class Amount, mainBuyPrice, attachUnlockPrice);
  ACTIONS(upgradeMainAttr, upgradeAttachAttr, buyItems, randomAttachAttr);

  std::string type = "policy", advantageID = "cnCiv";

  void eachFrame() override;

  void upgradeMainAttr() { upgrade(King::Attr::main); }
  void upgradeAttachAttr() { upgrade(King::Attr::attach); }
  void buyItems() { i->king->gemRequestKingAdvantageMainAttrBuy(type, advantageID); }
  void randomAttachAttr() { i->king->gemRequestRandomAdvantageAttr(type, advantageID); }

 private:
  void showMain();
  void showAttached();
  void upgrade(King::Attr attr);
};

}  // namespace game
