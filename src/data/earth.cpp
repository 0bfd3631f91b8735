#include "data/earth.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace game {

float getDistance(int64_t latitude1, int64_t longitude1, int64_t latitude2, int64_t longitude2) {
  constexpr double radians = std::numbers::pi / 180, kilometresPerDegree = 60 * 1.1515 * 1.609344;
  const double from = double(latitude1) / 100 * radians, to = double(latitude2) / 100 * radians;
  const double between = double(longitude1 - longitude2) / 100 * radians;
  const double angle = std::sin(from) * std::sin(to) + std::cos(from) * std::cos(to) * std::cos(between);
  return float(std::acos(std::clamp(angle, -1.0, 1.0)) / radians * kilometresPerDegree);
}

}  // namespace game
