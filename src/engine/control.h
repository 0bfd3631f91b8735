#pragma once

#include "engine/component.h"
#include "engine/inside/painter.h"

namespace engine {

// Where a control draws. Places lead from units counted from a middle, y up, to the screen.
struct Canvas {
  Painter& painter;
  Affine place;  // from the object's middle
  Affine world;  // from the scene's
  float opacity = 1;
  Vec2 inside;  // the object's size less its margins, and the middle of that
  Affine insidePlace;
};

// A component of the engine's own: it draws itself and may move by itself.
class Control : public Component {
 public:
  virtual void draw(const Canvas&) {}
  // Around its middle the pointer finds it, unless it is on another control itself.
  virtual Vec2 reach() const { return object().size(); }
  // Once a frame while visible, after all calls and routines; seconds of scaled time since the last frame.
  virtual void advance(double /*seconds*/) {}
};

}  // namespace engine
