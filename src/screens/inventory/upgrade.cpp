#include "data/database.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/text.h"
#include "rules/gem_offers.h"
#include "rules/scroll_upgrades.h"
#include "screens/inventory/inventory_ui.h"
#include "texts/inventory_texts.h"
#include "texts/resource_texts.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "ui/requirement.h"
#include "ui/running_work.h"
#include "ui/stars.h"

namespace game {
namespace {

// Three copies of the chosen scroll may become one of the next level; only one upgrade runs at a time.
class CtlInventoryUpgrade : public GameComponent {
 public:
  SCENE(CtlInventoryUI, store);
  SCENE(Object, upgradeUI, maxUI, occupiedUI, upgradingUI);
  SCENE(ItemTile, copies, result);
  SCENE(CtlStars, copiesLv, resultLv);
  SCENE(CtlRequirement, requireItem, requireRes);
  SCENE(Text, successRate, occupiedNotice);
  SCENE(Button, upgradeButton);
  SCENE(RunningWork, work);
  ACTIONS(upgrade, checkUpgrading, finish);

  void eachFrame() override;

  void upgrade();
  void checkUpgrading() { store->active = running(); }
  void finish() { i->scrollUpgrades->gemRequestFinishScrollUpgrading(); }

 private:
  StoredThing running() const;
  void showNeeds();
};
COMPONENT(CtlInventoryUpgrade);

void CtlInventoryUpgrade::eachFrame() {
  const auto& chosen = store->active;
  if (!chosen.kind->hasLevels()) return;
  const bool isRunning = i->scrollUpgrades->isUpgrading();
  const auto other = isRunning ? running() : chosen;
  const bool isOccupied = other != chosen;
  const bool isHighest = !isRunning && chosen.lv >= ScrollUpgrades::highestLv;
  occupiedUI->show(isOccupied);
  maxUI->show(isHighest);
  upgradeUI->show(!isOccupied && !isHighest);
  if (isOccupied) {
    const auto name = u->inventoryTexts->getLook(other.kind->name, other.id).name;
    occupiedNotice->setText(text("UpgradeOccupiedHint", {getLightGreenText(name), std::to_string(other.lv)}));
  } else if (!isHighest) {
    showNeeds();
  }
  const auto left = isRunning ? i->scrollUpgrades->getUpgradeCountdown() : 0;
  upgradingUI->show(isRunning);
  work->set(left, i->gemOffers->calcTimeToGem(left));
  upgradeButton->show(!isRunning);
}

void CtlInventoryUpgrade::showNeeds() {
  const auto& [kind, id, lv] = store->active;
  const auto need = i->scrollUpgrades->getUpgrade(*kind, id, lv);
  const auto look = u->inventoryTexts->getLook(kind->name, id);
  copies->fill(look.tile(ScrollUpgrades::copies));
  copiesLv->setCount(lv);
  result->fill(look.tile(1));
  resultLv->setCount(lv + 1);
  successRate->setText(std::to_string(rounded(ScrollUpgrades::getChance(lv) * 100)) + "%");
  const auto count =
      std::to_string(ScrollUpgrades::copies) + "/" + std::to_string(store->getCount(store->active));
  requireItem->fill({look.picture, look.name, text("Need", {count}), need.copiesCheck});
  requireRes->fill(
      {u->resourceTexts->getResourceIcon("money"), text("Gold"), getNumberText(need.money), need.moneyCheck});
  setUsable(*upgradeButton, need.copiesCheck && need.moneyCheck);
}

void CtlInventoryUpgrade::upgrade() {
  const auto& [kind, id, lv] = store->active;
  i->scrollUpgrades->scrollUpgrade(*kind, id, lv);
}

// The copies that are being upgraded.
StoredThing CtlInventoryUpgrade::running() const {
  const auto slot = i->d->db["scrolls"];
  const auto* kind = inventoryKind(slot["harvestScrollType"].str());
  return {kind ? kind : &scrollKind, slot["harvestScrollID"].str(), int(slot["fallbackScrollLv"].n())};
}

}  // namespace
}  // namespace game
