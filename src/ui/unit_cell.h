#pragma once

#include <cstdint>
#include <string>

#include "engine/component.h"

namespace game {

struct UnitShown {
  std::string picture = "none";
  int64_t count = 0;
  int64_t stars = 0;
  bool isLocked = false;  // grey and without a number
};

// A number of units of one kind; an army is a row of six cells.
//
//   showRows<UnitCell>(army, "UnitCell", units);  // a std::vector<UnitShown>
class UnitCell : public engine::Component {
 public:
  SCENE(class ItemTile, tile);
  SCENE(class CtlStars, stars);

  void fill(const UnitShown& unit);
};

}  // namespace game
