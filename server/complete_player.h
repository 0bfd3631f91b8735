#pragma once

#include "data/xson_object.h"

namespace game::server {

// Clients report their buildings, but not all that these give: the palace's level, how often its owner may
// attack, and the room of his army on the world map follow from here. `table` is "Buildings".
void followBuildings(const XSONObject& player, const XSONObject& table);

}  // namespace game::server
