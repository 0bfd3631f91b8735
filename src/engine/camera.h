#pragma once

#include <optional>

#include "engine/control.h"

namespace engine {

// The screen's size in its own units, origin bottom left. It has the window's shape: at least
// `smallestScreen`, up to 1440 wide or 720 high.
constexpr Vec2 smallestScreen{960, 640};
Vec2 screenSize();
void fitScreen(Vec2 window);  // for the engine only; just the shape of `window` counts

// Shows a part of the world; the position of the camera's object is the middle of the picture.
class Camera : public Control {
 public:
  static constexpr float oneToOne = 320;

  // Half the height of the part of the world that a screen 640 units high shows; at 320 a unit of the world
  // is one of the screen.
  float halfHeight() const { return halfHeight_; }
  void setHalfHeight(float height) { halfHeight_ = std::max(0.001f, height); }

  // These convert the depth (z), too: a screen point of depth 0 is at the camera's own z.
  Vec3 toScreen(Vec3 world) const;
  Vec3 toWorld(Vec3 screen) const;
  Vec3 toView(Vec3 world) const;   // 0..1 inside the picture
  Vec2 seen() const;               // size of the part of the world that it shows
  bool isFree(Vec3 screen) const;  // whether nothing that other cameras show covers this point

  Affine view() const;  // from the world to the screen

 private:
  float halfHeight_ = oneToOne;
};

// A top-level object that is drawn, with all below it. Later layers cover earlier ones; several may share a
// camera.
class Layer : public Control {
 public:
  SCENE_MAYBE(Camera, camera);
  Affine view() const;
};

// An object's middle and size on the screen, without effects, whichever camera shows it.
struct ScreenPlace {
  Vec2 middle, size;
};
std::optional<ScreenPlace> placeOnScreen(const Object& object);  // nothing when no layer holds it

}  // namespace engine
