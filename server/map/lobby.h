#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class Account;
class World;

// How players come upon the battlefields of the world map: each sees the world's, his nation's, those of the
// wars that he is in, matches, and what others have founded for their friends.

// {arenaList [room], countdownArenas {"World" or nation: when it opens}}
XSONObject lobbyFor(const World& world, const Account& account);

// What joining asks of the player is refused to him who has not got it. `order` is the key under which he has
// booked the fee.
void enterRoom(World& world, const Account& account, const std::string& order, const std::string& uaid,
               const std::string& word);

// Another battlefield of the same kind, a new one for who has paid for that, or that where somebody is; the
// player's armies go home. Gives its id.
std::string rematch(World& world, Account& account, const std::string& from, const std::string& wanted,
                    bool isPaid);

// A match of the player's own. The word that opens it stays here. Gives its id.
std::string foundRoom(World& world, const Account& account, const std::string& order,
                      const XSONObject& wishes);

}  // namespace game::server
