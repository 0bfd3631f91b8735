#include "data/database.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "rules/inventory.h"
#include "rules/resources.h"
#include "screens/inventory/inventory_ui.h"
#include "ui/marks.h"

namespace game {
namespace {

// The page to sell some copies of the chosen thing.
class CtlInventorySell : public GameComponent {
 public:
  SCENE(CtlInventoryUI, store);
  SCENE(Slider, sliderItem);
  SCENE(Text, sellAmount, sellPrice, storeFull);
  SCENE(Button, sellButton);
  ACTIONS(sell);

  void shown() override { sliderItem->setValue(0); }
  void eachFrame() override;
  void sell();

 private:
  int64_t chosenAmount() const;

  StoredThing last_;  // the slider starts anew for another thing
};
COMPONENT(CtlInventorySell);

// Rounds down: half of 7 copies is 3.
int64_t CtlInventorySell::chosenAmount() const {
  return truncated(float(store->getCount(store->active)) * sliderItem->value());
}

void CtlInventorySell::eachFrame() {
  const auto& thing = store->active;
  if (thing != last_) sliderItem->setValue(0);
  last_ = thing;
  const auto& [kind, id, lv] = thing;
  const auto amount = chosenAmount();
  const auto price = store->brotherhood ? i->inventory->getBroSellPrice(*kind, id, lv, amount)
                                        : i->inventory->getSellPrice(*kind, id, lv, amount);
  sellAmount->setText(std::to_string(amount));
  sellPrice->setText(std::to_string(price));
  setUsable(*sliderItem, store->getCount(thing) > 0);
  storeFull->object().show(!store->brotherhood && i->resources->resourceVacancy("money") <= 0);
  setUsable(*sellButton, amount > 0 && (price > 0 || store->brotherhood));
}

void CtlInventorySell::sell() {
  const auto& [kind, id, lv] = store->active;
  const auto amount = chosenAmount();
  store->brotherhood ? i->inventory->sellBroInventoryItem(*kind, id, lv, amount)
                     : i->inventory->sellInventoryItem(*kind, id, lv, amount);
}

}  // namespace
}  // namespace game
