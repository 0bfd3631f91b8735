#include "engine/inside/input.h"

#include "engine/input_field.h"
#include "engine/inside/hit.h"
#include "engine/scroll.h"
#include "engine/slider.h"

namespace engine {
namespace {

bool isObserver(const Ref<Object>& object) { return object->touching() == Touching::see; }

// A slider, or a number field.
bool isNumberControl(const Ref<Object>& object) {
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

Input& input() {
  static Input input;
  return input;
}

void Input::endFrame() {
  pointer_.wentDown = false;
  pointer_.wheel = 0;
  for (auto& touch : touches_) touch.moved = {}, touch.moving = false;
}

void Input::reset() { *this = {}; }

void Input::forgetTap() {
  click_.clear();
  last_.done();
}

// The hit test of a press. It first ends the editing of another field, which may change what is hit.
std::vector<Object*> Input::touch(Vec2 at) {
  const auto hit = hitAt(at);
  const auto* field = hit.empty() ? nullptr : hit.back()->exactly<InputField>();
  if (!edited_ || edited_.orNull() == field) return hit;
  edit(nullptr);
  return hitAt(at);
}

// Stops the lists below the pointer. True when one of them was visibly moving.
bool Input::stopLists(const std::vector<Object*>& hit) {
  scrolls_.clear();
  bool moved = false;
  for (auto* object = hit.empty() ? nullptr : hit.back(); object; object = object->parent().orNull())
    if (auto* scroll = object->exactly<Scroll>()) scrolls_.emplace_back(*scroll), moved |= scroll->halt();
  return moved;
}

void Input::pointerDown(Vec2 at) {
  setAt(at);
  downAt_ = at;
  pointer_.down = pointer_.wentDown = true;
  scrolling_ = nullptr;
  const bool isNew = last_.isOnNew(at);
  const auto hit = isNew && last_.isDouble() ? std::vector<Object*>() : touch(at);
  hover(hit);
  const bool stopsList = stopLists(hit);
  press_ = answering(hit, {Call::pressed, Call::released});
  click_ = answering(hit, {Call::clicked});
  drag_ = answering(hit, {Call::dragged});
  wantsDrags_ = !std::ranges::all_of(drag_, isObserver);
  clicksNothing_ = stopsList || (isNew && !last_.isSameAction(click_)) || last_.isRepeated(at, click_);
  if (clicksNothing_) {  // this tap may still drag
    click_.clear();
    if (!wantsDrags_) press_.clear();
  } else {
    List<Object> found = press_;
    found.insert(found.end(), click_.begin(), click_.end());
    std::erase_if(found, isObserver);  // these get every tap
    if (found.empty() && !hit.empty()) found.emplace_back(*hit.back());
    last_.begin(at, std::move(found));
  }
  delayPress();
  tellAll(press_, Call::pressed, pointer_);
}

// Delays the press of a slider or number field in a list, as the finger may be about to scroll the list.
void Input::delayPress() {
  const auto amount = std::ranges::find_if(press_, isNumberControl);
  const bool isInList = std::ranges::any_of(scrolls_, [](const auto& scroll) {
    return scroll->canMove({0, 1});
  });
  delayed_ = isInList && amount != press_.end() ? *amount : nullptr;
  if (!delayed_) return;
  std::erase(press_, delayed_);
  std::erase(drag_, delayed_);
  wantsDrags_ = false;
}

void Input::pressDelayed() {
  const auto amount = std::exchange(delayed_, nullptr);
  if (!amount->isVisible() || !isUsable(*amount)) return;  // it may have changed since the press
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
  if (delayed_ && all.length() > tapSlip && std::abs(all.x) >= std::abs(all.y)) pressDelayed();
  tellAll(drag_, Call::dragged, pointer_);
  if (wantsDrags_) return;
  if (scrolling_) return scrolling_->dragBy(way);
  if (all.length() <= tapSlip) return;
  delayed_ = nullptr;
  for (const auto& scroll : scrolls_)
    if (scroll && scroll->canMove(all)) {
      scrolling_ = scroll;
      click_.clear();
      return scroll->dragBy(all);
    }
}

void Input::pointerUp(Vec2 at) {
  pointerMoved(at);
  if (delayed_ && !clicksNothing_) pressDelayed();
  pointer_.down = false;
  if (!clicksNothing_) {
    last_.end();
    if (scrolling_ || (wantsDrags_ && (at - downAt_).length() > tapSlip)) last_.forget();  // it was no tap
  }
  if (scrolling_) scrolling_->letGo();
  scrolling_ = nullptr;
  tellAll(std::exchange(press_, {}), Call::released, pointer_);
  const auto hit = hitAt(at);
  const bool isStill = (at - downAt_).length() <= tapSlip;
  const auto now = answering(isStill ? hitAt(downAt_) : hit, {Call::clicked});
  for (const auto& object : std::exchange(click_, {}))
    if (object && std::find(now.begin(), now.end(), object) != now.end()) {
      if (!isObserver(object)) last_.done();
      tellAll({object}, Call::clicked, pointer_);
    }
  drag_.clear();
  hover(hit);
}

void Input::hover(const std::vector<Object*>& hit) {
  const auto now = answering(hit, {Call::entered, Call::exited});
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
    if (auto* scroll = object->exactly<Scroll>(); scroll && scroll->wheelBy(steps)) return last_.forget();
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
