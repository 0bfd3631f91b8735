#pragma once

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Single values of the player's tree that the server puts right between two versions of the game.
class Hotfixes : public GameModule {
 public:
  void checkHotfix();  // those of the settings
  void hotfix(const XSONObject& fix);
};

}  // namespace game
