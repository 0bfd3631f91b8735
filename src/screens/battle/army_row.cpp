#include "screens/battle/army_row.h"

#include "data/numbers.h"
#include "engine/image.h"
#include "engine/text.h"
#include "texts/unit_texts.h"
#include "ui/item_tile.h"
#include "ui/stars.h"

namespace game {

COMPONENT(CtlBattleIntelItem);

void CtlBattleIntelItem::created() {
  textColour_ = unitName->colour();
  plateTint_ = get<Image>()->tint();
}

void CtlBattleIntelItem::fill(const Opponents::Defenders& units) {
  const auto& texts = *u->unitTexts;
  const auto kind = units.isBroArmy ? text("Brotherhood") : texts.getUnitTypeShowName(units.type);
  const auto name = texts.getUnitShowNameByTypePhase(units.type, units.phase);
  const bool isAny = units.count > 0;
  tile->fill({.picture = texts.getUnitImageByTypePhase(units.type, units.phase), .isGrey = !isAny});
  unitName->setText(kind == name ? name : kind + " - " + name);
  stars->setCount(units.stars);
  count->setText(getNumberText(units.count));
  health->setText(getNumberText(units.health));
  atk->setText(getNumberText(units.atk));
  for (const auto& words : {unitName, count}) words->setColour(isAny ? textColour_ : none);
  get<Image>()->setTint(units.isBroArmy ? lent : plateTint_);
}

}  // namespace game
