#pragma once

#include "game/hubs.h"

namespace game {

// The ground of the city. Dragging it moves the view, the wheel and two fingers bring it nearer or take it
// away; nothing beyond the ground ever shows. A tap on it opens the building shop.
class CtlBackLayer : public GameComponent {
 public:
  SCENE(engine::Camera, buildingCamera);
  SCENE(class Placement, temp);

  void eachFrame() override;
  void pressed(Pointer pointer) override;
  void dragged(Pointer pointer) override;
  void clicked(Pointer pointer) override;

  // As if the player had tapped there: the spot is kept for the building that he will choose.
  void PointerBuild(Vec3 place);
  Vec3 clickPosition() const { return clickPosition_; }

  bool isPanning() const { return isPanning_; }  // the finger that went down on it has moved away

  bool holds(Vec2 place) const;  // it is on the ground
  Vec3 nearest(Vec3 place) const;
  void lookAt(Vec3 place);

 private:
  void zoom(float factor, Vec3 around);  // around a point of the screen
  void look(Vec3 way);
  float largest() const;  // half the height of what shows when the whole ground does

  Vec3 pressedAt_, held_;  // on the screen, and the point of the ground under the finger
  Vec3 clickPosition_;
  bool isPanning_ = false;
};

}  // namespace game
