#pragma once

#include "data/xson_object.h"

namespace game::server {

// Whether a city can have these buildings: levels of the table, and no more of a kind than the last palace
// allows, or than stood there before: who built more before the tables changed builds on.
bool canStand(const XSONObject& buildings, const XSONObject& before, const XSONObject& table);

// Clients report their player's tree, but not all of it. From here follow the palace's level, what all
// buildings give, such as room in the stores and the camp, and that his strategies are in force. `buildings`
// is the table.
void completePlayer(const XSONObject& player, const XSONObject& buildings);

// A player's own game fights his first battle; the server hears of it by the count.
void honorFirstBattle(const XSONObject& player, int64_t battlesBefore);

void enforceStrategies(const XSONObject& player);

}  // namespace game::server
