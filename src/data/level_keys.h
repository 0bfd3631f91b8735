#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

#include "data/xson_object.h"

namespace game {

// Keys of settings that have a number for each palace level, "th3", and for each VIP level, "v2".
inline std::string palaceKey(int64_t lv) { return "th" + std::to_string(std::max<int64_t>(1, lv)); }
inline std::string vipKey(int64_t lv) { return "v" + std::to_string(std::max<int64_t>(1, lv)); }

// The sum of the settings for the palace level and for the VIP level.
inline int64_t sumForLevels(const XSONObject& settings, int64_t palaceLv, int64_t vipLv) {
  return settings[palaceKey(palaceLv)].n() + settings[vipKey(vipLv)].n();
}

}  // namespace game
