#pragma once

#include "game/hubs.h"

namespace game {

// What the game tells the player by itself, each thing once.
class Prompts : public GameModule {
 public:
  // Each frame while the city is on show: news of the game's makers, for those whom they want to reach.
  void checkAnnouncement();

  // At the start: that this is a new version of the game, for those who know it well.
  void checkUpgradeNotice();
};

}  // namespace game
