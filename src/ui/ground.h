#pragma once

#include "game/hubs.h"

namespace game {

// A ground that one moves over, of the city and of the world map. Dragging it moves the view; the wheel,
// turned forward, shows more of it, and two fingers bring it nearer or take it away. Nothing beyond it ever
// shows. It rests where something covers it.
class Ground : public GameComponent {
 public:
  SCENE(engine::Camera, groundCamera);
  SCENE(float, nearestView) = 160;  // half its height

  void eachFrame() override;
  void pressed(Pointer pointer) override;
  void dragged(Pointer pointer) override;

  bool isPanning() const { return isPanning_; }  // the finger that went down on it has moved, or is not alone

  bool holds(Vec2 place) const;  // it is on the ground
  void lookAt(Vec3 place);
  void bringInSight(Vec3 place, Vec2 around);  // with so much to each side, and no further than that takes

 private:
  void glide();
  void zoom(float halfHeight, Vec3 around);  // around a point of the screen
  void look(Vec3 way);
  float farthestView() const;  // half the height of what shows when the whole ground does

  Vec3 pressedAt_, held_;  // on the screen, and the point of the ground under the finger
  bool isPanning_ = false;
  float toCome_ = 0;  // of what the wheel has begun
  Vec3 around_;
};

}  // namespace game
