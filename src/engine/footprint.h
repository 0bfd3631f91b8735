#pragma once

#include "engine/control.h"

namespace engine {

// The ground that a building stands on: a rectangle around its middle, which never turns. When the grounds of
// two visible objects begin or cease to overlap, the components of both are told.
class Footprint : public Control {
 public:
  Vec2 half() const { return half_; }  // half its size
  void setFootprint(Vec2 size) { half_ = size * 0.5f; }

  void hidden() override;

 private:
  Vec2 half_;
};

// Called at each fixed step: finds out which grounds overlap now, and tells the components.
void findOverlaps();

}  // namespace engine
