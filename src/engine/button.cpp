#include "engine/button.h"

#include "engine/image.h"
#include "engine/inside/hit.h"
#include "engine/text.h"

namespace engine {

COMPONENT(Button);
PROPERTIES(Button, {"usable", &Button::setUsable});

Button::Button() {
  if (const auto text = maybe<Text>()) text->setAlign(Align::centre);
}

void Button::setUsable(bool usable) {
  usable_ = usable;
  if (!usable) shade(1);
}

void Button::press() {
  if (usable_) tell(object(), Call::pressed, engine::pointer());
}

void Button::release() { tell(object(), Call::released, engine::pointer()); }

void Button::click() {
  if (usable_) tell(object(), Call::clicked, engine::pointer());
}

void Button::pressed(Pointer) { shade(0.8f); }
void Button::released(Pointer) { shade(1); }
Vec2 Button::reach() const {
  constexpr float finger = 60;  // units: smallest side of the area that reacts to a finger
  const Vec2 size = object().size();
  return {std::max(size.x, finger), std::max(size.y, finger)};
}

void Button::shade(float shade) {
  if (const auto image = maybe<Image>()) image->setShade(shade);
}

}  // namespace engine
