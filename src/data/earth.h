#pragma once

#include <cstdint>

namespace game {

// The distance between two places on earth in kilometres; coordinates are in hundredths of a degree.
float getDistance(int64_t latitude1, int64_t longitude1, int64_t latitude2, int64_t longitude2);

// When the sun rises and sets at a latitude in degrees, in hours of the day there.
struct Daylight {
  float sunRise, sunSet;
};
Daylight getDaylight(float latitude, int64_t time);  // milliseconds since 1970

}  // namespace game
