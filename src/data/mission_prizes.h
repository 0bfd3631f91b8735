#pragma once

#include <cstdint>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// The factor for a mission's prizes, from 1 to 3. `funcNum` counts how often the council has started the
// mission: the prizes grow until the fifth time.
float getMissionRewardRatio(int64_t funcNum);

// The prize for a place, counted from 1, when a mission ends; 0 for places without a prize. `mission` is
// "PLAYER", "BROTHERHOOD" or "NATION", `constants` is gameSettings.constControl.
int64_t getMissionPrize(const XSONObject& constants, std::string_view mission, int place, int64_t funcNum);

}  // namespace game
