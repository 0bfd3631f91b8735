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

// Sells a share of the chosen copies.
class CtlInventorySell : public GameComponent {
 public:
  SCENE(CtlInventoryUI, store);
  SCENE(Slider, sliderItem);
  SCENE(Text, sellAmount, sellPrice);
  SCENE(Button, sellButton);
  ACTIONS(sell);

  void shown() override { sliderItem->setValue(0); }
  void eachFrame() override;
  void sell();

 private:
  int64_t chosenAmount() const;

  StoredThing last_;  // the share is for these alone
};
COMPONENT(CtlInventorySell);

// Half of 7 is 3.
int64_t CtlInventorySell::chosenAmount() const {
  return truncated(float(store->getCount(store->active)) * sliderItem->value());
}

void CtlInventorySell::eachFrame() {
  const auto& thing = store->active;
  if (!last_.isSame(thing) || last_.lv != thing.lv) sliderItem->setValue(0);
  last_ = thing;
  const auto amount = chosenAmount();
  const auto price = store->brotherhood ? &Inventory::getBroSellPrice : &Inventory::getSellPrice;
  sellAmount->setText(std::to_string(amount));
  sellPrice->setText(std::to_string(((*i->inventory).*price)(*thing.kind, thing.id, thing.lv, amount)));
  setUsable(*sliderItem, store->getCount(thing) > 0);
  setUsable(*sellButton, amount > 0 && (store->brotherhood || i->resources->resourceVacancy("money") > 0));
}

void CtlInventorySell::sell() {
  const auto& [kind, id, lv] = store->active;
  const auto sell = store->brotherhood ? &Inventory::sellBroInventoryItem : &Inventory::sellInventoryItem;
  if (((*i->inventory).*sell)(*kind, id, lv, chosenAmount())) i->d->syncLocalDB();
}

}  // namespace
}  // namespace game
