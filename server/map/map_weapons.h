#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class Account;
class World;

// Weapons of the world map: some places give one to their owner from time to time, and each weakens the
// armies in an enemy's place. `order` is the key of the order that has booked the weapon.
XSONObject drawWeapon(World& world, Account& account, const std::string& uaid, const std::string& city);
void strike(World& world, Account& account, const std::string& order, const std::string& uaid,
            const std::string& city, const std::string& weapon);

}  // namespace game::server
