#include "screens/inventory/operate.h"

#include "data/database.h"
#include "data/scroll_power.h"
#include "engine/text.h"
#include "screens/common/unit_info.h"
#include "screens/inventory/inventory_item.h"
#include "texts/inventory_texts.h"
#include "texts/unit_texts.h"
#include "ui/rows.h"
#include "ui/stars.h"

namespace game {

COMPONENT(CtlInventoryOperate);

void CtlInventoryOperate::open() {
  show();
  object().call("openPage", store->active.kind->hasLevels() ? "activate" : "sell");
  eachFrame();
}

void CtlInventoryOperate::eachFrame() {
  const auto& [kind, id, lv] = store->active;
  // A brotherhood can activate scrolls and sell anything, but neither upgrade nor craft.
  const bool isScroll = kind->hasLevels(), isOwn = !store->brotherhood;
  activateTab->show(isScroll);
  upgradeTab->show(isScroll && isOwn);
  craftTab->show(kind == &compoundScrollKind && isOwn);
  sellTab->show(isScroll || !isOwn);
  mainInventoryItem->fill({&*store, store->active});
  levels->show(kind->hasLevels());
  levels->setCount(lv);
  unitName->setText(kind->hasLevels() ? getUnitKind(i->d->db[kind->table][id]["unlockUnit"].str()) : "");
  itemDesc->setText(u->inventoryTexts->getInventoryItemDesc(*kind, id));
  showGains();
}

std::string CtlInventoryOperate::getUnitKind(std::string_view unit) const {
  return u->unitTexts->getUnitTypeShowName(*unitTypeNamed(i->d->db["Units"][unit]["unitType"].str()));
}

void CtlInventoryOperate::showGains() {
  const auto& [kind, id, lv] = store->active;
  const auto quality = scrollPowerToQuality(store->getPower(store->active));
  std::vector<AttributeShown> gains;
  for (const auto& [titleKey, attribute] : shownAttributes)
    if (auto gain = u->inventoryTexts->getScrollAttrBonus(*kind, id, quality, nameOf(attribute));
        !gain.empty())
      gains.push_back({titleKey, std::move(gain)});
  attributes->show(!gains.empty());
  showRows<UnitAttributeLine>(attributes, "Gain", gains);
}

}  // namespace game
