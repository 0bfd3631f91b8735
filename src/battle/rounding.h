#pragma once
#include <cmath>
#include <cstdint>
#include <limits>
namespace game {
inline int64_t saturated(double x) {
  if (std::isnan(x)) return 0;
  if (x >= 0x1p63) return std::numeric_limits<int64_t>::max();
  if (x < -0x1p63) return std::numeric_limits<int64_t>::min();
  return int64_t(x);
}
inline int64_t rounded(double x) { return saturated(std::nearbyint(x)); }
inline int64_t truncated(double x) { return saturated(x); }
}  // namespace game
