#pragma once

#include <cstdint>
#include <string>

#include "data/xson_object.h"
#include "ui/rank_row.h"

namespace game {

// Rows of the rankings that the server sends, whatever one of them lacks; points and prizes are added by the
// list that shows them.
RankShown rankedPlayer(const XSONObject& row, int64_t place);
RankShown rankedBrotherhood(const XSONObject& row, int64_t place);
RankShown rankedNation(const std::string& code, int64_t place);

}  // namespace game
