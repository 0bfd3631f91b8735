#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

#include "data/xson_object.h"

namespace game {

// Many settings name a number for each level of the palace, "th3", and of the VIP, "v2".
inline std::string palaceKey(int64_t lv) { return "th" + std::to_string(std::max<int64_t>(1, lv)); }
inline std::string vipKey(int64_t lv) { return "v" + std::to_string(std::max<int64_t>(1, lv)); }

// What both levels together give.
inline int64_t byLevels(const XSONObject& settings, int64_t palaceLv, int64_t vipLv) {
  return settings[palaceKey(palaceLv)].n() + settings[vipKey(vipLv)].n();
}

}  // namespace game
