#pragma once

#include "game/hubs.h"

namespace game {

// Happens again and again after a while: due once when that has passed, then it counts anew.
class Every {
 public:
  explicit Every(double seconds) : period_(seconds) {}
  bool due(double passed);

 private:
  double period_, waited_ = 0;
};

// What happens by itself, each frame and each fixed step, in this order.
class Loop : public GameModule {
 public:
  void frame();
  void fixedStep();

 private:
  void play(double passed);  // the player's game

  Every fiveSeconds_{5};
};

}  // namespace game
