#pragma once

#include "engine/control.h"

namespace engine {

// The screen's own units, whatever the window: origin bottom left.
inline Vec2 screenSize() { return {960, 640}; }

// Looks at a part of the world; its object's position is the middle of the picture.
class Camera : public Control {
 public:
  float halfHeight() const { return halfHeight_; }  // of what it shows; at 320 a unit is one of the screen
  void setHalfHeight(float height) { halfHeight_ = std::max(0.001f, height); }

  // These carry the depth: a screen point of depth 0 is at the camera's own z.
  Vec3 toScreen(Vec3 world) const;
  Vec3 toWorld(Vec3 screen) const;
  Vec3 toView(Vec3 world) const;  // 0..1 inside the picture

  Affine view() const;  // from the world to the screen

 private:
  float halfHeight_ = 320;
};

// A top object that is drawn. Later layers cover earlier ones; several may share a camera.
class Layer : public Control {
 public:
  SCENE_MAYBE(Camera, camera);
  Affine view() const;
};

}  // namespace engine
