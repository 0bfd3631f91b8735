#include "engine/inside/input.h"

#include "engine/button.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/inside/plan.h"
#include "engine/inside/seen.h"
#include "engine/scroll.h"
#include "engine/slider.h"

namespace engine {
namespace {

constexpr float dragFrom = 10;  // units until a press becomes a drag of the list
constexpr float strays = 40;    // how far from the first the second of a double tap may land
constexpr float still = 20;     // and a slower one that does not yet mean what has come there
constexpr double again = 0.3;   // seconds until the same thing may be tapped again
constexpr double seen = 0.5;    // until one has seen what has come there instead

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

bool reactsToPress(const Object& object) {
  return reacts(object, Call::pressed) || reacts(object, Call::released);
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
  if (object.exactly<Image>() || controlOn(object) != Barrier::none) return true;
  for (const auto call :
       {Call::pressed, Call::released, Call::clicked, Call::dragged, Call::entered, Call::exited})
    if (reacts(object, call)) return true;
  return false;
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

bool isIn(const Object& object, const Object& other) {
  for (const auto* up = &object; up; up = up->parent().orNull())
    if (up == &other) return true;
  return false;
}

bool isOnControl(const Object& object) {
  for (const auto* up = &object; up && !up->exactly<Scroll>(); up = up->parent().orNull())
    if (controlOn(*up) != Barrier::none) return true;
  return false;
}

// The frontmost object that catches the pointer there; before it those that only look.
std::vector<Object*> exactlyAt(const std::vector<Seen>& all, Vec2 screen, const Object* glass) {
  std::vector<Object*> hit;
  for (auto seen = all.rbegin(); seen != all.rend(); ++seen) {
    if (!catches(*seen->object) || !covers(*seen, seen->object->size(), screen) ||
        isCutOff(all, *seen, screen))
      continue;
    bool passes = false;
    for (auto* object = seen->object; object && !passes; object = object->parent().orNull())
      passes = object->touching() == Touching::pass || object == glass;
    if (passes) continue;
    hit.push_back(seen->object);
    if (seen->object->touching() != Touching::see) break;
  }
  return hit;
}

std::vector<Object*> findAt(const std::vector<Seen>& all, Vec2 screen, const Object* glass) {
  const auto hit = exactlyAt(all, screen, glass);
  if (!hit.empty() && isOnControl(*hit.back())) return hit;
  // A finger beside a control means the nearest one that has so much reach, if nothing covers it there.
  std::map<float, std::pair<Object*, Vec2>> near;
  for (const auto& seen : all) {
    const Vec2 size = seen.object->size(), reach = reachOf(*seen.object);
    if (reach == size || !isUsable(*seen.object) || !covers(seen, reach, screen)) continue;
    const Vec2 at = *inUnitsOf(seen.place, screen), half = size * 0.5f;
    const Vec2 edge = seen.place({std::clamp(at.x, -half.x, half.x), std::clamp(at.y, -half.y, half.y)});
    near.try_emplace((edge - screen).length(), seen.object, edge);
  }
  for (const auto& [distance, control] : near)
    if (const auto found = exactlyAt(all, control.second, glass);
        !found.empty() && isIn(*found.back(), *control.first))
      return found;
  return hit;
}

// From the object upward the first that reacts; a control ends the search.
template <class Reacts>
void findReactor(const std::vector<Object*>& hit, Reacts&& reacts, List<Object>& found) {
  found.clear();
  for (auto* start : hit)
    for (auto* object = start; object; object = object->parent().orNull()) {
      const auto control = controlOn(*object);
      if (control == Barrier::unusable) break;
      if (reacts(*object)) found.emplace_back(*object);
      if (reacts(*object) || control != Barrier::none || start->touching() == Touching::see) break;
    }
}

// A slider, or the number beside it.
bool isAmount(const Ref<Object>& object) {
  const auto* field = object->exactly<InputField>();
  return object->exactly<Slider>() || (field && field->kind() == InputField::Kind::number);
}

bool ended(const Object& object) {
  return !object.components().empty() && object.components().front()->ended();
}

void tellAll(const List<Object>& objects, Call call, const Pointer& pointer) {
  const auto now = objects;
  for (const auto& object : now)
    if (object && !ended(*object)) tell(*object, call, pointer);
}

}  // namespace

bool isUsable(const Object& object) { return controlOn(object) != Barrier::unusable; }

bool reacts(const Object& object) {
  return isUsable(object) &&
         (reactsToPress(object) || reacts(object, Call::clicked) || reacts(object, Call::dragged));
}

std::optional<Vec2> pointInReach(const Object& object, const Object& glass) {
  const auto all = seenObjects();
  const auto own = std::ranges::find(all, &object, &Seen::object);
  if (own == all.end()) return {};
  const auto inFront =
      std::find_if(own, all.end(), [&](const Seen& seen) { return !isIn(*seen.object, object); });
  const auto isFree = [&](Vec2 at) {
    if (at.x < 0 || at.y < 0 || at.x > screenSize().x || at.y > screenSize().y || isCutOff(all, *own, at))
      return false;
    const auto hit = findAt(all, at, &glass);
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

Input& input() {
  static Input input;
  return input;
}

std::vector<Object*> Input::hitAt(Vec2 screen) { return findAt(seenObjects(), screen, nullptr); }

void Input::endFrame() {
  pointer_.wentDown = false;
  pointer_.wheel = 0;
  for (auto& touch : touches_) touch.moved = {}, touch.moving = false;
}

void Input::reset() { *this = {}; }

// So soon after the first. What comes right after a long frame was meant for the picture before it.
bool Input::isSecondTap(double seconds) const {
  const auto& clock = gameClock();
  return !tapped_.empty() &&
         (clock.realSeconds() - releasedAt_ < seconds || clock.frames() - releasedIn_ <= 1);
}

// The first tap has closed what it found, or brought something over it.
bool Input::isTappedGone() const {
  return std::ranges::none_of(hitAt(tappedAt_), [this](const Object* one) {
    return std::ranges::any_of(tapped_, [&](const auto& object) { return object && isIn(*one, *object); });
  });
}

// As the crosses of two windows, which call the same thing by its name.
bool Input::isSameDeed() const {
  const auto deedOf = [](const Ref<Object>& object) {
    std::string none;
    if (object && object->plan())
      for (const auto& [event, actions, where] : object->plan()->events)
        if (event == "click" && !actions.empty() && !actions.front().target.empty())
          return std::pair(lookUp(*object, actions.front().target, none), actions.front());
    return std::pair<Object*, Action>();
  };
  return std::ranges::any_of(click_, [&](const auto& object) {
    const auto deed = deedOf(object);
    return deed.first && std::ranges::find(tapped_, deed, deedOf) != tapped_.end();
  });
}

void Input::forgetTap() {
  click_.clear();
  isDone_ = true;
}

void Input::pointerDown(Vec2 at) {
  setAt(at);
  pointer_.down = pointer_.wentDown = true;
  scrolling_ = nullptr;
  const float apart = (at - tappedAt_).length();
  const bool isSecond = isSecondTap(again), isNear = apart < strays;
  const bool isNew = apart < (isSecond ? strays : still) && isSecondTap(seen) && isTappedGone();
  const bool isGone = isNew && isSecond;
  auto hit = isGone ? std::vector<Object*>() : hitAt(at);
  downAt_ = at;
  const auto* field = hit.empty() ? nullptr : hit.back()->exactly<InputField>();
  if (edited_ && edited_.orNull() != field && !isGone) {
    edit(nullptr);
    hit = hitAt(at);  // what the editing's end changed
  }
  hover(hit);
  scrolls_.clear();
  bool stopsList = false;
  if (!hit.empty())
    for (auto* object = hit.back(); object; object = object->parent().orNull())
      if (auto* scroll = object->exactly<Scroll>())
        scrolls_.emplace_back(*scroll), stopsList |= scroll->halt();
  findReactor(hit, reactsToPress, press_);
  findReactor(
      hit, [](const Object& object) { return reacts(object, Call::clicked); }, click_);
  findReactor(
      hit, [](const Object& object) { return reacts(object, Call::dragged); }, drag_);
  wantsDrags_ = std::any_of(drag_.begin(), drag_.end(),
                            [](auto& object) { return object->touching() != Touching::see; });
  const bool isSame = isSecond && std::ranges::any_of(click_, [this](const auto& object) {
                        return std::ranges::find(tapped_, object) != tapped_.end();
                      });
  isMisled_ = stopsList || isGone || (isNew && !isSameDeed()) || (isDone_ && isSecond && (isNear || isSame));
  if (isMisled_) {  // it may still drag
    click_.clear();
    if (!wantsDrags_) press_.clear();
  } else {
    tapped_.clear();
    for (const auto* found : {&press_, &click_})
      std::ranges::copy_if(*found, std::back_inserter(tapped_),  // what only looks finds every tap
                           [](const auto& object) { return object->touching() != Touching::see; });
    if (tapped_.empty() && !hit.empty()) tapped_.emplace_back(*hit.back());
    tappedAt_ = at;
    isDone_ = false;
  }
  const bool isInList = std::ranges::any_of(scrolls_, [](const auto& scroll) {
    return scroll->canMove({0, 1});
  });
  const auto amount = std::ranges::find_if(press_, isAmount);
  amount_ = isInList && amount != press_.end() ? *amount : nullptr;
  if (amount_) {  // it waits, as the finger may mean the list
    std::erase(press_, amount_);
    std::erase(drag_, amount_);
    wantsDrags_ = false;
  }
  tellAll(press_, Call::pressed, pointer_);
}

void Input::takeAmount() {
  const auto amount = std::exchange(amount_, nullptr);
  if (!amount->isVisible() || !isUsable(*amount)) return;  // by now
  press_.push_back(amount);
  drag_.push_back(amount);
  wantsDrags_ = true;
  tellAll({amount}, Call::pressed, pointer_);
}

void Input::pointerMoved(Vec2 at) {
  const Vec2 way = at - Vec2{pointer_.at.x, pointer_.at.y};
  if (way == Vec2{}) return;
  setAt(at);
  if (!pointer_.down) return hover(hitAt(at));
  const Vec2 all = at - downAt_;
  if (amount_ && all.length() > dragFrom && std::abs(all.x) >= std::abs(all.y)) takeAmount();
  tellAll(drag_, Call::dragged, pointer_);
  if (wantsDrags_) return;
  if (scrolling_) return scrolling_->dragBy(way);
  if (all.length() <= dragFrom) return;
  amount_ = nullptr;
  for (const auto& scroll : scrolls_)
    if (scroll && scroll->canMove(all)) {
      scrolling_ = scroll;
      click_.clear();
      return scroll->dragBy(all);
    }
}

void Input::pointerUp(Vec2 at) {
  pointerMoved(at);
  if (amount_ && !isMisled_) takeAmount();
  pointer_.down = false;
  if (!isMisled_) {
    releasedAt_ = gameClock().realSeconds();
    releasedIn_ = gameClock().frames();
    if (scrolling_ || (wantsDrags_ && (at - downAt_).length() > dragFrom)) tapped_.clear();  // it was no tap
  }
  if (scrolling_) scrolling_->letGo();
  scrolling_ = nullptr;
  tellAll(std::exchange(press_, {}), Call::released, pointer_);
  const auto hit = hitAt(at);
  const bool isStill = (at - downAt_).length() <= dragFrom;  // a finger slips a little
  List<Object> now;
  findReactor(
      isStill ? hitAt(downAt_) : hit, [](const Object& object) { return reacts(object, Call::clicked); },
      now);
  for (const auto& object : std::exchange(click_, {}))
    if (object && std::find(now.begin(), now.end(), object) != now.end()) {
      isDone_ |= object->touching() != Touching::see;
      tellAll({object}, Call::clicked, pointer_);
    }
  drag_.clear();
  hover(hit);
}

void Input::hover(const std::vector<Object*>& hit) {
  List<Object> now;
  findReactor(
      hit, [](const Object& o) { return reacts(o, Call::entered) || reacts(o, Call::exited); }, now);
  if (now == entered_) return;
  const auto before = std::exchange(entered_, now);
  const auto has = [](const List<Object>& all, const Ref<Object>& one) {
    return std::find(all.begin(), all.end(), one) != all.end();
  };
  for (const auto& object : before)
    if (object && !has(now, object)) tellAll({object}, Call::exited, pointer_);
  for (const auto& object : now)
    if (!has(before, object)) tellAll({object}, Call::entered, pointer_);
}

void Input::wheel(Vec2 at, int steps) {
  setAt(at);
  pointer_.wheel = std::clamp(steps, -1, 1);
  const auto hit = hitAt(at);
  if (hit.empty()) return;
  for (auto* object = hit.back(); object; object = object->parent().orNull()) {
    if (auto* field = object->exactly<InputField>(); field && field->wheelBy(steps)) return;
    if (auto* scroll = object->exactly<Scroll>(); scroll && scroll->wheelBy(steps)) return tapped_.clear();
  }
}

void Input::fingerDown(int64_t finger, Vec2 at) {
  fingers_.push_back(finger);
  touches_.push_back({{at.x, at.y, 0}, {}, false});
  if (pointer_.down) return;
  pointing_ = finger;
  pointerDown(at);
}

void Input::fingerMoved(int64_t finger, Vec2 at) {
  const auto found = std::find(fingers_.begin(), fingers_.end(), finger);
  if (found == fingers_.end()) return;
  auto& touch = touches_[size_t(found - fingers_.begin())];
  touch.moved = touch.moved + Vec3{at.x, at.y, 0} - touch.at;
  touch.at = {at.x, at.y, 0};
  touch.moving = true;
  if (finger == pointing_ && pointer_.down) pointerMoved(at);
}

void Input::fingerUp(int64_t finger, Vec2 at) {
  const auto found = std::find(fingers_.begin(), fingers_.end(), finger);
  if (found == fingers_.end()) return;
  touches_.erase(touches_.begin() + (found - fingers_.begin()));
  fingers_.erase(found);
  if (finger == pointing_ && pointer_.down) pointerUp(at);
}

void Input::keyDown(std::string_view name, bool control, bool shift) {
  held_.emplace(name);
  if (edited_) edited_->key(name, control, shift);
}
void Input::keyUp(std::string_view name) {
  if (const auto found = held_.find(name); found != held_.end()) held_.erase(found);
}
void Input::typed(std::string_view text) {
  if (edited_) edited_->insert(text);
}

void Input::edit(Ref<InputField> field) {
  if (field == edited_) return;
  const auto before = std::exchange(edited_, field);
  if (before) before->object().fire("edited");
}

}  // namespace engine
