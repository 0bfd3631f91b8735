#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// Settings give prizes to ranges of places: "rank1Min", "rank1Max", "rank1Gem", then "rank2Min" and so on.
// Returns the number of the first range that contains `place`; `unlessThere` when none does.
int findRange(const XSONObject& control, const std::string& name, int last, int unlessThere, int64_t place);

// The prize for a rank, where `what` is "Gem" or "Coin". The last range also stands for all ranks beyond it.
int64_t getRankPrize(const XSONObject& control, int64_t rank, std::string_view what);

}  // namespace game
