#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// Settings give prizes to ranges of places: "rank1Min", "rank1Max", "rank1Gem", then "rank2Min" and so on.
// The number of the first that holds this place.
int findRange(const XSONObject& control, const std::string& name, int last, int unlessThere, int64_t place);

// So much of "Gem" or "Coin"; the last range also stands for all places beyond.
int64_t getRankPrize(const XSONObject& control, int64_t rank, std::string_view what);

}  // namespace game
