#pragma once

#include "engine/clock.h"
#include "game/hubs.h"

namespace game {

// What happens by itself, each frame and each fixed step, in this order.
class Loop : public GameModule {
 public:
  void frame();
  void fixedStep();

 private:
  void play(double passed);  // the player's game

  engine::Every second_{1}, fiveSeconds_{5};
};

}  // namespace game
