#include "engine/inside/pose.h"

#include <numbers>

namespace engine {
namespace {

constexpr float degree = std::numbers::pi_v<float> / 180;

// Exact at quarter turns, so that upright pictures stay upright.
float sine(float degrees) {
  const float whole = wholeTurn(degrees);
  if (whole == 0 || whole == 180) return 0;
  if (whole == 90) return 1;
  if (whole == 270) return -1;
  return std::sin(whole * degree);
}
float cosine(float degrees) { return sine(degrees + 90); }

}  // namespace

Vec3 cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

float wholeTurn(float degrees) {
  if (!std::isfinite(degrees)) return 0;
  const float rest = std::fmod(degrees, 360.0f);
  return rest < 0 ? (rest + 360 == 360 ? 0 : rest + 360) : rest;
}

Pose pose(Vec3 at, Vec3 turn, Vec3 scale) {
  if (turn.x == 0 && turn.y == 0 && turn.z == 0)
    return {at, {scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}};
  const float sx = sine(turn.x), cx = cosine(turn.x), sy = sine(turn.y), cy = cosine(turn.y),
              sz = sine(turn.z), cz = cosine(turn.z);
  return {at, Vec3{cz * cy, sz * cy, -sy} * scale.x,
          Vec3{cz * sy * sx - sz * cx, sz * sy * sx + cz * cx, cy * sx} * scale.y,
          Vec3{cz * sy * cx + sz * sx, sz * sy * cx - cz * sx, cy * cx} * scale.z};
}

Pose Pose::inverse() const {
  const Vec3 a = cross(y, z), b = cross(z, x), c = cross(x, y);
  const float volume = dot(x, a);
  if (std::abs(volume) < 1e-12f) return {at * -1};
  const float by = 1 / volume;
  Pose back{{}, Vec3{a.x, b.x, c.x} * by, Vec3{a.y, b.y, c.y} * by, Vec3{a.z, b.z, c.z} * by};
  back.at = back.way(at) * -1;
  return back;
}

Vec3 scaleOf(const Pose& pose) {
  const float mirrored = dot(pose.x, cross(pose.y, pose.z)) < 0 ? -1.0f : 1.0f;
  return {pose.x.length() * mirrored, pose.y.length(), pose.z.length()};
}

Vec3 turnOf(const Pose& pose) {
  const Vec3 scale = scaleOf(pose);
  const Vec3 x = pose.x.unit() * (scale.x < 0 ? -1.0f : 1.0f), y = pose.y.unit(), z = pose.z.unit();
  const float aboutY = std::asin(std::clamp(-x.z, -1.0f, 1.0f));
  float aboutX = 0, aboutZ = 0;
  if (std::abs(x.z) < 0.999999f) {
    aboutX = std::atan2(y.z, z.z);
    aboutZ = std::atan2(x.y, x.x);
  } else {
    aboutZ = std::atan2(-y.x, y.y);
  }
  return {wholeTurn(aboutX / degree), wholeTurn(aboutY / degree), wholeTurn(aboutZ / degree)};
}

}  // namespace engine
