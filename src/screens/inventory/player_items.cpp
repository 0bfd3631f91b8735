#include "rules/player_items.h"

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/times.h"
#include "engine/button.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "rules/units.h"
#include "texts/inventory_texts.h"
#include "texts/unit_texts.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "ui/rows.h"
#include "ui/stars.h"

namespace game {
namespace {

// Something to be used: strength for some days, a box, or a card for the battle.
class CtlPlayerItem : public GameComponent {
 public:
  SCENE(ItemTile, tile);
  SCENE(Object, buff, running);
  SCENE(Image, buffIcon);
  SCENE(Text, buffNr, itemName, itemDesc, countdown);
  SCENE(Button, activateButton);
  ACTIONS(activate);

  void fill(const std::string& item);
  void activate() {
    if (i->playerItems->use(item_)) i->d->syncLocalDB();
  }

 private:
  void showBuff(const XSONObject& rules);
  // Some languages write their words without one.
  std::string blank() const {
    return std::string_view("CN TW JP").find(i->lng->lngName()) != std::string_view::npos ? "" : " ";
  }

  std::string item_;
};
COMPONENT(CtlPlayerItem);

void CtlPlayerItem::fill(const std::string& item) {
  item_ = item;
  const auto rules = i->d->db["gameSettings"]["itemControl"][item];
  const auto type = rules["type"].str();
  const auto count = i->playerItems->getCount(item);
  const bool isBuff = type == "unitBuff", isBox = type == "treasureBox";
  buff->show(isBuff);
  running->hide();
  countdown->hide();
  if (isBuff) {
    showBuff(rules);
  } else if (isBox) {
    const bool isOfTheKing = rules["subType"].str() == "kingship";
    itemName->setText(text("KingChest") + " - " +
                      (isOfTheKing ? text("BtnMajesty") : text("Scroll") + blank() + text("Item")));
  } else {
    itemName->setText(text("ShadowCard"));
  }
  itemDesc->show(!isBox);
  if (!isBox) itemDesc->setText(isBuff ? u->inventoryTexts->getPlayerItemDesc(item) : text("ShadowCardDesc"));
  const auto unit = isBuff ? unitTypeNamed(rules["scope"].str()) : std::nullopt;
  tile->fill({.picture = isBox     ? "TreasureChest"
                         : !isBuff ? "illusion"
                         : unit    ? u->unitTexts->getCurrentUnitImageByType(*unit)
                                   : "unitAll",
              .count = count});
  activateButton->show(isBuff || isBox);
  setUsable(*activateButton, count > 0);
}

void CtlPlayerItem::showBuff(const XSONObject& rules) {
  const bool isHealth = rules["subType"].str() == "health";
  buffIcon->setSprite(isHealth ? "IconHitpoint" : "IconDamage");
  buffNr->setText(std::to_string(rules["buffEffect"].n()) + "%");
  buffNr->setColour(engine::colourNamed(isHealth ? "toastGood" : "toastBad"));
  itemName->setText(u->inventoryTexts->getPlayerItemTitle(item_));
  const auto left = i->d->db["buff"][item_].n(0) - i->d->serverTime;
  running->show(left > 0);
  countdown->show(left > 0);
  countdown->setText(getCountdownText(left));
}

// All that the player had when he opened the page; what he uses up stays there, grey.
class CtlPlayerItemUI : public GameComponent {
 public:
  SCENE(Object, playerItemList, shopCover);

  void shown() override {
    items_.clear();
    for (const auto& [item, count] : i->d->db["playerInfo"]["items"])
      if (count.n() > 0) items_.push_back(item);
  }
  void eachFrame() override {
    showRows<CtlPlayerItem>(playerItemList, "PlayerItem", items_);
    shopCover->show(items_.empty());
  }

 private:
  std::vector<std::string> items_;
};
COMPONENT(CtlPlayerItemUI);

// How much stronger the items that still work make a kind of units.
class CtlUnitBuffItem : public GameComponent {
 public:
  SCENE(std::string, unitType);
  SCENE(ItemTile, unitIcon);
  SCENE(Text, unitName, atkBuffNr, atkCountdown, healthBuffNr, healthCountdown);
  SCENE(CtlStars, stars);

  void shown() override;
  void eachFrame() override;
};
COMPONENT(CtlUnitBuffItem);

void CtlUnitBuffItem::shown() {
  const auto type = *unitTypeNamed(unitType);
  const bool isKnown = i->units->isUnitTypeUnlocked(type);
  const auto& texts = *u->unitTexts;
  unitIcon->fill({.picture = texts.getCurrentUnitImageByType(type)});
  unitIcon->picture->setAvailable(isKnown);
  unitName->setText(isKnown ? texts.getCurrentFullName(type) : texts.getUnlockNotice(type));
  stars->setCount(isKnown ? texts.getUnitTypeStar(type) : 0);
  atkBuffNr->setText(texts.getUnitItemBuff(type, "Atk"));
  healthBuffNr->setText(texts.getUnitItemBuff(type, "Health"));
}

void CtlUnitBuffItem::eachFrame() {
  const auto type = *unitTypeNamed(unitType);
  atkCountdown->setText(u->unitTexts->getUnitItemBuffCountdown(type, "Atk"));
  healthCountdown->setText(u->unitTexts->getUnitItemBuffCountdown(type, "Health"));
}

}  // namespace
}  // namespace game
