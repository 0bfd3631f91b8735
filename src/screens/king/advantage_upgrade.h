#pragma once

#include <string>

#include "game/hubs.h"
#include "rules/king.h"

namespace game {

// Each quality has five levels, shown as 1 to 5 stars: level 6 has one star of the next quality.
constexpr int64_t starsOf(int64_t mainLv) { return (mainLv - 1) % 5 + 1; }

// The panel to upgrade one of the king's advantages: the requirements and effects of the next levels.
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
