#pragma once

#include "data/xson_object.h"

namespace game::server {

class Account;
class World;

// Soldiers of the world map go home by a hidden message, as many as find a bed in the camp. Gives the others.
XSONObject sendHome(World& world, Account& account, const XSONObject& army);

}  // namespace game::server
