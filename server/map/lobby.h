#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class Account;
class World;

// How players find and enter battlefields of the world map. They see those of the world, of their nation and
// of their wars, matches, and rooms that other players have founded.

// {arenaList [room], countdownArenas {"World" or nation: when it opens}}
XSONObject lobbyFor(const World& world, const Account& account);

// Enters a battlefield; refused when the player does not meet its conditions or lacks the fee. `order` is the
// key of the order that has booked the fee.
void enterRoom(World& world, const Account& account, const std::string& order, const std::string& uaid,
               const std::string& word);

// Moves the player to another battlefield of the same kind and returns its id: to that of the player
// `wanted`, if given, else to a new one if `isPaid`, else to any. The player's armies go home.
std::string rematch(World& world, Account& account, const std::string& from, const std::string& wanted,
                    bool isPaid);

// Opens a match founded by the player and returns its id. Its password is never sent to clients.
std::string createRoom(World& world, const Account& account, const std::string& order,
                       const XSONObject& wishes);

}  // namespace game::server
