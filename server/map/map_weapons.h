#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class Account;
class World;

// Weapons of the world map: a place gives one to its owner from time to time, and each weakens the armies in
// an enemy's place. `order` is the key under which the player has booked it.
XSONObject drawWeapon(World& world, Account& account, const std::string& uaid, const std::string& city);
void strike(World& world, Account& account, const std::string& order, const std::string& uaid,
            const std::string& city, const std::string& weapon);

}  // namespace game::server
