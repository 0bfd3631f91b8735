#pragma once

#include <cstdint>

#include "data/xson_object.h"

namespace game {

// What somebody's score in the battles for a city is worth when its window closes.
struct CityRewards {
  int64_t money = 0, material = 0, timeSand = 0, civilizationRes = 0, chests = 0;
};
// `settings` are the game's worldWarSettings.
CityRewards cityRewards(const XSONObject& settings, int64_t palaceLv, int64_t score);

}  // namespace game
