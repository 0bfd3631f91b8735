#pragma once

#include "server/sample/make.h"

namespace game::server {

// The rooms that the lobby always has: two for the world, one for each nation, two wars of nations, a match.
std::vector<XSONObject> battlefieldRooms();

// A battlefield that nobody has entered.
XSONObject newBattlefield(const XSONObject& room);
// A player's section of a battlefield when the player joins it.
XSONObject newBattlefieldPlayer();

}  // namespace game::server
