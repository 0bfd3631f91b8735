#include "engine/camera.h"

namespace engine {

COMPONENT(Camera);
PROPERTIES(Camera, {"halfHeight", &Camera::setHalfHeight});
COMPONENT(Layer);

Affine Camera::view() const {
  const float sharp = screenSize().y / 2 / halfHeight_;
  const Vec3 at = object().position();
  return {sharp, 0, 0, sharp, screenSize().x / 2 - at.x * sharp, screenSize().y / 2 - at.y * sharp};
}

Vec3 Camera::toScreen(Vec3 world) const {
  const Vec2 at = view()({world.x, world.y});
  return {at.x, at.y, world.z - object().position().z};
}

Vec3 Camera::toWorld(Vec3 screen) const {
  const Affine seen = view();
  return {(screen.x - seen.x) / seen.xx, (screen.y - seen.y) / seen.yy, screen.z + object().position().z};
}

Vec3 Camera::toView(Vec3 world) const {
  const Vec3 at = toScreen(world);
  return {at.x / screenSize().x, at.y / screenSize().y, at.z};
}

Affine Layer::view() const {
  return camera ? camera->view() : Affine{1, 0, 0, 1, screenSize().x / 2, screenSize().y / 2};
}

}  // namespace engine
