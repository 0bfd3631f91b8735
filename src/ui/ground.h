#pragma once

#include "game/hubs.h"

namespace game {

// The ground of the city and of the world map, which the player pans by dragging. A pinch or the wheel zooms:
// turned forward, the wheel shows more of the ground. The view never leaves the ground. Keys, wheel and pinch
// do nothing where something covers it.
class Ground : public GameComponent {
 public:
  SCENE(engine::Camera, groundCamera);
  SCENE(float, nearestView) = 160;  // half the height of the view at the closest zoom

  void eachFrame() override;
  void pressed(Pointer pointer) override;
  void dragged(Pointer pointer) override;

  // The finger has moved beyond the drag threshold, or a second one has come down.
  bool isPanning() const { return isPanning_; }

  bool holds(Vec2 place) const;  // whether the point lies on the ground
  void lookAt(Vec3 place);
  // Pans as little as needed to see `place` with this margin on each side.
  void bringInSight(Vec3 place, Vec2 around);

 private:
  void animateZoom();
  void zoom(float halfHeight, Vec3 around);  // `around`: point of the screen that zooming keeps in place
  void look(Vec3 way);
  float farthestView() const;  // half the height of the view at the widest zoom

  Vec3 pressedAt_, held_;  // where the finger came down, on the screen and on the ground
  bool isPanning_ = false;
  float zoomToCome_ = 0;  // zoom by the wheel that is still to be animated
  Vec3 around_;
};

}  // namespace game
