#pragma once

#include <optional>

#include "engine/control.h"

namespace engine {

// In the screen's own units, origin bottom left. It has the window's shape: at least the smallest, up to 1440
// wide or 720 high.
constexpr Vec2 smallestScreen{960, 640};
Vec2 screenSize();
void fitScreen(Vec2 window);  // the engine's own call, with any measure of that shape

// Looks at a part of the world; its object's position is the middle of the picture.
class Camera : public Control {
 public:
  static constexpr float oneToOne = 320;

  // Of a low screen's picture; at 320 a unit is one of the screen.
  float halfHeight() const { return halfHeight_; }
  void setHalfHeight(float height) { halfHeight_ = std::max(0.001f, height); }

  // These carry the depth: a screen point of depth 0 is at the camera's own z.
  Vec3 toScreen(Vec3 world) const;
  Vec3 toWorld(Vec3 screen) const;
  Vec3 toView(Vec3 world) const;   // 0..1 inside the picture
  Vec2 seen() const;               // how much of the world it shows
  bool isFree(Vec3 screen) const;  // what it shows there is covered by nothing that other cameras show

  Affine view() const;  // from the world to the screen

 private:
  float halfHeight_ = oneToOne;
};

// A top object that is drawn. Later layers cover earlier ones; several may share a camera.
class Layer : public Control {
 public:
  SCENE_MAYBE(Camera, camera);
  Affine view() const;
};

// Where an object at rest stands on the screen and how large it is there, whichever camera looks at it.
struct ScreenPlace {
  Vec2 middle, size;
};
std::optional<ScreenPlace> placeOnScreen(const Object& object);  // nothing when no layer holds it

}  // namespace engine
