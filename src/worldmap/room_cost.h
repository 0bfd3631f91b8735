#pragma once

#include "data/entries.h"
#include "game/hubs.h"

namespace game {

// The price of joining a battlefield in one resource, and whether the player has that much.
class RoomCost : public GameComponent {
 public:
  SCENE(std::string, entry);  // its path in the player's tree, as in `price`
  SCENE(Text, number);
  SCENE(Image, check);

  void fill(const Entries& price);
};

}  // namespace game
