#pragma once

#include <cstdint>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// Missions pay more each time that the council starts them anew; `funcNum` counts the runs.
float getMissionRewardRatio(int64_t funcNum);

// What a place, counted from 1, wins when a mission ends; 0 beyond the last that wins. `mission` is "PLAYER",
// "BROTHERHOOD" or "NATION", `constants` the settings' constControl.
int64_t getMissionPrize(const XSONObject& constants, std::string_view mission, int place, int64_t funcNum);

}  // namespace game
