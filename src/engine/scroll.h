#pragma once

#include "engine/control.h"

namespace engine {

// A window onto its one child, which it moves.
class Scroll : public Control {
 public:
  static constexpr int besideBar = 6;  // units between the content and its bar
  static constexpr float wheelStep = 60;

  float scrollX() const;  // 0 left .. 1 right
  void setScrollX(double part);
  float scrollY() const;  // 0 bottom .. 1 top
  void setScrollY(double part);
  bool glide() const { return glide_; }  // whether it goes on after it is let go
  void setGlide(bool glide) { glide_ = glide; }
  void setBar(bool bar) { hasBar_ = bar; }  // beside the content, while that does not fit

  void scrollTo(const Object& row);  // as far as it takes to have it in sight

  // The person's hand, in screen units.
  bool canMove(Vec2 way) const;
  void dragBy(Vec2 way);
  void letGo();
  bool halt();              // whether one saw it move
  bool wheelBy(int steps);  // false when there is nothing to move

  // Where the content's upper left corner stands from that of the view; asked whenever these are laid out.
  Vec2 shift(Vec2 view, Vec2 content);

  void created() override;
  void shown() override { showBar(); }
  void hidden() override;  // the next time it begins at its start
  void advance(double seconds) override;

 private:
  Vec2 moveBy(Vec2 way);  // as far as it could
  void showBar();

  Vec2 hidden_;                             // how much of the content is past the left and the upper edge
  Vec2 spare_;                              // how much is outside in all
  std::optional<float> wantedX_, wantedY_;  // set, until the next layout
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
