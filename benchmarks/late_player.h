#pragma once

#include "data/xson_object.h"

namespace bench {

// The tree of a late player, who has played through everything: 1,300 tasks, 120 battle reports, full tables.
// About 3 MB of text. The same at each call.
game::XSONObject latePlayer();

int nodesIn(const game::XSONObject& tree);

}  // namespace bench
