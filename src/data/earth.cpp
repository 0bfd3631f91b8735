#include "data/earth.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "data/durations.h"

namespace game {

float getDistance(int64_t latitude1, int64_t longitude1, int64_t latitude2, int64_t longitude2) {
  constexpr double radians = std::numbers::pi / 180, kilometresPerDegree = 60 * 1.1515 * 1.609344;
  const double from = double(latitude1) / 100 * radians, to = double(latitude2) / 100 * radians;
  const double between = double(longitude1 - longitude2) / 100 * radians;
  const double angle = std::sin(from) * std::sin(to) + std::cos(from) * std::cos(to) * std::cos(between);
  return float(std::acos(std::clamp(angle, -1.0, 1.0)) / radians * kilometresPerDegree);
}

Daylight getDaylight(float latitude, int64_t time) {
  constexpr double radians = std::numbers::pi / 180, tilt = 23.5, year = 365.25 * double(dayMs);
  constexpr int64_t spring = 79 * dayMs;  // 21 March 1970
  const double way = 2 * std::numbers::pi * double(time - spring) / year;
  const double declination = std::asin(std::sin(way) * std::sin(tilt * radians));
  const double angle = std::atan(std::tan(declination) * std::tan(double(latitude) * radians));
  const double half = angle / std::numbers::pi * 12 + 6;  // half of the day's length, in hours
  return {float(12 - half), float(12 + half)};
}

}  // namespace game
