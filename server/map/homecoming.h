#pragma once

#include "data/xson_object.h"

namespace game::server {

class Account;
class World;

// Sends soldiers home from the world map by a hidden message, as many as there are beds for in the camp.
// Returns the others.
XSONObject sendHome(World& world, Account& account, const XSONObject& army);

}  // namespace game::server
