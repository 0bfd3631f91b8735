#include "rules/player_items.h"

#include <algorithm>

#include "data/database.h"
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

// An item that the player can use: a bonus for some days, a box, or a card for battles.
class CtlPlayerItem : public GameComponent {
 public:
  SCENE(ItemTile, tile);
  SCENE(Object, buff, running);
  SCENE(Image, buffIcon);
  SCENE(Text, buffNr, itemName, itemDesc, countdown);
  SCENE(Button, activateButton);
  ACTIONS(activate);

  void fill(const std::string& item);
  void activate() { i->playerItems->use(item_); }

 private:
  void showBuff(const XSONObject& rules);
  void showBox(const XSONObject& rules);
  void showCard();
  void describe(const std::string& picture, const std::string& name, const std::string& description);
  void showTime(int64_t left);

  std::string item_;
};
COMPONENT(CtlPlayerItem);

void CtlPlayerItem::fill(const std::string& item) {
  item_ = item;
  const auto rules = i->d->db["gameSettings"]["itemControl"][item];
  const auto type = rules["type"].str();
  const bool isBuff = type == "unitBuff", isBox = type == "treasureBox";
  buff->show(isBuff);
  showTime(isBuff ? i->d->db["buff"][item].n(0) - i->d->serverTime : 0);
  if (isBuff)
    showBuff(rules);
  else if (isBox)
    showBox(rules);
  else
    showCard();
  activateButton->show(isBuff || isBox);
  setUsable(*activateButton, i->playerItems->getCount(item) > 0);
}

void CtlPlayerItem::showBuff(const XSONObject& rules) {
  const auto unit = unitTypeNamed(rules["scope"].str());
  describe(unit ? u->unitTexts->getCurrentUnitImageByType(*unit) : "unitAll",
           u->inventoryTexts->getPlayerItemTitle(item_), u->inventoryTexts->getPlayerItemDesc(item_));
  const bool isHealth = rules["subType"].str() == "health";
  buffIcon->setSprite(isHealth ? "IconHitpoint" : "IconDamage");
  buffNr->setText(std::to_string(rules["buffEffect"].n()) + "%");
  buffNr->setColour(engine::colourNamed(isHealth ? "toastGood" : "toastBad"));
}

void CtlPlayerItem::showBox(const XSONObject& rules) {
  const auto content = text(rules["subType"].str() == "kingship" ? "BtnMajesty" : "ScrollItem");
  describe(item_, text("KingChest") + " - " + content, "");
}

void CtlPlayerItem::showCard() { describe("illusion", text("ShadowCard"), text("ShadowCardDesc")); }

void CtlPlayerItem::describe(const std::string& picture, const std::string& name,
                             const std::string& description) {
  tile->fill({.picture = picture, .count = i->playerItems->getCount(item_)});
  itemName->setText(name);
  itemDesc->setText(description);
  itemDesc->show(!description.empty());
}

void CtlPlayerItem::showTime(int64_t left) {
  running->show(left > 0);
  countdown->show(left > 0);
  countdown->setText(getCountdownText(left));
}

// The list of the player's items; the shop may open over it and add some. Used-up items stay in the list,
// with a grey button, until the screen is opened again.
class CtlPlayerItemUI : public GameComponent {
 public:
  SCENE(Object, playerItemList, shopCover);

  void shown() override { items_.clear(); }
  void eachFrame() override {
    for (const auto& [item, count] : i->d->db["playerInfo"]["items"])
      if (count.n() > 0 && std::ranges::find(items_, item) == items_.end()) items_.push_back(item);
    showRows<CtlPlayerItem>(playerItemList, "PlayerItem", items_);
    shopCover->show(items_.empty());
  }

 private:
  std::vector<std::string> items_;
};
COMPONENT(CtlPlayerItemUI);

// The bonuses that active items give to one unit type.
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
  const auto fade = [&](const char* what, const Ref<Text>& number, const Ref<Text>& countdown) {
    const float opacity = i->playerItems->getUnitItemBuff(type, what) == 0 ? 0.4f : 1;
    for (const auto& line : {number, countdown}) line->object().setOverlay({{}, {}, {1, 1, 1}, opacity});
  };
  fade("Atk", atkBuffNr, atkCountdown);
  fade("Health", healthBuffNr, healthCountdown);
  atkCountdown->setText(u->unitTexts->getUnitItemBuffCountdown(type, "Atk"));
  healthCountdown->setText(u->unitTexts->getUnitItemBuffCountdown(type, "Health"));
}

}  // namespace
}  // namespace game
