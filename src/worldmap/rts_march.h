#pragma once

#include "game/hubs.h"
#include "worldmap/marches.h"

namespace game {

// An army on its way: the unit that leads it, and dots that run towards its target. Of the player's and his
// brotherhood's the whole way shows. It goes by start, end and the clock alone.
class RTSMarch : public GameComponent {
 public:
  SCENE(Object, unit, steps);
  SCENE(Image, foot, unitIcon);
  SCENE(engine::Camera, mapCamera);

  void fill(const Marches::March& march, Vec2 from, Vec2 to);
  void eachFrame() override;

 private:
  void placeSteps(float scale);

  Marches::March march_;
  Vec2 from_, way_;  // its direction, one unit long
  float length_ = 0, done_ = 0;
};

}  // namespace game
