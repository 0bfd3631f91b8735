#include "engine/inside/last_tap.h"

#include "engine/clock.h"
#include "engine/inside/hit.h"
#include "engine/inside/plan.h"

namespace engine {
namespace {

constexpr double again = 0.3;  // seconds until the same thing may be tapped again
constexpr float strays = 40;   // how far from the first the second of a double tap may land
constexpr double seen = 0.5;   // seconds until one has seen what has come there instead
constexpr float still = 20;    // how near to the first a slower tap does not mean that yet

}  // namespace

void LastTap::begin(Vec2 at, List<Object> found) {
  at_ = at;
  found_ = std::move(found);
  isDone_ = false;
}

void LastTap::end() {
  endedAt_ = gameClock().realSeconds();
  endedIn_ = gameClock().frames();
}

// What comes right after a long frame was meant for the picture before it.
bool LastTap::isWithin(double seconds) const {
  const auto& clock = gameClock();
  return !found_.empty() && (clock.realSeconds() - endedAt_ < seconds || clock.frames() - endedIn_ <= 1);
}

bool LastTap::isDouble() const { return isWithin(again); }

bool LastTap::isOnNew(Vec2 at) const {
  return (at - at_).length() < (isDouble() ? strays : still) && isWithin(seen) && isGone();
}

// It has closed what it found, or brought something over it.
bool LastTap::isGone() const {
  return std::ranges::none_of(hitAt(at_), [this](const Object* one) {
    return std::ranges::any_of(found_, [&](const auto& object) { return object && isIn(*one, *object); });
  });
}

bool LastTap::isRepeated(Vec2 at, const List<Object>& click) const {
  return isDone_ && isDouble() &&
         ((at - at_).length() < strays || std::ranges::any_of(click, [this](const auto& object) {
            return std::ranges::find(found_, object) != found_.end();
          }));
}

// They call the same thing by its name.
bool LastTap::isSameDeed(const List<Object>& click) const {
  const auto deedOf = [](const Ref<Object>& object) {
    std::string none;
    if (object && object->plan())
      for (const auto& [event, actions, where] : object->plan()->events)
        if (event == "click" && !actions.empty() && !actions.front().target.empty())
          return std::pair(lookUp(*object, actions.front().target, none), actions.front());
    return std::pair<Object*, Action>();
  };
  return std::ranges::any_of(click, [&](const auto& object) {
    const auto deed = deedOf(object);
    return deed.first && std::ranges::find(found_, deed, deedOf) != found_.end();
  });
}

}  // namespace engine
