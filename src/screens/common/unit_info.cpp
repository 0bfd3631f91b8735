#include "screens/common/unit_info.h"

#include "engine/image.h"
#include "engine/text.h"
#include "texts/unit_texts.h"
#include "ui/item_tile.h"
#include "ui/rows.h"
#include "ui/stars.h"

namespace game {

COMPONENT(UnitAttributeLine);

void UnitAttributeLine::fill(const AttributeShown& attribute) {
  icon->setSprite(attribute.titleKey);
  title->setTextKey(attribute.titleKey);
  value->setText(attribute.value);
}

COMPONENT(CtlUnitInfo);

void CtlUnitInfo::fill(const ArmyEntry& entry) {
  const auto phase = entry.unit["unitPhase"].n();
  const auto kind = unitTypeNamed(entry.key);
  const auto& texts = *u->unitTexts;
  tile->fill({.picture = kind ? texts.getUnitImageByTypePhase(*kind, phase) : entry.key,
              .count = entry.unit["own"].n()});
  unitName->setText(kind ? texts.getFullName(*kind, phase) : text(entry.key));
  stars->setCount(entry.unit["star"].n(0));
  marchSpeed->show(kind.has_value());
  if (kind) marchSpeed->setText(text("SpeedOf", {texts.getUnitSpeedByTypePhase(*kind, phase)}));

  std::vector<AttributeShown> lines;
  for (const auto& [titleKey, attribute] : shownAttributes) {
    const auto value = entry.unit[nameOf(attribute)].n(0);
    if (value == 0) continue;
    lines.push_back(
        {titleKey, texts.getAttributeText(value) +
                       (kind && entry.gainsBonuses ? texts.getUnitBuff(*kind, attribute, value) : "")});
  }
  showRows<UnitAttributeLine>(attributes, "UnitAttribute", lines);
}

}  // namespace game
