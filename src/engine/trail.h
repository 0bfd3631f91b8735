#pragma once

#include <deque>

#include "engine/control.h"

namespace engine {

// Draws where its object has been in its parent in the last seconds, as a band that thins out.
class Trail : public Control {
 public:
  void setLife(float seconds) { life_ = seconds; }
  void setThickness(float units) { thickness_ = units; }
  void setColour(Colour colour) { colour_ = colour; }

  void hidden() override { way_.clear(); }
  void advance(double seconds) override;
  void draw(const Canvas& canvas) override;

 private:
  struct Point {
    Vec2 at;
    float age;
  };
  std::deque<Point> way_;  // the newest first
  float life_ = 1, thickness_ = 6;
  Colour colour_;
};

}  // namespace engine
