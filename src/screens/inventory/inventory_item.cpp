#include "screens/inventory/inventory_item.h"

#include "data/scroll_power.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/gem_offers.h"
#include "rules/king.h"
#include "rules/scrolls.h"
#include "texts/inventory_texts.h"
#include "ui/item_tile.h"
#include "ui/running_work.h"
#include "ui/stars.h"
#include "ui/text_bar.h"

namespace game {

COMPONENT(CtlInventoryItem);

void CtlInventoryItem::fill(const InventoryCell& cell) {
  cell_ = cell;
  const auto& [kind, id, lv] = cell.thing;
  const auto count = cell.store->getCount(cell.thing), power = cell.store->getPower(cell.thing);
  auto look = u->inventoryTexts->getLook(kind->name, id);
  if (kind->hasLevels()) look.quality = King::qualityIntToStr(scrollPowerToQuality(power));
  tile->fill(look.tile(count));
  // In the list, a scroll is pale only if there is no copy of any level.
  const bool isThere = count > 0 || (finishNow && cell.store->hasHigher(cell.thing));
  tile->picture->setTint({1, 1, 1, isThere ? 1.0f : 0.45f});
  itemName->setText(look.name);
  frame->show(kind->hasLevels());
  frame->setTint(kind == &scrollKind ? Colour{0.3f, 0.9f, 0.3f, 1} : Colour{0.95f, 0.3f, 0.3f, 1});
  stars->show(kind->hasLevels());
  stars->setCount(scrollPowerToStar(power));
  if (proProcess) {
    proProcess->show(kind->hasLevels());
    proProcess->set(float(power) / completeScrollPower, std::to_string(power) + "/100");
  }
  if (!finishNow) return;
  const bool isRunning =
      !cell.store->brotherhood && kind->hasLevels() && i->scrolls->isScrollActivating(*kind, id);
  const auto left = isRunning ? i->scrolls->getScrollActivateCountdown(*kind, id) : 0;
  itemName->show(left <= 0);
  finishNow->set(left, i->gemOffers->calcTimeToGem(left));
}

void CtlInventoryItem::finishActivate() {
  i->scrolls->gemRequestFinishScrollActivate(*cell_.thing.kind, cell_.thing.id);
}

}  // namespace game
