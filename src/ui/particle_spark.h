#pragma once

#include "game/hubs.h"

namespace game {

// Makes sparks fly where a finger presses its object, while `allowClick` is set.
class ZevParticleSpark : public GameComponent {
 public:
  SCENE(engine::Camera, particleCamera);
  SCENE(Object, animationCanvas);  // holds the sparks
  bool allowClick = false;

  void shown() override { allowClick = false; }
  void pressed(Pointer pointer) override;
};

}  // namespace game
