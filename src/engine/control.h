#pragma once

#include "engine/component.h"
#include "engine/inside/painter.h"

namespace engine {

// Passed to `Control::draw`. An `Affine` converts units around some middle, y up, to the screen's.
struct Canvas {
  Painter& painter;
  Affine place;  // from units around the object's middle
  Affine world;  // from the scene's units
  float opacity = 1;
  Vec2 inside;         // the object's size less its margins
  Affine insidePlace;  // from units around the middle of that
};

// The base of the engine's own components, which can draw themselves and change over time.
class Control : public Component {
 public:
  virtual void draw(const Canvas&) {}
  // The size of the area around the object's middle in which the pointer hits this control, unless it is on
  // another one.
  virtual Vec2 reach() const { return object().size(); }
  // Called once a frame while visible, after all other calls and routines, with the scaled time since the
  // last frame.
  virtual void advance(double /*seconds*/) {}
};

}  // namespace engine
