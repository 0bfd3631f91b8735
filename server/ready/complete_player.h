#pragma once

#include "data/xson_object.h"

namespace game::server {

// Clients report their player's tree, but not all of it. From here follow the palace's level, how often its
// owner may attack, the room of his army on the world map, and that his strategies are in force. `buildings`
// is the table.
void completePlayer(const XSONObject& player, const XSONObject& buildings);

// A player's own game fights his first battle; the server hears of it by the count.
void honorFirstBattle(const XSONObject& player, int64_t battlesBefore);

void enforceStrategies(const XSONObject& player);

}  // namespace game::server
