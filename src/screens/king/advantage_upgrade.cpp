#include "screens/king/advantage_upgrade.h"

#include "data/database.h"
#include "engine/button.h"
#include "engine/text.h"
#include "texts/building_texts.h"
#include "texts/inventory_texts.h"
#include "ui/amount.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "ui/qualities.h"
#include "ui/rows.h"
#include "ui/stars.h"

namespace game {
namespace {

struct AdvantageNeed {
  ThingLook look;
  std::optional<int64_t> count;
  bool enough;
};

// One requirement of an advantage's next level.
class CtlKingAdvantageUpgradeItem : public engine::Component {
 public:
  SCENE(ItemTile, tile);
  SCENE(Text, itemName);
  SCENE(Image, checkSign);

  void fill(const AdvantageNeed& need) {
    tile->fill(need.look.tile(need.count));
    itemName->setText(need.look.name);
    setCheck(*checkSign, need.enough);
  }
};
COMPONENT(CtlKingAdvantageUpgradeItem);

}  // namespace

COMPONENT(CtlKingAdvantageUpgradeUI);

void CtlKingAdvantageUpgradeUI::eachFrame() {
  itemName->setText(text(advantageID + "Name"));
  mainAttrDesc->setText(u->inventoryTexts->getKingAdvantageMainAttrDesc(type, advantageID));
  attachAttrDesc->setText(u->inventoryTexts->getKingAdvantageAttachAttrDesc(type, advantageID));
  showMain();
  showAttached();
}

void CtlKingAdvantageUpgradeUI::showMain() {
  const auto lv = i->king->getAttrLv(King::Attr::main, type, advantageID);
  const auto upgrade = i->king->getUpgrade(King::Attr::main, type, advantageID);
  now->fill({.picture = advantageID, .quality = i->king->getQuality(type, advantageID)});
  next->fill({.picture = advantageID, .quality = upgrade.quality});
  mainAttrStarsNow->setCount(starsOf(lv));
  mainAttrStarsNext->setCount(starsOf(upgrade.lv));

  std::vector<AdvantageNeed> needs{{{u->buildingTexts->getBuildingSprite("Palace", upgrade.neededLv), "",
                                     text("LvOf", {text("Palace"), std::to_string(upgrade.neededLv)})},
                                    std::nullopt,
                                    upgrade.lvCheck}};
  for (const auto& good : upgrade.goods)
    needs.push_back(
        {u->inventoryTexts->getLook(good.id == "sceptre" ? "sceptre" : type + "Item", good.id, good.quality),
         good.needed, good.missing() == 0});
  showRows<CtlKingAdvantageUpgradeItem>(mainUpgradeList, "KingAdvantageUpgradeItem", needs);

  const bool isHighest = lv >= King::highestLv(King::Attr::main);
  mainMaxCover->show(isHighest);
  mainNeeds->show(!isHighest);
  setUsable(*mainUpgradeButton, upgrade.isPossible() && !i->king->isUpgrading(type));
  const auto price = i->king->getMissingGoodsPrice(type, advantageID);
  mainBuy->show(price > 0);
  mainBuyPrice->set(price);
}

// The attached attribute is drawn at random, for gems. Before that the main attribute must reach some level.
void CtlKingAdvantageUpgradeUI::showAttached() {
  const auto config = i->d->db["gameSettings"][type + "Config"];
  const auto lv = i->king->getAttrLv(King::Attr::attach, type, advantageID);
  const auto upgrade = i->king->getUpgrade(King::Attr::attach, type, advantageID);
  attachAttrStarsNow->setCount(lv);
  attachAttrStarsNext->setCount(upgrade.lv);
  std::vector<AdvantageNeed> needs;
  for (const auto& good : upgrade.goods)
    needs.push_back({u->inventoryTexts->getLook(good.id), good.needed, good.missing() == 0});
  showRows<CtlKingAdvantageUpgradeItem>(attachUpgradeList, "KingAdvantageUpgradeItem", needs);

  const bool isDrawn = !i->king->getBuff(King::Attr::attach, type, advantageID).name.empty();
  const bool mayDraw = i->king->checkKingAdvantageRandomBuffMinLv(type, advantageID);
  attachNeeds->show(isDrawn);
  attachUnlockCover->show(!isDrawn);
  attachUnlockButton->show(mayDraw);
  attachUnlockPrice->set(config["randomBuffPrice"].n());
  attachUnlockCoverTitle->show(!mayDraw);
  const auto quality =
      config["mainAttrLv"]["lv" + std::to_string(config["attachBuffMinLv"].n())]["quality"].str();
  attachUnlockCoverTitle->setText(
      text("NeedQualityHint", {getQualityText(quality, text("Quality" + quality))}));
  attachUpgradeButton->show(lv < King::highestLv(King::Attr::attach));
}

// Closes the panel, as the countdown shows on the advantage's card.
void CtlKingAdvantageUpgradeUI::upgrade(King::Attr attr) {
  i->king->upgrade(attr, type, advantageID);
  u->close("kingUpgradeUI");
}

}  // namespace game
