#include "data/database.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "rules/inventory.h"
#include "rules/scroll_upgrades.h"
#include "screens/inventory/inventory_ui.h"
#include "texts/inventory_texts.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "ui/requirement.h"

namespace game {
namespace {

// The page to craft the chosen compound scroll from two others.
class CtlInventoryCraft : public GameComponent {
 public:
  SCENE(CtlInventoryUI, store);
  SCENE(ItemTile, com1, com2, result);
  SCENE(CtlRequirement, requireCom1, requireCom2, requireRes, requireTimeSand);
  SCENE(Button, craftButton);
  ACTIONS(craft);

  void eachFrame() override;
  void craft();

 private:
  void showPart(ItemTile& tile, CtlRequirement& need, const std::string& id, bool isThere) const;
};
COMPONENT(CtlInventoryCraft);

void CtlInventoryCraft::eachFrame() {
  const auto& chosen = store->active;
  if (chosen.kind != &compoundScrollKind) return;
  const auto craft = i->scrollUpgrades->getCraft(chosen.id);
  showPart(*com1, *requireCom1, craft.com1ID, craft.com1Check);
  showPart(*com2, *requireCom2, craft.com2ID, craft.com2Check);
  result->fill(u->inventoryTexts->getLook(chosen.kind->name, chosen.id).tile(1));
  requireRes->set(getNumberText(craft.money), craft.moneyCheck);
  requireTimeSand->set(getNumberText(craft.timeSand), craft.timeSandCheck);
  setUsable(*craftButton, craft.isPossible());
}

void CtlInventoryCraft::showPart(ItemTile& tile, CtlRequirement& need, const std::string& id,
                                 bool isThere) const {
  const auto look = u->inventoryTexts->getLook(scrollKind.name, id);
  tile.fill(look.tile(1));
  const auto count = "1/" + std::to_string(i->inventory->getCount(scrollKind, id));
  need.fill({look.picture, look.name, text("Need", {count}), isThere});
}

void CtlInventoryCraft::craft() {
  const bool done = i->scrollUpgrades->scrollCraft(store->active.id);
  u->say(done ? "ScrollCraftSuccess" : "ScrollCraftFailed", done ? Tone::good : Tone::bad);
}

}  // namespace
}  // namespace game
