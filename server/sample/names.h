#pragma once

#include "data/name_lists.h"
#include "data/strategies.h"

namespace game::server {

// More names that the world's tables use, as clients get them.
inline const Names unitTypes(unitTypeNames.begin(), unitTypeNames.end());
inline const Names strategyNames(game::strategyNames.begin(), game::strategyNames.end());
inline const Names skillNames(game::skillNames.begin(), game::skillNames.end());
inline const Names attributes(unitAttributeNames.begin(), unitAttributeNames.end());

constexpr int palaceLevels = 10, barrackLevels = 22, vipLevels = 10;

}  // namespace game::server
