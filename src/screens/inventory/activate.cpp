#include "data/database.h"
#include "data/numbers.h"
#include "data/scroll_power.h"
#include "engine/button.h"
#include "rules/gem_offers.h"
#include "rules/scrolls.h"
#include "screens/inventory/inventory_ui.h"
#include "texts/inventory_texts.h"
#include "texts/resource_texts.h"
#include "ui/marks.h"
#include "ui/requirement.h"
#include "ui/rows.h"
#include "ui/running_work.h"

namespace game {
namespace {

// The page to activate the chosen scroll, with what that requires.
class CtlInventoryActivate : public GameComponent {
 public:
  SCENE(CtlInventoryUI, store);
  SCENE(Object, activateUI, maxNotice, requirements, buyButton);
  SCENE(Button, activateButton);
  SCENE(RunningWork, running);
  ACTIONS(activateScroll, buyItem, finishActivate);

  void eachFrame() override;

  void activateScroll() {
    store->brotherhood ? i->scrolls->useBroScroll(kind(), id()) : i->scrolls->useScroll(kind(), id());
  }
  void buyItem() { i->scrolls->gemRequestBuyScrollMaterial(kind(), id()); }
  void finishActivate() { i->scrolls->gemRequestFinishScrollActivate(kind(), id()); }

 private:
  const InventoryKind& kind() const { return *store->active.kind; }
  const std::string& id() const { return store->active.id; }
  RequirementShown lookOf(const Scrolls::Need& need) const;
};
COMPONENT(CtlInventoryActivate);

void CtlInventoryActivate::eachFrame() {
  if (!kind().hasLevels()) return;
  const bool isComplete = store->getPower(store->active) >= completeScrollPower;
  maxNotice->show(isComplete);
  activateUI->show(!isComplete);

  const auto owner = store->brotherhood ? Scrolls::Owner::brotherhood : Scrolls::Owner::player;
  const auto needs = i->scrolls->getActivateNeeds(kind(), id(), owner);
  std::vector<RequirementShown> rows;
  for (const auto& need : needs.all()) rows.push_back(lookOf(need));
  showRows<CtlRequirement>(requirements, "RequirementLine", rows);

  const bool isRunning = !store->brotherhood && i->scrolls->isScrollActivating(kind(), id());
  const auto left = isRunning ? i->scrolls->getScrollActivateCountdown(kind(), id()) : 0;
  running->set(left, i->gemOffers->calcTimeToGem(left));
  activateButton->show(!isRunning);
  setUsable(*activateButton, needs.areMet());
  buyButton->show(!isRunning && !needs.areMet() && !store->brotherhood);
}

RequirementShown CtlInventoryActivate::lookOf(const Scrolls::Need& need) const {
  const bool isResource = need.id.empty();
  const auto look = u->inventoryTexts->getLook(need.type, need.id);
  const auto count = getNumberText(need.needed);
  return {isResource ? u->resourceTexts->getResourceIcon(need.type) : look.picture, look.name,
          isResource ? count : text("Need", {count}), need.missing() == 0};
}

}  // namespace
}  // namespace game
