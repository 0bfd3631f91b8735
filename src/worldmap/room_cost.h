#pragma once

#include "data/entries.h"
#include "game/hubs.h"

namespace game {

// What a battlefield takes of one thing, and whether the player has that much.
class RoomCost : public GameComponent {
 public:
  SCENE(std::string, entry);  // its path among what the battlefield takes
  SCENE(Text, number);
  SCENE(Image, check);

  void fill(const Entries& price);
};

}  // namespace game
