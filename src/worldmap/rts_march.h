#pragma once

#include "game/hubs.h"
#include "worldmap/marches.h"

namespace game {

// A march on the map: the unit that represents it, and dots that run towards its target, over the whole way
// for the player's and their brotherhood's marches. Its position follows from start, end and server time
// alone.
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
  Vec2 from_, way_;              // `way_`: the direction, a unit vector
  float length_ = 0, done_ = 0;  // of the way
};

}  // namespace game
