#include "data/database.h"
#include "data/numbers.h"
#include "data/times.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/sync.h"
#include "ui/amount.h"
#include "ui/cover.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_items.h"
#include "worldmap/map_texts.h"

namespace game {
namespace {

using State = MapItems::State;

// On the screen that only sells items their cooldown doesn't matter.
State stateFor(const MapItems& items, std::string_view item, bool isUsageUI) {
  const auto state = items.stateOf(item);
  return state == State::resting && !isUsageUI ? State::ready : state;
}

std::string neededVIP(const MapItems& items, std::string_view item) {
  return std::to_string(items.rules(item)["unlockVIP"].n());
}

// The tile of a weapon or an accelerator. Of the locked ones, only the next of each chain shows what it takes
// to unlock it.
class RTSInventoryItem : public GameComponent {
 public:
  SCENE(std::string, itemID);
  SCENE(bool, isUsageUI);
  SCENE(Amount, unlockPrice);
  SCENE(Object, light);

  void eachFrame() override;
  void clicked(Pointer) override { i->battlefields->chosen.item = itemID; }

 private:
  void cover(State state);
};
COMPONENT(RTSInventoryItem);

void RTSInventoryItem::eachFrame() {
  const auto state = stateFor(*i->mapItems, itemID, isUsageUI);
  auto look = getMapItemLook(itemID);
  if (state >= State::resting) look.count = i->mapItems->record(itemID)["own"].n();
  look.isGrey = look.count == 0;
  get<ItemTile>()->fill(look);
  cover(state);
  light->show(i->battlefields->chosen.item == itemID);
}

void RTSInventoryItem::cover(State state) {
  const auto& items = *i->mapItems;
  const auto below = MapItems::prerequisiteOf(itemID);
  const bool isNext = below.empty() || items.record(below)["unlocked"].n() != 0;
  auto& cover = *get<ItemTile>()->cover;
  unlockPrice->set(state == State::locked ? items.rules(itemID)["unlockPrice"].n() : 0);
  if (state == State::resting) return cover.rest(items.cooldownLeft(itemID));
  if (state > State::resting) return cover.lift();
  if (!isNext) return cover.darken();
  cover.lock(state == State::needsVIP ? "VIP " + neededVIP(items, itemID) : "");
}

// The chosen weapon or accelerator: what it does, and what the player can do with it now.
class RTSItemSheet : public GameComponent {
 public:
  SCENE(bool, isUsageUI);
  SCENE(Image, icon, unlockGemCheck);
  SCENE(Text, title, desc, own, why, dealTitle);
  SCENE(Object, owned);
  SCENE(Button, useBtn, dealBtn);
  SCENE(Amount, dealPrice);
  ACTIONS(deal);

  void eachFrame() override;
  void deal();

 private:
  State state() const { return stateFor(*i->mapItems, i->battlefields->chosen.item, isUsageUI); }
  std::string reason(State state) const;
  bool hasTarget() const;
  void showDeal(State state);
};
COMPONENT(RTSItemSheet);

void RTSItemSheet::eachFrame() {
  const auto& item = i->battlefields->chosen.item;
  if (item.empty()) return;
  const auto state = this->state();
  icon->setSprite(getMapItemLook(item).picture);
  title->setText(getMapItemTitle(item));
  desc->setText(getMapItemDesc(item));
  own->setText(getNumberText(i->mapItems->record(item)["own"].n()));
  owned->show(state >= State::resting);
  why->setText(reason(state));
  useBtn->show(isUsageUI && state == State::ready);
  setUsable(*useBtn, hasTarget() && i->sync->hasSentAll());
  showDeal(state);
}

bool RTSItemSheet::hasTarget() const {
  const auto& chosen = i->battlefields->chosen;
  return MapItems::isAccelerator(chosen.item) || i->mapItems->canStrike(chosen.place);
}

std::string RTSItemSheet::reason(State state) const {
  const auto& item = i->battlefields->chosen.item;
  if (state == State::needsVIP) return text("VIPLv", {neededVIP(*i->mapItems, item)});
  if (state == State::needsPrerequisite)
    return text("NeedUnlock", {getMapItemTitle(MapItems::prerequisiteOf(item))});
  if (state == State::resting) return getCountdownText(i->mapItems->cooldownLeft(item));
  return isUsageUI && !hasTarget() ? text("StrikeOthersOnly") : "";
}

// Offers at most one thing for gems: to unlock the item, to end its cooldown, or to buy more.
void RTSItemSheet::showDeal(State state) {
  const auto& item = i->battlefields->chosen.item;
  const auto rules = i->mapItems->rules(item);
  const bool isLocked = state == State::locked, rests = state == State::resting;
  dealBtn->show(isLocked || rests || state == State::empty || (!isUsageUI && state == State::ready));
  dealTitle->setText(text(isLocked ? "Unlock" : rests ? "BtnReadyNow" : "BtnBuyMore"));
  const auto price = isLocked ? rules["unlockPrice"].n()
                     : rests  ? i->mapItems->cooldownPrice(item)
                              : rules["price"].n();
  dealPrice->set(price);
  const bool isPaidHere = isLocked || rests;  // buying more has a screen of its own
  const bool isEnough = i->d->db["playerInfo"]["gem"].n() >= price;
  unlockGemCheck->show(isLocked);
  setCheck(*unlockGemCheck, isEnough);
  setUsable(*dealBtn, !isPaidHere || isEnough);
}

void RTSItemSheet::deal() {
  const auto state = this->state();
  if (state == State::resting) return i->mapItems->gemRequestClearRTSItemCD(i->battlefields->chosen.item);
  u->openOver(state == State::locked ? "rtsInventoryUnlockUI" : "rtsBuyItemUI");
}

// The list of weapons and accelerators: all of them, or the `kinds` that can be used on the chosen place or
// march.
class RTSInventoryUI : public GameComponent {
 public:
  SCENE(std::string, kinds);
  SCENE(Text, currentGem);
  ACTIONS(consume);

  void shown() override {
    auto& item = i->battlefields->chosen.item;
    if (item.empty() || kinds.find(MapItems::kindOf(item)) == kinds.npos)
      item = kinds.substr(0, kinds.find(' ')) + "1";
  }
  void eachFrame() override { currentGem->setText(getNumberText(i->d->db["playerInfo"]["gem"].n())); }
  void consume() {
    if (i->mapItems->use(i->battlefields->chosen.item)) u->close(object().name());
  }
};
COMPONENT(RTSInventoryUI);

// Asks whether the chosen item shall be unlocked for gems.
class RTSInventoryUnlockUI : public GameComponent {
 public:
  SCENE(ItemTile, unlockItem);
  SCENE(Text, unlockItemTitle);
  SCENE(Button, unlockItemBtn);
  SCENE(Amount, unlockItemPrice);
  ACTIONS(confirmUnlock);

  void eachFrame() override {
    const auto& item = i->battlefields->chosen.item;
    if (item.empty()) return;
    const auto price = i->mapItems->rules(item)["unlockPrice"].n();
    unlockItem->fill(getMapItemLook(item));
    unlockItemTitle->setText(getMapItemTitle(item));
    unlockItemPrice->set(price);
    setUsable(*unlockItemBtn,
              i->mapItems->stateOf(item) == State::locked && i->d->db["playerInfo"]["gem"].n() >= price);
  }
  void confirmUnlock() {
    if (i->mapItems->unlock(i->battlefields->chosen.item)) u->close("rtsInventoryUnlockUI");
  }
};
COMPONENT(RTSInventoryUnlockUI);

}  // namespace
}  // namespace game
