#pragma once

#include "engine/clock.h"
#include "game/hubs.h"

namespace game {

// The game's loop: all that runs each frame and each fixed step, in this order.
class Loop : public GameModule {
 public:
  void frame();
  void fixedStep();

 private:
  void play(double passed);  // only in Phase::playing

  engine::Every second_{1}, fiveSeconds_{5};
};

}  // namespace game
