#pragma once

#include "engine/control.h"

namespace engine {

// Shows a part of its one child, which it scrolls.
class Scroll : public Control {
 public:
  static constexpr int barGap = 6;  // units between the content and its bar
  static constexpr float wheelStep = 60;

  float scrollX() const;  // 0 left .. 1 right
  void setScrollX(double part);
  float scrollY() const;  // 0 bottom .. 1 top
  void setScrollY(double part);
  bool glide() const { return glide_; }  // whether it goes on moving after a drag
  void setGlide(bool glide) { glide_ = glide; }
  void setBar(bool bar) { hasBar_ = bar; }  // a scroll bar, while the content does not fit

  void scrollTo(const Object& row);  // as far as needed to show the row

  // Called for the player's finger and wheel. Ways are in screen units.
  bool canMove(Vec2 way) const;
  void dragBy(Vec2 way);
  void letGo();
  bool halt();              // stops gliding; true when it was visibly moving
  bool wheelBy(int steps);  // false when there is nothing to move

  // The offset of the content's upper left corner from the view's. Called by the layout, with the sizes of
  // both.
  Vec2 shift(Vec2 view, Vec2 content);

  void created() override;
  void shown() override { showBar(); }
  void hidden() override;  // goes back to the beginning
  void advance(double seconds) override;

 private:
  Vec2 moveBy(Vec2 way);  // returns how far it could move
  void showBar();

  Vec2 scrolled_;                           // how much of the content is past the left and the upper edge
  Vec2 overflow_;                           // how much larger the content is than the view
  std::optional<float> wantedX_, wantedY_;  // set, but not applied before the next layout
  Vec2 speed_, dragged_;
  bool glide_ = true, hasBar_ = false;
  Ref<Object> bar_;
};

// Shows and moves the position of a scroll view.
class ScrollBar : public Control {
 public:
  SCENE_MAYBE(Scroll, of);

  enum class Axis { x, y };
  void setAxis(Axis axis) { axis_ = axis; }
  void setKnob(const Sprite& sprite) { knob_ = sprite; }

  float value() const { return axis_ == Axis::x ? of->scrollX() : of->scrollY(); }
  void setValue(double value) { axis_ == Axis::x ? of->setScrollX(value) : of->setScrollY(value); }

  void pressed(Pointer pointer) override { dragged(pointer); }
  void dragged(Pointer pointer) override;
  void draw(const Canvas& canvas) override;
  Vec2 reach() const override;

 private:
  Axis axis_ = Axis::y;
  Sprite knob_;
};

bool readValue(std::string_view text, ScrollBar::Axis& axis);
template <>
inline constexpr std::string_view formOf<ScrollBar::Axis> = "x or y";

}  // namespace engine
