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

  std::string id;  // its "umid"

  void fill(const Marches::March& march);

 private:
  void begin(const Marches::March& march);
  void placeSteps(float scale, bool isWhole);

  Marches::Whose whose_ = Marches::Whose::other;
  Vec2 from_, way_;              // its direction, one unit long
  float length_ = 0, done_ = 0;  // of the way
};

}  // namespace game
