#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A ratio from outside: not-a-number is 0, the rest is limited to 0..1.
inline float ratio(double value) { return std::isnan(value) ? 0.0f : float(std::clamp(value, 0.0, 1.0)); }

// A place or a direction: x right, y up, z depth. Two are equal when closer than 0.00001.
struct Vec3 {
  float x = 0, y = 0, z = 0;

  friend Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend Vec3 operator*(Vec3 a, float by) { return {a.x * by, a.y * by, a.z * by}; }
  friend bool operator==(Vec3 a, Vec3 b) { return (a - b).length() < 0.00001f; }
  float length() const { return std::sqrt(x * x + y * y + z * z); }
  Vec3 unit() const { return length() > 0.00001f ? *this * (1 / length()) : Vec3{}; }
};

struct Vec2 {
  float x = 0, y = 0;

  friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend Vec2 operator*(Vec2 a, float by) { return {a.x * by, a.y * by}; }
  friend bool operator==(Vec2 a, Vec2 b) { return (a - b).length() < 0.00001f; }
  float length() const { return std::hypot(x, y); }
};

// Channels from 0 to 1.
struct Colour {
  float r = 1, g = 1, b = 1, a = 1;

  friend bool operator==(const Colour&, const Colour&) = default;
  friend Colour operator*(Colour c, Colour d) { return {c.r * d.r, c.g * d.g, c.b * d.b, c.a * d.a}; }
};

inline Colour limited(Colour c) { return {ratio(c.r), ratio(c.g), ratio(c.b), ratio(c.a)}; }

// "#RRGGBB", "#RRGGBBAA" or four numbers with spaces between.
std::optional<Colour> readColour(std::string_view text);

float lerp(float from, float to, double ratio);  // the ratio is limited to 0..1
Vec3 lerp(Vec3 from, Vec3 to, double ratio);
Colour lerp(Colour from, Colour to, double ratio);

// Smooth noise over the plane, 0..1; the same in every run.
float noise(float x, float y);

}  // namespace engine
