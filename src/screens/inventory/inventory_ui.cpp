#include "screens/inventory/inventory_ui.h"

#include "data/database.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/scroll.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "rules/guide.h"
#include "rules/scroll_upgrades.h"
#include "screens/inventory/inventory_item.h"
#include "screens/inventory/operate.h"
#include "texts/unit_texts.h"
#include "ui/marks.h"
#include "ui/rows.h"
#include "ui/stars.h"
#include "ui/text_bar.h"

namespace game {
namespace {

// A button for a unit type, which shows the scrolls of that type.
class CtlInventoryCategory : public GameComponent {
 public:
  SCENE(std::string, unitType);
  SCENE(CtlInventoryUI, store);
  SCENE(Image, unitIcon);
  SCENE(Text, unitName);
  SCENE(CtlStars, stars);
  ACTIONS(load);

  void eachFrame() override;
  void load() { store->showKind(type()); }

 private:
  UnitType type() const { return *unitTypeNamed(unitType); }
};
COMPONENT(CtlInventoryCategory);

void CtlInventoryCategory::eachFrame() {
  const auto phase = store->getPhase(type());
  const bool isKnown = phase > 0;
  setUsable(*get<Button>(), isKnown);
  if (isKnown) setChosen(*get<Image>(), store->category == type());
  unitIcon->setSprite(u->unitTexts->getUnitImageByTypePhase(type(), isKnown ? phase : 1));
  unitIcon->setAvailable(isKnown);
  unitName->setText(isKnown ? u->unitTexts->getUnitShowNameByTypePhase(type(), phase) : "?");
  stars->setCount(isKnown ? store->owner()["units"][unitType]["star"].n(0) : 0);
}

// Makes the button of the brotherhood's store unusable until there is one.
class CtlInventoryVersionCheck : public GameComponent {
 public:
  SCENE(Button, button);

  void eachFrame() override {
    setUsable(*button,
              i->brotherhood->isPlayerInBrotherhood() && i->d->db["brotherhood"].HasField("inventoryV2"));
  }
};
COMPONENT(CtlInventoryVersionCheck);

}  // namespace

COMPONENT(CtlInventoryUI);

void CtlInventoryUI::showKind(UnitType type) {
  category = type;
  scrollView->setScrollY(1);  // to the top, as the list has changed
}

void CtlInventoryUI::openScrolls() {
  showKind(UnitType::heavyInfantry);
  operateUI->hide();
  object().call("openPage", "scroll");
}

void CtlInventoryUI::eachFrame() {
  std::vector<InventoryCell> cells;
  const auto show = [&](const Ref<Object>& container, const std::vector<StoredThing>& things) {
    cells.clear();
    for (const auto& thing : things) cells.push_back({this, thing});
    showRows<CtlInventoryItem>(container, "InventoryItem", cells);
  };
  if (scrollPage->isVisible()) {
    showPower();
    show(scrollContainer, scrolls());
    noScrolls->show(cells.empty());
  }
  if (itemPage->isVisible()) {
    show(itemContainer, items());
    noItems->show(cells.empty());
  }
  // The panel of the chosen thing closes on another page.
  if (!mayChoose() || !(active.kind->hasLevels() ? scrollPage : itemPage)->isVisible()) operateUI->hide();
}

bool CtlInventoryUI::mayChoose() const { return !brotherhood || i->brotherhood->isPresident(); }

bool CtlInventoryUI::hasStore() const { return !brotherhood || i->d->db["brotherhood"].HasField("units"); }

XSONObject CtlInventoryUI::owner() const { return brotherhood ? i->d->db["brotherhood"] : i->d->db; }

int64_t CtlInventoryUI::getPhase(UnitType type) const {
  const auto unit = hasStore() ? owner()["units"][nameOf(type)] : XSONObject();
  return unit.exists() ? unit["unitPhase"].n(0) : 0;
}

int64_t CtlInventoryUI::getCount(const StoredThing& thing) const {
  return numberIn(owner(), *thing.kind, thing.id, thing.kind->countOf(thing.lv));
}

bool CtlInventoryUI::hasHigher(const StoredThing& thing) const {
  if (!thing.kind->hasLevels()) return false;
  for (auto higher = thing; ++higher.lv <= ScrollUpgrades::highestLv;)
    if (getCount(higher) > 0) return true;
  return false;
}

int64_t CtlInventoryUI::getPower(const StoredThing& thing) const {
  return thing.kind->hasLevels() ? numberIn(owner(), *thing.kind, thing.id, "power") : 0;
}

void CtlInventoryUI::choose(const StoredThing& thing) {
  if (!mayChoose()) return;
  active = thing;
  operateUI->open();
  if (!brotherhood && thing.kind == &scrollKind) i->guide->did("chooseScroll");
}

void CtlInventoryUI::showPower() {
  const auto phase = getPhase(category);
  const auto unit = phase > 0 ? owner()["units"][nameOf(category)] : XSONObject::obj();
  const auto percent = unit["currentPowerPercent"].n(0);
  currentPowerPanel->show(!brotherhood);
  unitPowerNumber->setText(getNumberText(unit["power"].n(0)));
  currentPowerUnit->setSprite(u->unitTexts->getUnitImageByTypePhase(category, std::max<int64_t>(phase, 1)));
  currentPowerUnit->setAvailable(phase > 0);
  currentPowerProcess->set(float(percent) / 100, std::to_string(percent) + "%");
  currentPowerStars->setCount(unit["star"].n(0));
}

// Without magic. The player's own store shows only scrolls of units that the player has reached.
std::vector<StoredThing> CtlInventoryUI::scrolls() const {
  constexpr int last = 99;
  std::vector<StoredThing> all;
  if (!hasStore()) return all;
  const auto units = i->d->db["Units"];
  const auto phase = getPhase(category);
  for (const auto* kind : {&scrollKind, &compoundScrollKind}) {
    const auto table = i->d->db[kind->table];
    for (int n = kind == &scrollKind ? firstUnitScroll : 0; n <= last; ++n) {
      auto id = std::string(kind->name) + std::to_string(n);
      const auto row = table[id];
      if (!row.exists()) continue;
      const auto unit = units[row["unlockUnit"].str()];
      if (unit.exists() && unit["unitType"].str() == nameOf(category) &&
          (brotherhood || unit["unitPhase"].n() <= phase))
        all.push_back({kind, std::move(id)});
    }
  }
  return all;
}

std::vector<StoredThing> CtlInventoryUI::items() const {
  constexpr int last = 199;
  std::vector<StoredThing> all;
  for (int n = 0; hasStore() && n <= last; ++n)
    if (StoredThing item{&itemKind, std::string(itemKind.name) + std::to_string(n)};
        owner()[itemKind.section][item.id].exists() && getCount(item) > 0)
      all.push_back(std::move(item));
  return all;
}

}  // namespace game
