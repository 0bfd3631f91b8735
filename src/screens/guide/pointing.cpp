#include "screens/guide/pointing.h"

#include "engine/button.h"
#include "engine/scene.h"
#include "engine/slider.h"
#include "ui/popups.h"

namespace game {
namespace {

constexpr float handSize = 56;
constexpr float roomForHand = handSize + 6;  // below the middle of the target

bool isUsable(const Object& object) {
  const auto button = object.maybe<Button>();
  const auto slider = object.maybe<Slider>();
  return object.isVisible() && (!button || button->usable()) && (!slider || slider->usable());
}

// Buildings and rows are made while the game runs: they are known by their name below their parent only.
Ref<Object> follow(Object& from, std::string_view path) {
  const auto end = path.find('/');
  const auto name = path.substr(0, end);
  const auto goOn = [&](Object& found) -> Ref<Object> {
    if (end != path.npos) return follow(found, path.substr(end + 1));
    return isUsable(found) ? Ref<Object>(found) : nullptr;
  };
  for (const auto& child : from.below())
    if ((name == "*" || child->name() == name) && child->isVisible())
      if (const auto found = goOn(*child)) return found;
  const auto named = name == "*" ? nullptr : from.find(name);
  return named ? goOn(*named) : nullptr;
}

const Object& layerOf(const Object& object) {
  const auto* top = &object;
  while (top->parent() && top->parent()->parent()) top = top->parent().orNull();
  return *top;
}

}  // namespace

COMPONENT(Pointing);

// Behind an open screen nothing can be touched.
Ref<Object> Pointing::find(std::string_view targets) const {
  const int screens = engine::scene().find("screens")->order();
  while (!targets.empty()) {
    const auto end = targets.find(' ');
    const auto found = follow(engine::scene().root(), targets.substr(0, end));
    targets = end == targets.npos ? "" : targets.substr(end + 1);
    if (!found) continue;
    const auto place = engine::placeOnScreen(*found);
    const Vec2 screen = engine::screenSize();
    const bool isInSight = place && place->middle.x > 0 && place->middle.y > 0 &&
                           place->middle.x < screen.x && place->middle.y < screen.y;
    if (isInSight && (!u->popups->isOpen() || layerOf(*found).order() >= screens)) return found;
  }
  return {};
}

bool Pointing::sees(std::string_view thing) const { return bool(find(thing)); }

void Pointing::press() const {
  if (const auto found = find(target)) found->get<Button>()->click();
}

std::optional<engine::ScreenPlace> Pointing::look() const {
  const auto found = find(target);
  if (!found) return {};
  frame->show(bool(found->maybe<Button>()));
  return engine::placeOnScreen(*found);
}

void Pointing::eachFrame() {
  aim_ = look();
  marks->show(aim_ && isPointing_);
  if (!marks->isOn()) return;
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

void Pointing::putBeside(Object& note, std::string_view side) const {
  const Vec2 size = note.size(), screen = engine::screenSize();
  const bool isWindow = aim_ && aim_->size.y > 0.7f * screen.y;
  if (!aim_ || isWindow) return note.setPosition({0, screen.y * 0.15f, 0});
  constexpr float apart = 16, edge = 8;
  const Vec2 at = aim_->middle, half = aim_->size * 0.5f;
  const bool fromAbove = at.y < roomForHand;
  const float wide = isPointing_ ? std::max(half.y, roomForHand) : half.y;
  const float up = (fromAbove ? wide : half.y) + apart + size.y / 2,
              down = (fromAbove ? half.y : wide) + apart + size.y / 2,
              aside = std::max(half.x, handSize / 2 + 6) + apart + size.x / 2;
  const auto inside = [&](float place, float length, float whole) {
    return std::clamp(place, edge + length / 2, std::max(edge + length / 2, whole - edge - length / 2));
  };
  const float top = u->popups->isOpen() ? edge : 96;  // over the city the player's values stand there
  const struct {
    std::string_view side;
    Vec2 way;
    bool hasRoom;
  } places[] = {{"above", {0, up}, at.y + up + size.y / 2 <= screen.y - top},
                {"right", {aside, 0}, at.x + half.x + size.x <= screen.x - edge},
                {"left", {-aside, 0}, at.x - half.x - size.x >= edge},
                {"below", {0, -down}, at.y - down - size.y / 2 >= edge}};
  const auto* chosen =
      std::ranges::find_if(places, [&](const auto& p) { return p.side == side && p.hasRoom; });
  if (chosen == std::end(places))
    chosen = std::ranges::find_if(places, [](const auto& p) { return p.hasRoom; });
  const Vec2 place = at + (chosen == std::end(places) ? Vec2{0, -down} : chosen->way);
  note.setPosition({std::round(inside(place.x, size.x, screen.x) - screen.x / 2),
                    std::round(inside(place.y, size.y, screen.y) - screen.y / 2), 0});
}

}  // namespace game
