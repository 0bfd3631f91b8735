#include "city/ctl_back_layer.h"

#include "city/placement.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "rules/guide.h"
#include "ui/popups.h"

namespace game {

COMPONENT(CtlBackLayer);

constexpr float smallMove = 10;  // of a finger that holds still

void CtlBackLayer::eachFrame() {
  zoom(1, {});  // the window may have another shape now
  if (u->popups->isOpen()) return;
  constexpr double keySpeed = 400;  // units a second
  const auto& keys = engine::keys();
  if (const Vec3 way{keys.axis("Horizontal"), keys.axis("Vertical"), 0}; way.length() > 0)
    look(way * float(keySpeed * engine::gameClock().realFrameTime()));
  if (const int wheel = engine::pointer().wheel) zoom(wheel > 0 ? 0.9f : 1 / 0.9f, engine::pointer().at);
  if (const auto& fingers = engine::touches(); fingers.size() == 2) {
    const Vec3 apart = fingers[0].at - fingers[1].at, moved = fingers[0].moved - fingers[1].moved;
    if (moved.length() > 0 && apart.length() > 1)
      zoom((apart - moved).length() / apart.length(), (fingers[0].at + fingers[1].at) * 0.5f);
  }
}

void CtlBackLayer::pressed(Pointer pointer) {
  pressedAt_ = pointer.at;
  held_ = buildingCamera->toWorld(pointer.at);
  isPanning_ = false;
}

void CtlBackLayer::dragged(Pointer pointer) {
  if ((pointer.at - pressedAt_).length() > smallMove) isPanning_ = true;
  if (engine::touches().size() > 1)
    held_ = buildingCamera->toWorld(pointer.at);  // the finger that stays goes on from there
  else if (isPanning_)
    look(held_ - buildingCamera->toWorld(pointer.at));
}

void CtlBackLayer::clicked(Pointer pointer) {
  if (!isPanning_) PointerBuild(buildingCamera->toWorld(pointer.at));
}

void CtlBackLayer::PointerBuild(Vec3 place) {
  if (u->popups->hasButtons()) return u->popups->closeButtons();
  if (!u->popups->isFree() || temp->isOn() || !i->cityStands()) return;
  clickPosition_ = {std::floor(place.x), std::floor(place.y), std::floor(place.z)};
  u->open("popupShopBuilding");
  i->guide->finishAndStartNotice("n1", "n2");
}

bool CtlBackLayer::holds(Vec2 place) const {
  const Vec2 half = object().size() * 0.5f;
  return std::abs(place.x) <= half.x && std::abs(place.y) <= half.y;
}

Vec3 CtlBackLayer::nearest(Vec3 place) const {
  const Vec2 half = object().size() * 0.5f;
  return {std::clamp(place.x, -half.x, half.x), std::clamp(place.y, -half.y, half.y), place.z};
}

void CtlBackLayer::lookAt(Vec3 place) {
  const Vec3 way = place - buildingCamera->object().position();
  look({way.x, way.y, 0});
}

void CtlBackLayer::zoom(float factor, Vec3 around) {
  const Vec3 kept = buildingCamera->toWorld(around);
  buildingCamera->setHalfHeight(
      std::clamp(buildingCamera->halfHeight() * factor, 0.3f * largest(), largest()));
  look(kept - buildingCamera->toWorld(around));
}

void CtlBackLayer::look(Vec3 way) {
  auto& eye = buildingCamera->object();
  const Vec3 at = eye.position() + way;
  const Vec2 ground = object().size(), seen = buildingCamera->seen();
  const float across = std::max(0.0f, (ground.x - seen.x) / 2), up = std::max(0.0f, (ground.y - seen.y) / 2);
  eye.setPosition({std::clamp(at.x, -across, across), std::clamp(at.y, -up, up), at.z});
}

float CtlBackLayer::largest() const {
  const Vec2 ground = object().size();
  return engine::Camera::oneToOne *
         std::min(ground.x / engine::screenSize().x, ground.y / engine::screenSize().y);
}

}  // namespace game
