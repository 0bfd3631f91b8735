#pragma once

#include "engine/component.h"
#include "engine/painter.h"

namespace engine {

// Where a control draws: `place` leads from its object's own units, counted from the middle, to the screen,
// `world` from the scene's.
struct Canvas {
  Painter& painter;
  Affine place;
  Affine world;
  float opacity = 1;
};

// A component of the engine's own: it draws itself and may move by itself.
class Control : public Component {
 public:
  virtual void draw(const Canvas&) {}
  // Once a frame while visible, after all calls and routines; seconds of scaled time since the last frame.
  virtual void advance(double /*seconds*/) {}
};

}  // namespace engine
