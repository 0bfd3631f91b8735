#pragma once

#include "server/world/make.h"

namespace game::server {

// The rooms of the lobby: one for the world, one for each nation, a war, a match, and two brotherhoods.
std::vector<XSONObject> arenaRooms(const XSONObject& oneBadge, const XSONObject& otherBadge);

// An arena that nobody has entered; `locations` are the places of the map.
XSONObject newArena(const XSONObject& room, const XSONObject& locations);
// What a player has in an arena when he enters it.
XSONObject newArenaPlayer(const XSONObject& locations);

}  // namespace game::server
