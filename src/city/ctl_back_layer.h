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

  // At the edges of the picture the player's values and the main buttons stand over the city. Whatever is
  // built can be brought out from below them.
  Vec2 land() const { return object().size() * 0.5f - edges; }  // half of where buildings may stand
  Vec3 nearest(Vec3 place) const;                               // on it
  bool isOpen(Vec3 place) const;                                // in sight, and below none of them
  void open(Vec3 place) {
    if (!isOpen(place)) lookAt(place);
  }

 private:
  static constexpr Vec2 edges{130, 180};
  Vec3 clickPosition_;
};

}  // namespace game
