#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "game/hubs.h"

namespace game {

// A value of a building, such as its production, over a bar that shows its share of the maximum.
class BuildingFigure : public GameComponent {
 public:
  SCENE(Image, icon);
  SCENE(class TextBar, bar);

  void set(std::string_view resource, const std::string& words, float part);
};

// One kind of units in a building; grey while the player has not unlocked it.
//
//   showRows<UnitLine>(units, "UnitLine", army);  // a std::vector<UnitLineShown>
struct UnitLineShown {
  std::string picture, kind, name;
  int64_t count = 0, stars = 0;
  bool known = true;
};
class UnitLine : public engine::Component {
 public:
  SCENE(class ItemTile, tile);
  SCENE(Text, kind, unit, count);
  SCENE(class CtlStars, stars);

  void fill(const UnitLineShown& shown);
};

}  // namespace game
