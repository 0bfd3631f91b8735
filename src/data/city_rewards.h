#pragma once

#include <cstdint>

#include "data/xson_object.h"

namespace game {

// What a player gets for their score in the battles for a city of the world war, when its attack window
// closes.
struct CityRewards {
  int64_t money = 0, material = 0, timeSand = 0, civilizationRes = 0, chests = 0;
};
// `settings` are the game's worldWarSettings.
CityRewards cityRewards(const XSONObject& settings, int64_t palaceLv, int64_t score);

}  // namespace game
