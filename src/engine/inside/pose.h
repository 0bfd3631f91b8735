#pragma once

#include "engine/maths.h"

namespace engine {

// Where something stands in space and where its own axes point, scale included.
struct Pose {
  Vec3 at;
  Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};

  Vec3 way(Vec3 v) const { return x * v.x + y * v.y + z * v.z; }
  Vec3 operator()(Vec3 p) const { return at + way(p); }
  friend Pose operator*(const Pose& outer, const Pose& inner) {
    return {outer(inner.at), outer.way(inner.x), outer.way(inner.y), outer.way(inner.z)};
  }
  Pose inverse() const;  // a flattened pose inverts only its place
};

// The pose of an object that is turned about x, then y, then z, in degrees.
Pose pose(Vec3 at, Vec3 turn, Vec3 scale);

Vec3 cross(Vec3 a, Vec3 b);
inline float dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

// The turn (three angles, each 0..360) and the scale of a pose.
Vec3 turnOf(const Pose& pose);
Vec3 scaleOf(const Pose& pose);
float wholeTurn(float degrees);  // the same angle as 0..360

}  // namespace engine
