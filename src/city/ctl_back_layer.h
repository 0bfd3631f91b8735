#pragma once

#include "ui/ground.h"

namespace game {

// The ground of the city. A tap on it opens the building shop.
class CtlBackLayer : public Ground {
 public:
  SCENE(class Placement, temp);

  void clicked(Pointer pointer) override;

  // As if the player had tapped there: the spot is kept for the building that he will choose.
  void PointerBuild(Vec3 place);
  Vec3 clickPosition() const { return clickPosition_; }

 private:
  Vec3 clickPosition_;
};

}  // namespace game
