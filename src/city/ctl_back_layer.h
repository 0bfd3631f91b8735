#pragma once

#include "ui/ground.h"

namespace game {

// The ground of the city. A tap on it opens the building shop.
class CtlBackLayer : public Ground {
 public:
  SCENE(class Placement, temp);

  void clicked(Pointer pointer) override;

  // Acts like a tap at `place`: opens the building shop, and keeps the place for the building that the player
  // will choose.
  void PointerBuild(Vec3 place);
  Vec3 clickPosition() const { return clickPosition_; }

  // The HUD covers the edges of the screen. Buildings keep the distance `edges` from the border of the
  // ground, so that the player can always pan them out from below the HUD.
  Vec2 land() const { return object().size() * 0.5f - edges; }  // half the size of the area for buildings
  Vec3 nearest(Vec3 place) const;                               // the nearest point of that area
  bool isInView(Vec3 place) const;                              // on the screen, and not below the HUD
  void bringInView(Vec3 place) {
    if (!isInView(place)) lookAt(place);
  }

 private:
  static constexpr Vec2 edges{130, 180};
  Vec3 clickPosition_;
};

}  // namespace game
