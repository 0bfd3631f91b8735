#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "data/xson_object.h"

namespace game {

// Numbers of a player's tree that change together, by their paths; what is paid stands below 0. One may stand
// twice.
//
//   {{"playerInfo.gem", -20}, {"playerInfo.rts.items.bomb1.own", 1}}
using Entries = std::vector<std::pair<std::string, int64_t>>;

// The one with this path. Throws when there is none.
const Entries::value_type& entryOf(const Entries& entries, std::string_view path);

// The same as client and server tell it each other, in "reduceData": what was spent. That record knows gems,
// resources, honour, stamina, items of the world map with their cooldowns, units, materials and scrolls of
// the first level; all else goes by heartbeat alone. A cooldown is told as the time when it ends, so the tree
// must hold it by then.
BSONObject reduceDataOf(const Entries& entries, const XSONObject& player);
Entries entriesOf(const BSONObject& reduceData, const XSONObject& player);

}  // namespace game
