#pragma once

#include "server/sample/make.h"

namespace game::server {

// The rooms that the lobby always has: two for the world, one for each nation, two wars of nations, a match.
std::vector<XSONObject> battlefieldRooms();

// A battlefield that nobody has entered.
XSONObject newBattlefield(const XSONObject& room);
// What a player has in a battlefield when he enters it.
XSONObject newBattlefieldPlayer();

}  // namespace game::server
