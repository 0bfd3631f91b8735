#include "screens/king/advantages.h"

#include "data/database.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "data/row_of.h"
#include "engine/button.h"
#include "engine/text.h"
#include "rules/gem_offers.h"
#include "rules/king.h"
#include "screens/king/advantage_upgrade.h"
#include "texts/inventory_texts.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/qualities.h"
#include "ui/rows.h"
#include "ui/running_work.h"
#include "ui/stars.h"

namespace game {
namespace {

using Condition = King::UnlockCondition;

struct KingSlot {
  CtlKingAdvantageUI* tab;
  int index;
  std::optional<Condition> condition = {};  // what unlocks the slot; none for an open one
};

// A pedestal for one advantage: filled, empty, or still locked.
class CtlKingSlotItem : public GameComponent {
 public:
  SCENE(Image, slotBG, icon, changeCancelIcon);
  SCENE(Text, hint);
  ACTIONS(changeSlotItem);

  void fill(const KingSlot& slot);
  void changeSlotItem();

 private:
  void showLocked(const Condition& condition);

  KingSlot slot_{};
};
COMPONENT(CtlKingSlotItem);

void CtlKingSlotItem::fill(const KingSlot& slot) {
  slot_ = slot;
  slotBG->setAvailable(!slot.condition);
  const bool isChanging = !slot.condition && slot.tab->changingSlotIndex == slot.index;
  changeCancelIcon->show(isChanging);
  if (slot.condition) return showLocked(*slot.condition);
  const auto& type = slot.tab->type;
  const auto id = i->king->getSlotID(type, slot.index);
  slotBG->setSprite("pedestal" + (id.empty() ? "White" : i->king->getQuality(type, id)));
  icon->setSprite(id.empty() ? "plus" : getSprite(id));
  icon->setTint({1, 1, 1, id.empty() ? 0.5f : 1.0f});
  hint->setText(id.empty() && !isChanging ? text("ClickChangeHint") : "");
}

void CtlKingSlotItem::showLocked(const Condition& condition) {
  constexpr std::pair<Condition::Type, const char*> signs[] = {
      {Condition::Type::palaceLv, "crown"}, {Condition::Type::vipLv, "vip"}, {Condition::Type::gem, "gem"}};
  slotBG->setSprite("pedestalWhite");
  icon->setSprite(rowOf(signs, condition.unlockType));
  icon->setTint({1, 1, 1, 1});
  const auto lv = "\n" + text("Lv", {std::to_string(condition.value)});
  hint->setText(condition.unlockType == Condition::Type::gem        ? getNumberText(condition.value)
                : condition.unlockType == Condition::Type::palaceLv ? text("Palace") + lv
                                                                    : "VIP" + lv);
}

// A second tap on the slot cancels the choice.
void CtlKingSlotItem::changeSlotItem() {
  if (const auto& condition = slot_.condition) {
    if (condition->unlockType == Condition::Type::gem) slot_.tab->tryGemUnlock();
    return;
  }
  auto& changing = slot_.tab->changingSlotIndex;
  changing = changing == slot_.index ? -1 : slot_.index;
}

struct KingAdvantage {
  CtlKingAdvantageUI* tab;
  std::string id;
};

// The card of an advantage: its levels and effects. While the player is filling a slot, it has a button to
// choose it.
class CtlKingAdvantageItem : public GameComponent {
 public:
  SCENE(ItemTile, tile);
  SCENE(Image, mainAttrFrame);
  SCENE(Text, itemName, mainAttrDesc, attachAttrDesc);
  SCENE(CtlStars, mainAttrStars, attachAttrGems);
  SCENE(Button, upgradeButton, chooseButton);
  SCENE(RunningWork, running);
  ACTIONS(openUpgradeUI, changeSlot, finishUpgradingNow);

  void fill(const KingAdvantage& advantage);
  void openUpgradeUI() { advantage_.tab->openUpgradeUI(advantage_.id); }
  void changeSlot() { advantage_.tab->fillSlot(advantage_.id); }
  void finishUpgradingNow();

 private:
  void showWork();
  bool mayOpen() const;

