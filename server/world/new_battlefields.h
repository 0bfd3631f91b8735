#pragma once

#include "server/world/make.h"

namespace game::server {

// The rooms of the lobby: one for the world, one for each nation, a war, a match, and two brotherhoods.
std::vector<XSONObject> battlefieldRooms(const XSONObject& oneBadge, const XSONObject& otherBadge);

// A battlefield that nobody has entered; `locations` are the places of the map.
XSONObject newBattlefield(const XSONObject& room, const XSONObject& locations);
// What a player has in a battlefield when he enters it.
XSONObject newBattlefieldPlayer(const XSONObject& locations);

}  // namespace game::server
