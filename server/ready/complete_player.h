#pragma once

#include "data/xson_object.h"

namespace game::server {

// Whether a client may report these buildings: their levels exist in the table, and there are no more of a
// kind than the highest palace allows. More are accepted if they stood there before, as the tables may have
// changed since.
bool areBuildingsAllowed(const XSONObject& buildings, const XSONObject& before, const XSONObject& table);

// Sets what clients do not report: the palace's level, what buildings give, such as room in the stores and
// the camp, and that strategies are in force. `buildings` is the static table.
void completePlayer(const XSONObject& player, const XSONObject& buildings);

// Adds the honour of a player's first battle. The client fights that one itself; the server notices it by the
// count of battles.
void addFirstBattleHonour(const XSONObject& player, int64_t battlesBefore);

void enforceStrategies(const XSONObject& player);

}  // namespace game::server