  KingAdvantage advantage_{};
};
COMPONENT(CtlKingAdvantageItem);

void CtlKingAdvantageItem::fill(const KingAdvantage& advantage) {
  advantage_ = advantage;
  const auto& [tab, id] = advantage;
  const auto& type = tab->type;
  const auto quality = i->king->getQuality(type, id);
  tile->fill({.picture = id, .quality = quality});
  itemName->setText(text(id + "Name"));
  mainAttrFrame->setTint(getQualityColor(quality));
  mainAttrStars->setCount(starsOf(i->king->getAttrLv(King::Attr::main, type, id)));
  attachAttrGems->setCount(i->king->getAttrLv(King::Attr::attach, type, id));
  mainAttrDesc->setText(u->inventoryTexts->getKingAdvantageMainAttrDesc(type, id));
  attachAttrDesc->setText(u->inventoryTexts->getKingAdvantageAttachAttrDesc(type, id));
  showWork();
}

// Only one advantage can be upgraded at a time. A complete one can still be opened: its panel says that it is
// complete.
bool CtlKingAdvantageItem::mayOpen() const {
  const auto& [tab, id] = advantage_;
  const auto isHighest = [&](King::Attr attr) {
    return i->king->getAttrLv(attr, tab->type, id) >= King::highestLv(attr);
  };
  return !i->king->isUpgrading(tab->type) || (isHighest(King::Attr::main) && isHighest(King::Attr::attach));
}

void CtlKingAdvantageItem::showWork() {
  const auto& [tab, id] = advantage_;
  int64_t left = 0;
  for (const auto attr : {King::Attr::main, King::Attr::attach})
    if (i->king->isUpgrading(attr, tab->type, id)) left = i->king->getUpgradeCountdown(attr, tab->type);
  const bool isOffered = tab->isChanging() && i->king->getSlotID(tab->type, tab->changingSlotIndex) != id;
  running->set(isOffered ? 0 : left, i->gemOffers->calcTimeToGem(left));
  setChosen(*get<Image>(), isOffered);
  chooseButton->show(isOffered);
  upgradeButton->show(!isOffered && left <= 0);
  setUsable(*upgradeButton, mayOpen());
}

void CtlKingAdvantageItem::finishUpgradingNow() {
  const auto& [tab, id] = advantage_;
  for (const auto attr : {King::Attr::main, King::Attr::attach})
    if (i->king->isUpgrading(attr, tab->type, id))
      i->king->gemRequestFinishAdvantageUpgrading(attr, tab->type, id);
}

}  // namespace

COMPONENT(CtlKingAdvantageUI);

// Shows no more slots than there are advantages: more would stay empty.
void CtlKingAdvantageUI::eachFrame() {
  oneAdvantage->show(i->king->isUpgrading(type));
  const auto& ids = type == "policy" ? policyIds : equipmentIds;
  const auto unlocked = i->king->getKingUnlockedSlotCount(type);
  const auto conditions = i->king->getUnlockConditions(type);
  std::vector<KingSlot> slots;
  for (int k = 0; k < unlocked; ++k) slots.push_back({this, k});
  for (const auto& condition : conditions)
    if (slots.size() < ids.size()) slots.push_back({this, int(slots.size()), condition});
  showRows<CtlKingSlotItem>(slotList, "KingSlotItem", slots);

  std::vector<KingAdvantage> advantages;
  for (const auto& id : ids) advantages.push_back({this, id});
  showRows<CtlKingAdvantageItem>(advantageList, "KingAdvantageItem", advantages);
}

void CtlKingAdvantageUI::fillSlot(std::string_view id) {
  if (!isChanging()) return;  // after a second tap
  i->king->changeSlotData(type, changingSlotIndex, id);
  changingSlotIndex = -1;
}

void CtlKingAdvantageUI::tryGemUnlock() {
  const auto price = i->d->db["gameSettings"][type + "SlotPrice"].n();
  u->ask(text("BuySlotConfirm", {getNumberText(price)}), this, [this] {
    if (!i->king->buySlot(type)) return u->say("GemNotEnough", Tone::bad);
    changingSlotIndex = -1;
  });
}

void CtlKingAdvantageUI::openUpgradeUI(std::string_view id) {
  kingUpgradeUI->type = type;
  kingUpgradeUI->advantageID = id;
  u->openOver("kingUpgradeUI");
}

}  // namespace game
