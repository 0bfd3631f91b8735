#include "screens/guide/pointing.h"

#include "engine/button.h"
#include "engine/scene.h"

namespace game {
namespace {

constexpr float handSize = 56;
constexpr float roomForHand = handSize + 6;  // below the middle of the target

Ref<Object> firstOnShow(const Object& list) {
  for (const auto& child : list.below())
    if (child->isVisible()) return *child;
  return {};
}

// Buildings are made while the game runs: they are known by their name below their parent only.
Ref<Object> step(const Object& from, std::string_view name) {
  if (name == "*") return firstOnShow(from);
  for (const auto& child : from.below())
    if (child->name() == name && child->isVisible()) return *child;
  return from.find(name);
}

Ref<Object> follow(std::string_view path) {
  Ref<Object> found = engine::scene().root();
  while (found && !path.empty()) {
    const auto end = path.find('/');
    found = step(*found, path.substr(0, end));
    path = end == path.npos ? "" : path.substr(end + 1);
  }
  return found;
}

}  // namespace

COMPONENT(Pointing);

std::optional<engine::ScreenPlace> Pointing::look() const {
  if (target.empty()) return {};
  const auto found = follow(target);
  if (!found || !found->isVisible()) return {};
  auto place = engine::placeOnScreen(*found);
  const Vec2 screen = engine::screenSize();
  if (!place || place->middle.x < 0 || place->middle.y < 0 || place->middle.x > screen.x ||
      place->middle.y > screen.y)
    return {};
  frame->show(bool(found->maybe<Button>()));
  return place;
}

void Pointing::eachFrame() {
  aim_ = look();
  marks->show(aim_.has_value());
  if (!aim_) return;
  const Vec2 at = aim_->middle - engine::screenSize() * 0.5f;
  constexpr float wider = 12, softer = 90;
  for (const auto& [part, more] : {std::pair{frame, wider}, {sheer, softer}}) {
    part->setSize(aim_->size + Vec2{more, more});
    part->setPosition({at.x, at.y, 0});
  }
  circle->setPosition({at.x, at.y, 0});
  const bool fromAbove = aim_->middle.y < roomForHand;  // it stays inside the picture
  hand->setTurn({0, 0, fromAbove ? 180.0f : 0.0f});
  hand->setPosition({at.x + 6, at.y + (fromAbove ? handSize : -handSize) / 2, 0});
}

void Pointing::putBeside(Object& note) const {
  const Vec2 size = note.size(), screen = engine::screenSize();
  if (!aim_) return note.setPosition({0, screen.y * 0.15f, 0});
  constexpr float apart = 16, edge = 8;
  const Vec2 at = aim_->middle, half = aim_->size * 0.5f;
  const bool fromAbove = at.y < roomForHand;
  const float up = (fromAbove ? std::max(half.y, roomForHand) : half.y) + apart + size.y / 2,
              down = (fromAbove ? half.y : std::max(half.y, roomForHand)) + apart + size.y / 2,
              aside = std::max(half.x, handSize / 2 + 6) + apart + size.x / 2;
  const auto inside = [&](float place, float length, float whole) {
    return std::clamp(place, edge + length / 2, std::max(edge + length / 2, whole - edge - length / 2));
  };
  Vec2 place = at;
  if (at.y + up + size.y / 2 <= screen.y - edge)
    place.y += up;
  else if (at.x + aside + size.x / 2 <= screen.x - edge)
    place.x += aside;
  else if (at.x - aside - size.x / 2 >= edge)
    place.x -= aside;
  else
    place.y -= down;
  note.setPosition({std::round(inside(place.x, size.x, screen.x) - screen.x / 2),
                    std::round(inside(place.y, size.y, screen.y) - screen.y / 2), 0});
}

}  // namespace game
