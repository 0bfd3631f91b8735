#include "engine/slider.h"

#include "engine/image.h"
#include "engine/inside/seen.h"

namespace engine {

COMPONENT(Slider);
PROPERTIES(Slider, {"value", &Slider::setValue}, {"usable", &Slider::setUsable}, {"knob", &Slider::setKnob},
           {"bar", &Slider::setBar}, {"change"});

float knobAt(float value, float length, float knob) { return (value - 0.5f) * std::max(0.0f, length - knob); }
float valueOfKnob(float at, float length, float knob) {
  return length > knob ? ratio(at / (length - knob) + 0.5f) : 0;
}

Vec2 pointerOn(const Object& object, const Pointer& pointer) {
  for (const auto& seen : seenObjects())
    if (seen.object == &object) return inUnitsOf(seen.place, {pointer.at.x, pointer.at.y}).value_or(Vec2{});
  return {};
}

Vec2 reachWith(const Control& control, const Sprite& knob) {
  const Vec2 size = control.object().size();
  return {std::max(size.x, knob.size().x), std::max(size.y, knob.size().y)};
}

Vec2 Slider::reach() const { return reachWith(*this, knob_); }

void Slider::moveTo(double value) {
  const float before = value_;
  setValue(value);
  if (value_ != before) object().fire("change");
}

double Slider::valueAt(const Pointer& pointer) const {
  return valueOfKnob(pointerOn(object(), pointer).x, object().size().x, knob_.size().x);
}

void Slider::draw(const Canvas& canvas) {
  const Vec2 size = object().size();
  const float at = knobAt(value_, size.x, knob_.size().x);
  const auto moved = [&](float x) { return canvas.place * Affine{1, 0, 0, 1, x, 0}; };
  const auto back = maybe<Image>();
  const PictureLook look{.tint = back ? back->drawnTint() : Colour{}};
  if (value_ > 0 && !bar_.empty())
    canvas.painter.picture(bar_, {size.x / 2 + at, size.y}, moved((at - size.x / 2) / 2), look,
                           canvas.opacity);
  canvas.painter.picture(knob_, knob_.size(), moved(at), look, canvas.opacity);
}

}  // namespace engine
