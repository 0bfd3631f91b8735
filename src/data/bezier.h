#pragma once

#include "engine/maths.h"

namespace game {

// A cubic curve from `p0` to `p3`. `p1` and `p2` are handles relative to their ends: the control points are
// `p0` + `p1` and `p3` + `p2`.
struct Bezier {
  engine::Vec3 p0, p1, p2, p3;

  // `t` is 0 at the start and 1 at the end; values beyond extrapolate the curve.
  engine::Vec3 GetPointAtTime(float t) const {
    const auto c = ((p0 + p1) - p0) * 3;
    const auto b = ((p3 + p2) - (p0 + p1)) * 3 - c;
    const auto a = ((p3 - p0) - c) - b;
    return p0 + ((a * (t * t * t) + b * (t * t)) + c * t);
  }
};

}  // namespace game
