#pragma once

#include <cstdint>
#include <string>

#include "data/xson_object.h"
#include "ui/rank_row.h"

namespace game {

// Convert a row of a ranking from the server to what `RankRow` shows, whatever members the row lacks. The
// list that shows them adds points and prizes.
RankShown rankedPlayer(const XSONObject& row, int64_t place);
RankShown rankedBrotherhood(const XSONObject& row, int64_t place);
RankShown rankedNation(const std::string& code, int64_t place);

}  // namespace game
