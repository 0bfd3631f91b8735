#pragma once

#include "engine/control.h"

namespace engine {

// The ground that a building stands on: a rectangle around its middle, unturned. When two of visible objects
// begin or cease to share area, the components of both hear of it.
class Footprint : public Control {
 public:
  Vec2 half() const { return half_; }  // half its size
  void setFootprint(Vec2 size) { half_ = size * 0.5f; }

  void hidden() override;

 private:
  Vec2 half_;
};

// At each fixed step.
void findOverlaps();

}  // namespace engine
