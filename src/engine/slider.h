#pragma once

#include "engine/control.h"

namespace engine {

// Chooses a part of a whole by dragging a knob from left to right.
class Slider : public Control {
 public:
  float value() const { return value_; }  // 0..1
  void setValue(double value) { value_ = ratio(value); }
  void moveTo(double value);  // as the person's hand: fires `change` when it differs

  bool usable() const { return usable_; }
  void setUsable(bool usable) { usable_ = usable; }
  void setKnob(const Sprite& sprite) { knob_ = sprite; }
  void setBar(const Sprite& sprite) { bar_ = sprite; }  // fills the part up to the knob

  void pressed(Pointer pointer) override { moveTo(valueAt(pointer)); }
  void dragged(Pointer pointer) override { moveTo(valueAt(pointer)); }
  void draw(const Canvas& canvas) override;
  Vec2 reach() const override;

 private:
  double valueAt(const Pointer& pointer) const;

  float value_ = 0;
  bool usable_ = true;
  Sprite knob_, bar_;
};

// Where a knob of that size stands, from the middle of a way of that length.
float knobAt(float value, float length, float knob);
float valueOfKnob(float at, float length, float knob);
// A thin bar is caught as far as its knob goes.
Vec2 reachWith(const Control& control, const Sprite& knob);
// The point of the screen in units around the object's middle.
Vec2 pointerOn(const Object& object, const Pointer& pointer);

}  // namespace engine
