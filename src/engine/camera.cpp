#include "engine/camera.h"

#include "engine/inside/hit.h"

namespace engine {

COMPONENT(Camera);
PROPERTIES(Camera, {"halfHeight", &Camera::setHalfHeight});
COMPONENT(Layer);

namespace {

constexpr Vec2 smallest = smallestScreen, largest{1440, 720};
Vec2 screen = smallest;

}  // namespace

Vec2 screenSize() { return screen; }

void fitScreen(Vec2 window) {
  if (!(window.x > 0 && window.y > 0)) return;
  const Vec2 fitting{std::clamp(smallest.y * window.x / window.y, smallest.x, largest.x),
                     std::clamp(smallest.x * window.y / window.x, smallest.y, largest.y)};
  if (fitting == screen) return;
  screen = fitting;
  layoutChanged();
}

Affine Camera::view() const {
  const float sharp = oneToOne / halfHeight_;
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

Vec2 Camera::seen() const { return screenSize() * (halfHeight_ / oneToOne); }

bool Camera::isFree(Vec3 screen) const {
  const auto hit = hitAt({screen.x, screen.y});
  for (const auto* up = hit.empty() ? nullptr : hit.back(); up; up = up->parent().orNull())
    if (const auto* layer = up->exactly<Layer>()) return layer->camera.orNull() == this;
  return true;
}

Affine Layer::view() const {
  return camera ? camera->view() : Affine{1, 0, 0, 1, screenSize().x / 2, screenSize().y / 2};
}

std::optional<ScreenPlace> placeOnScreen(const Object& object) {
  const Vec3 at = object.position();
  Vec2 size = object.size();
  for (auto* up = &object; up; up = up->parent().orNull()) {
    size = {size.x * std::abs(up->scale().x), size.y * std::abs(up->scale().y)};
    if (const auto layer = up->maybe<Layer>()) {
      const Affine view = layer->view();
      return ScreenPlace{view({at.x, at.y}), {size.x * view.xx, size.y * view.yy}};
    }
  }
  return {};
}

}  // namespace engine
