#pragma once

#include "server/sample/make.h"

namespace game::server {

// The rooms of the lobby: two for the world, one for each nation, two wars of nations, a match, and a war of
// brotherhoods.
std::vector<XSONObject> battlefieldRooms(const XSONObject& oneBadge, const XSONObject& otherBadge);

// A battlefield that nobody has entered.
XSONObject newBattlefield(const XSONObject& room);
// What a player has in a battlefield when he enters it.
XSONObject newBattlefieldPlayer();

}  // namespace game::server
