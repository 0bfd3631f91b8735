#include "ui/unit_cell.h"

#include "engine/image.h"
#include "ui/item_tile.h"
#include "ui/stars.h"

namespace game {

COMPONENT(UnitCell);

void UnitCell::fill(const UnitShown& unit) {
  tile->fill({.picture = unit.picture, .count = unit.count});
  for (auto& image : {tile->picture, tile->get<engine::Image>()}) image->setAvailable(unit.count > 0);
  stars->setCount(unit.stars);
}

}  // namespace game
