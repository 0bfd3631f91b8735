#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/inside/painter.h"

namespace engine {

// An upright rectangle, in window pixels with y down, or in a texture from 0 to 1.
struct Rect {
  float left, top, right, bottom;
  bool empty() const { return !(right > left && bottom > top); }
  Rect cut(const Rect& by) const {
    return {std::max(left, by.left), std::max(top, by.top), std::min(right, by.right),
            std::min(bottom, by.bottom)};
  }
};

Rect boundsOf(std::span<const Vec2> points);

// A corner of what is drawn: in window pixels, y down, and in the texture, 0..1.
struct Corner {
  Vec2 at, uv;
  Colour colour;
};
using Outline = std::vector<Corner>;

Corner between(const Corner& a, const Corner& b, float way);

// Keeps the side of a convex shape where `inside` is not negative.
template <class Side>
Outline cutShape(const Outline& shape, Side inside) {
  Outline kept;
  for (size_t k = 0; k < shape.size(); ++k) {
    const Corner &here = shape[k], &next = shape[(k + 1) % shape.size()];
    const float a = inside(here), b = inside(next);
    if (a >= 0) kept.push_back(here);
    if ((a > 0 && b < 0) || (a < 0 && b > 0)) kept.push_back(between(here, next, a / (a - b)));
  }
  return kept;
}
Outline cutShape(Outline shape, const Rect& to, Vec2 Corner::*where);

// The area that is left to draw on within nested clips, some of them turned.
class Clip {
 public:
  explicit Clip(const Rect& bounds) : bounds_(bounds) {}

  Clip within(std::array<Vec2, 4> corners) const;
  const Rect& bounds() const { return bounds_; }
  bool upright() const { return slants_.empty(); }
  Outline cut(Outline shape) const;

 private:
  Rect bounds_;
  std::vector<std::array<Vec2, 4>> slants_;  // the turned clips, all with the same winding
};

// The parts of a picture that are drawn at `fill`: convex shapes in the texture.
std::vector<std::vector<Vec2>> filledParts(float fill, FillWay way);

}  // namespace engine
