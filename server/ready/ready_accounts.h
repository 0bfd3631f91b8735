#pragma once

#include "data/xson_object.h"

namespace game::server {

class Account;
class World;

// Accounts that every world has, for people and tests who want to see the game from its middle or its end:
// settler with a small city, captain with a palace of level 5 and an officer's rank, and emperor, who owns
// everything once.
void createReadyAccounts(World& world);

// Parts of `createReadyAccounts`, each in a file of its own.
void addBelongings(const World& world,
                   const XSONObject& player);  // something of everything that can be owned
void fillBrotherhood(World& world,
                     XSONObject brotherhood);     // what its members have donated, borrowed and fought
void remember(World& world, Account& account);    // battles of every kind
void addLetters(World& world, Account& account);  // letters of every kind
void campaign(World& world, Account& account);    // armies and battles on the world map

}  // namespace game::server
