#pragma once

#include "engine/control.h"

namespace engine {

// Chooses a part of a whole by dragging a knob from left to right.
class Slider : public Control {
 public:
  float value() const { return value_; }  // 0..1
  void setValue(double value) { value_ = ratio(value); }
  void moveTo(double value);  // as if the player moved it: fires `change` when the value differs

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

// Convert between a value (0..1) and the place of the knob's middle, counted from the middle of a bar of that
// `length`.
float knobAt(float value, float length, float knob);
float valueOfKnob(float at, float length, float knob);
// The area that reacts to the pointer: at least as large as the knob, as the bar may be thinner.
Vec2 reachWith(const Control& control, const Sprite& knob);
// The pointer's position in the object's own units, from its middle.
Vec2 pointerOn(const Object& object, const Pointer& pointer);

}  // namespace engine
