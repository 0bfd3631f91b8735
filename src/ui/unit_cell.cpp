#include "ui/unit_cell.h"

#include "ui/item_tile.h"
#include "ui/stars.h"

namespace game {

COMPONENT(UnitCell);

void UnitCell::fill(const UnitShown& unit) {
  tile->fill({.picture = unit.picture,
              .count = unit.isLocked ? std::nullopt : std::optional(unit.count),
              .isGrey = unit.isLocked,
              .uncounted = "- -"});
  stars->setCount(unit.stars);
}

}  // namespace game
