#include "engine/inside/last_tap.h"

#include "engine/clock.h"
#include "engine/inside/hit.h"
#include "engine/inside/plan.h"

namespace engine {
namespace {

// A second tap within so many seconds belongs to a double tap. It repeats the first one's click when it lands
// within so many units of it, or on the same object.
constexpr double doubleTapSeconds = 0.3;
constexpr float doubleTapReach = 40;
// What has just appeared under the finger is noticed after so many seconds. Until then a tap within so many
// units of the last one is still meant for what was there before.
constexpr double noticeSeconds = 0.5;
constexpr float noticeReach = 20;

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

// Whether a tap that begins now follows the last one within so many seconds. In the same frame and the next
// it always does, however long these take: the player still saw the old picture.
bool LastTap::isWithin(double seconds) const {
  const auto& clock = gameClock();
  return !found_.empty() && (clock.realSeconds() - endedAt_ < seconds || clock.frames() - endedIn_ <= 1);
}

bool LastTap::isDouble() const { return isWithin(doubleTapSeconds); }

bool LastTap::isOnNew(Vec2 at) const {
  return (at - at_).length() < (isDouble() ? doubleTapReach : noticeReach) && isWithin(noticeSeconds) &&
         isGone();
}

// Whether what the last tap hit is closed or covered by now.
bool LastTap::isGone() const {
  return std::ranges::none_of(hitAt(at_), [this](const Object* one) {
    return std::ranges::any_of(found_, [&](const auto& object) { return object && isIn(*one, *object); });
  });
}

bool LastTap::isRepeated(Vec2 at, const List<Object>& click) const {
  return isDone_ && isDouble() &&
         ((at - at_).length() < doubleTapReach || std::ranges::any_of(click, [this](const auto& object) {
            return std::ranges::find(found_, object) != found_.end();
          }));
}

// True when both clicks call the same action of the same named object.
bool LastTap::isSameAction(const List<Object>& click) const {
  const auto actionOf = [](const Ref<Object>& object) {
    std::string none;
    if (object && object->plan())
      for (const auto& [event, actions, where] : object->plan()->events)
        if (event == "click" && !actions.empty() && !actions.front().target.empty())
          return std::pair(lookUp(*object, actions.front().target, none), actions.front());
    return std::pair<Object*, Action>();
  };
  return std::ranges::any_of(click, [&](const auto& object) {
    const auto deed = actionOf(object);
    return deed.first && std::ranges::find(found_, deed, actionOf) != found_.end();
  });
}

}  // namespace engine
