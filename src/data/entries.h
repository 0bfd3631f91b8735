#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "data/xson_object.h"

namespace game {

// Changes to numbers of a player's tree that belong together: paths and amounts, below 0 for what is paid. A
// path may occur twice.
//
//   {{"playerInfo.gem", -20}, {"playerInfo.rts.items.bomb1.own", 1}}
using Entries = std::vector<std::pair<std::string, int64_t>>;

// The entry with this path. Throws when there is none.
const Entries::value_type& entryOf(const Entries& entries, std::string_view path);

// Convert between entries and "reduceData", the record in which client and server tell each other what was
// spent. It covers gems, resources, honour, stamina, items of the world map with their cooldowns, units,
// materials and scrolls of the first level; all else is sent by heartbeat only. A cooldown is sent as the
// time when it ends, so `player` must contain that time before `reduceDataOf` is called.
BSONObject reduceDataOf(const Entries& entries, const XSONObject& player);
Entries entriesOf(const BSONObject& reduceData, const XSONObject& player);

}  // namespace game
