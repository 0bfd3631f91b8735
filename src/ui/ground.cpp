#include "ui/ground.h"

#include "engine/camera.h"
#include "engine/clock.h"

namespace game {

COMPONENT(Ground);

void Ground::eachFrame() {
  zoom(groundCamera->halfHeight(), {});  // clamps the zoom again: the window may have been resized
  constexpr double keySpeed = 400;       // units a second
  const auto& keys = engine::keys();
  const Vec2 middle = engine::screenSize() * 0.5f;
  if (const Vec3 way{keys.axis("Horizontal"), keys.axis("Vertical"), 0};
      way.length() > 0 && groundCamera->isFree({middle.x, middle.y, 0}))
    look(way * float(keySpeed * engine::gameClock().realFrameTime()));
  const auto& fingers = engine::touches();
  if (fingers.size() > 1) isPanning_ = true;  // until all are up, so that none of them counts as a tap
  if (fingers.size() == 2) {
    const Vec3 apart = fingers[0].at - fingers[1].at, moved = fingers[0].moved - fingers[1].moved;
    const Vec3 between = (fingers[0].at + fingers[1].at) * 0.5f;
    if (moved.length() > 0 && apart.length() > 1 && groundCamera->isFree(between))
      zoom(groundCamera->halfHeight() * (apart - moved).length() / apart.length(), between);
  }
  animateZoom();
}

// Animates the zoom by the wheel: clicks add up, and each takes full effect.
void Ground::animateZoom() {
  constexpr float zoomPerClick = 30, halfUnit = 0.5f;
  constexpr double pace = 5;  // per second, of the zoom that remains
  if (const int wheel = engine::pointer().wheel; wheel && groundCamera->isFree(engine::pointer().at)) {
    zoomToCome_ += zoomPerClick * float(wheel);
    around_ = engine::pointer().at;
  }
  if (zoomToCome_ == 0) return;
  const auto now = groundCamera->halfHeight();
  const float part = std::abs(zoomToCome_) < halfUnit
                         ? zoomToCome_
                         : zoomToCome_ * float(std::min(1.0, pace * engine::gameClock().realFrameTime()));
  zoom(now + part, around_);
  zoomToCome_ = groundCamera->halfHeight() == now + part ? zoomToCome_ - part : 0;
}

void Ground::pressed(Pointer pointer) {
  pressedAt_ = pointer.at;
  held_ = groundCamera->toWorld(pointer.at);
  isPanning_ = false;
}

void Ground::dragged(Pointer pointer) {
  if ((pointer.at - pressedAt_).length() > engine::tapSlip) isPanning_ = true;
  if (engine::touches().size() > 1)
    held_ = groundCamera->toWorld(pointer.at);  // panning goes on from there with the finger that stays down
  else if (isPanning_)
    look(held_ - groundCamera->toWorld(pointer.at));
}

bool Ground::holds(Vec2 place) const {
  const Vec2 half = object().size() * 0.5f;
  return std::abs(place.x) <= half.x && std::abs(place.y) <= half.y;
}

void Ground::lookAt(Vec3 place) {
  const Vec3 way = place - groundCamera->object().position();
  look({way.x, way.y, 0});
}

void Ground::bringInSight(Vec3 place, Vec2 around) {
  const Vec3 at = place - groundCamera->object().position();
  const Vec2 room = groundCamera->seen() * 0.5f - around;
  const auto missing = [](float where, float half) { return where - std::clamp(where, -half, half); };
  look({missing(at.x, std::max(0.0f, room.x)), missing(at.y, std::max(0.0f, room.y)), 0});
}

void Ground::zoom(float halfHeight, Vec3 around) {
  const Vec3 kept = groundCamera->toWorld(around);
  const float farthest = farthestView();
  groundCamera->setHalfHeight(std::clamp(halfHeight, std::min(nearestView, farthest), farthest));
  look(kept - groundCamera->toWorld(around));
}

void Ground::look(Vec3 way) {
  auto& eye = groundCamera->object();
  const Vec3 at = eye.position() + way;
  const Vec2 ground = object().size(), seen = groundCamera->seen();
  const float across = std::max(0.0f, (ground.x - seen.x) / 2), up = std::max(0.0f, (ground.y - seen.y) / 2);
  eye.setPosition({std::clamp(at.x, -across, across), std::clamp(at.y, -up, up), at.z});
}

float Ground::farthestView() const {
  const Vec2 ground = object().size();
  return engine::Camera::oneToOne *
         std::min(ground.x / engine::screenSize().x, ground.y / engine::screenSize().y);
}

}  // namespace game
