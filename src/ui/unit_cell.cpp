#include "ui/unit_cell.h"

#include "data/numbers.h"
#include "engine/text.h"
#include "ui/item_tile.h"
#include "ui/stars.h"

namespace game {

COMPONENT(UnitCell);

void UnitCell::fill(const UnitShown& unit) {
  tile->fill({.picture = unit.picture, .isGrey = unit.isLocked});
  tile->count->setText(unit.isLocked ? "- -" : getNumberText(unit.count));
  stars->setCount(unit.stars);
}

}  // namespace game
