#pragma once

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Corrections from the server for single values of the player's tree, between two versions of the game.
class Hotfixes : public GameModule {
 public:
  void checkHotfix();  // applies those in the settings
  void hotfix(const XSONObject& fix);
};

}  // namespace game
