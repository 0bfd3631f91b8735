#include "engine/scroll.h"

#include "engine/clock.h"
#include "engine/image.h"
#include "engine/scene.h"
#include "engine/slider.h"

namespace engine {

COMPONENT(Scroll);
PROPERTIES(Scroll, {"scrollX", &Scroll::setScrollX}, {"scrollY", &Scroll::setScrollY},
           {"glide", &Scroll::setGlide}, {"bar", &Scroll::setBar});
COMPONENT(ScrollBar);
PROPERTIES(ScrollBar, {"axis", &ScrollBar::setAxis}, {"knob", &ScrollBar::setKnob});

namespace {

constexpr float slowing = 4;   // how fast gliding dies down
constexpr float slowest = 15;  // units a second: below this, gliding stops
constexpr float seen = 40;     // units a second: above this, the movement is visible

}  // namespace

void Scroll::created() {
  if (!hasBar_) return;
  bar_ = make("scrollbar", object());
  bar_->get<ScrollBar>()->of = *this;
  Box box = object().box();
  box.margins.right += int(bar_->box().width.units) + barGap;
  object().setBox(box);
}

void Scroll::hidden() {
  setScrollX(0);
  setScrollY(1);
}

void Scroll::showBar() {
  if (!bar_) return;
  layOut(object());
  bar_->show(overflow_.y > 0);
}

Vec2 Scroll::shift(Vec2 view, Vec2 content) {
  overflow_ = {std::max(0.0f, content.x - view.x), std::max(0.0f, content.y - view.y)};
  if (wantedX_) scrolled_.x = *std::exchange(wantedX_, {}) * overflow_.x;
  if (wantedY_) scrolled_.y = (1 - *std::exchange(wantedY_, {})) * overflow_.y;
  scrolled_ = {std::clamp(scrolled_.x, 0.0f, overflow_.x), std::clamp(scrolled_.y, 0.0f, overflow_.y)};
  return {-scrolled_.x, scrolled_.y};
}

float Scroll::scrollX() const {
  layOut(object());
  return overflow_.x > 0 ? scrolled_.x / overflow_.x : 0;
}
float Scroll::scrollY() const {
  layOut(object());
  return overflow_.y > 0 ? 1 - scrolled_.y / overflow_.y : 1;
}

void Scroll::setScrollX(double part) {
  halt();
  wantedX_ = ratio(part);
  layoutChanged();
}
void Scroll::setScrollY(double part) {
  halt();
  wantedY_ = ratio(part);
  layoutChanged();
}

void Scroll::scrollTo(const Object& row) {
  halt();
  const Vec3 at = row.position() - object().position();
  const Vec2 spare = (object().size() - row.size()) * 0.5f;
  // Of a row that is larger than the view, the upper left corner is shown.
  moveBy({at.x < -spare.x || spare.x < 0 ? -spare.x - at.x : std::min(0.0f, spare.x - at.x),
          at.y > spare.y || spare.y < 0 ? spare.y - at.y : std::max(0.0f, -spare.y - at.y)});
}

bool Scroll::canMove(Vec2 way) const {
  layOut(object());
  return std::abs(way.x) > std::abs(way.y) ? overflow_.x > 0 : overflow_.y > 0;
}

Vec2 Scroll::moveBy(Vec2 way) {
  const Vec2 to{std::clamp(scrolled_.x - way.x, 0.0f, overflow_.x),
                std::clamp(scrolled_.y + way.y, 0.0f, overflow_.y)};
  if (to == scrolled_) return {};
  const Vec2 from = std::exchange(scrolled_, to);
  layoutChanged();
  return {from.x - to.x, to.y - from.y};
}

void Scroll::dragBy(Vec2 way) { dragged_ = dragged_ + moveBy(way); }

bool Scroll::halt() { return std::exchange(speed_, {}).length() > seen; }

void Scroll::letGo() {
  dragged_ = {};
  if (!glide_) speed_ = {};
}

bool Scroll::wheelBy(int steps) {
  layOut(object());
  halt();
  const float way = float(steps) * wheelStep;
  moveBy(overflow_.y > 0 ? Vec2{0, -way} : Vec2{way, 0});
  return overflow_.x > 0 || overflow_.y > 0;
}

void Scroll::advance(double seconds) {
  showBar();
  if (seconds <= 0) return;
  if (pointer().down) {  // the speed of the finger, smoothed over a few frames
    speed_ = speed_ * 0.5f + std::exchange(dragged_, {}) * float(0.5 / seconds);
    return;
  }
  const auto passed = float(seconds);
  const Vec2 way = speed_.length() < slowest ? Vec2() : moveBy(speed_ * passed);
  speed_ = way * (std::exp(-slowing * passed) / passed);
}

bool readValue(std::string_view text, ScrollBar::Axis& axis) {
  if (text != "x" && text != "y") return false;
  axis = text == "x" ? ScrollBar::Axis::x : ScrollBar::Axis::y;
  return true;
}

Vec2 ScrollBar::reach() const { return reachWith(*this, knob_); }

void ScrollBar::dragged(Pointer pointer) {
  const Vec2 at = pointerOn(object(), pointer), size = object().size(), knob = knob_.size();
  setValue(axis_ == Axis::x ? valueOfKnob(at.x, size.x, knob.x) : valueOfKnob(at.y, size.y, knob.y));
}

void ScrollBar::draw(const Canvas& canvas) {
  const Vec2 size = object().size(), knob = knob_.size();
  const Vec2 at =
      axis_ == Axis::x ? Vec2{knobAt(value(), size.x, knob.x), 0} : Vec2{0, knobAt(value(), size.y, knob.y)};
  canvas.painter.picture(knob_, knob, canvas.place * Affine{1, 0, 0, 1, at.x, at.y}, {}, canvas.opacity);
}

}  // namespace engine
