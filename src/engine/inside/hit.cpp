#include "engine/inside/hit.h"

#include "engine/button.h"
#include "engine/camera.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/inside/plan.h"
#include "engine/inside/seen.h"
#include "engine/scroll.h"
#include "engine/slider.h"

namespace engine {
namespace {

std::string_view eventOf(Call call) {
  switch (call) {
    case Call::pressed:
      return "press";
    case Call::released:
      return "release";
    case Call::clicked:
      return "click";
    case Call::dragged:
      return "drag";
    default:
      return {};
  }
}

bool reacts(const Object& object, Call call) {
  for (auto& component : object.components())
    if (component->gets(call)) return true;
  if (!object.plan() || eventOf(call).empty()) return false;
  const auto& events = object.plan()->events;
  return std::any_of(events.begin(), events.end(), [&](auto& event) { return event.name == eventOf(call); });
}

bool reacts(const Object& object, std::initializer_list<Call> calls) {
  return std::ranges::any_of(calls, [&](Call call) { return reacts(object, call); });
}

enum class Barrier { none, usable, unusable };

Barrier controlOn(const Object& object) {
  const auto is = [](bool usable) { return usable ? Barrier::usable : Barrier::unusable; };
  if (const auto* button = object.exactly<Button>()) return is(button->usable());
  if (const auto* slider = object.exactly<Slider>()) return is(slider->usable());
  if (const auto* field = object.exactly<InputField>()) return is(field->usable());
  return object.exactly<Scroll>() ? Barrier::usable : Barrier::none;
}

bool catches(const Object& object) {
  return object.exactly<Image>() || controlOn(object) != Barrier::none ||
         reacts(object,
                {Call::pressed, Call::released, Call::clicked, Call::dragged, Call::entered, Call::exited});
}

Vec2 reachOf(const Object& object) {
  Vec2 reach = object.size();
  for (auto& component : object.components())
    if (const auto* control = component->control()) {
      const Vec2 own = control->reach();
      reach = {std::max(reach.x, own.x), std::max(reach.y, own.y)};
    }
  return reach;
}

bool isOnControl(const Object& object) {
  for (const auto* up = &object; up && !up->exactly<Scroll>(); up = up->parent().orNull())
    if (controlOn(*up) != Barrier::none) return true;
  return false;
}

// As `hitAt`, but without controls close by. `seeThrough` and all below it are ignored.
std::vector<Object*> exactlyAt(const std::vector<Seen>& all, Vec2 screen, const Object* seeThrough) {
  std::vector<Object*> hit;
  for (auto seen = all.rbegin(); seen != all.rend(); ++seen) {
    if (!catches(*seen->object) || !covers(*seen, seen->object->size(), screen) ||
        isCutOff(all, *seen, screen))
      continue;
    bool passes = false;
    for (auto* object = seen->object; object && !passes; object = object->parent().orNull())
      passes = object->touching() == Touching::pass || object == seeThrough;
    if (passes) continue;
    hit.push_back(seen->object);
    if (seen->object->touching() != Touching::see) break;
  }
  return hit;
}

std::vector<Object*> findAt(const std::vector<Seen>& all, Vec2 screen, const Object* seeThrough) {
  const auto hit = exactlyAt(all, screen, seeThrough);
  if (!hit.empty() && isOnControl(*hit.back())) return hit;
  // No control was hit exactly: the nearest one within reach counts, unless its edge is covered there.
  std::multimap<float, std::pair<Object*, Vec2>> near;
  for (const auto& seen : all) {
    const Vec2 size = seen.object->size(), reach = reachOf(*seen.object);
    if (reach == size || !isUsable(*seen.object) || !covers(seen, reach, screen)) continue;
    const Vec2 at = *inUnitsOf(seen.place, screen), half = size * 0.5f;
    const Vec2 edge = seen.place({std::clamp(at.x, -half.x, half.x), std::clamp(at.y, -half.y, half.y)});
    near.emplace((edge - screen).length(), std::pair(seen.object, edge));
  }
  for (const auto& [distance, control] : near)
    if (const auto found = exactlyAt(all, control.second, seeThrough);
        !found.empty() && isIn(*found.back(), *control.first))
      return found;
  return hit;
}

}  // namespace

bool isIn(const Object& object, const Object& other) {
  for (const auto* up = &object; up; up = up->parent().orNull())
    if (up == &other) return true;
  return false;
}

bool isUsable(const Object& object) { return controlOn(object) != Barrier::unusable; }

bool reacts(const Object& object) {
  return isUsable(object) && reacts(object, {Call::pressed, Call::released, Call::clicked, Call::dragged});
}

std::vector<Object*> hitAt(Vec2 screen) { return findAt(seenObjects(), screen, nullptr); }

List<Object> answering(const std::vector<Object*>& hit, std::initializer_list<Call> calls) {
  List<Object> found;
  for (auto* start : hit)
    for (auto* object = start; object; object = object->parent().orNull()) {
      const auto control = controlOn(*object);
      if (control == Barrier::unusable) break;
      const bool answers = reacts(*object, calls);
      if (answers) found.emplace_back(*object);
      if (answers || control != Barrier::none || start->touching() == Touching::see) break;
    }
  return found;
}

std::optional<Vec2> pointInReach(const Object& object, const Object& seeThrough) {
  const auto all = seenObjects();
  const auto own = std::ranges::find(all, &object, &Seen::object);
  if (own == all.end()) return {};
  const auto inFront =
      std::find_if(own, all.end(), [&](const Seen& seen) { return !isIn(*seen.object, object); });
  const auto isFree = [&](Vec2 at) {
    if (at.x < 0 || at.y < 0 || at.x > screenSize().x || at.y > screenSize().y || isCutOff(all, *own, at))
      return false;
    const auto hit = findAt(all, at, &seeThrough);
    return hit.empty() || std::find_if(inFront, all.end(), [&](const Seen& seen) {
                            return seen.object == hit.back();
                          }) == all.end();
  };
  const auto [middle, size] = *placeOnScreen(object);
  for (const float far : {0.0f, 0.15f, 0.3f, 0.42f})
    for (const Vec2 way : {Vec2{0, 1}, {1, 0}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}})
      if (const Vec2 at = middle + Vec2{way.x * size.x, way.y * size.y} * far; isFree(at)) return at;
  return {};
}

void tell(Object& object, Call call, const Pointer& pointer) {
  for (auto& component : object.components()) {
    if (!component->gets(call) || component->ended()) continue;
    component->guard(call, [&] {
      switch (call) {
        case Call::pressed:
          return component->pressed(pointer);
        case Call::released:
          return component->released(pointer);
        case Call::clicked:
          return component->clicked(pointer);
        case Call::dragged:
          return component->dragged(pointer);
        case Call::entered:
          return component->entered(pointer);
        default:
          return component->exited(pointer);
      }
    });
  }
  if (!eventOf(call).empty()) object.fire(eventOf(call), pointer);
}

}  // namespace engine
