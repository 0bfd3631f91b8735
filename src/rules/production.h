#pragma once

#include <cstdint>

#include "game/hubs.h"

namespace game {

// What the city produces.
class Production : public Rules {
 public:
  // Once a run: what was produced since the last heartbeat of the run before.
  void collectOfflineProduction();

  // The player is here: the next absence counts from now.
  void update();

 private:
  bool offlineFinished_ = false;
};

}  // namespace game
