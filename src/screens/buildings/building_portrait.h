#pragma once

#include <string_view>

#include "game/hubs.h"

namespace game {

// A building on its own piece of the city, with its level.
class BuildingPortrait : public GameComponent {
 public:
  SCENE(Image, building);
  SCENE(Text, lv);

  void show(std::string_view type, int64_t level);
};

}  // namespace game
