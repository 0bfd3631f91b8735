#pragma once

#include "battle/battle_result.h"
#include "server/world.h"

namespace game::server {

// A battle that the server is asked to fight.
struct Challenge {
  std::string mode;
  XSONObject attacker, defender;
  BattleStakes stakes;  // what only the attacker's client knows; the server adds the rest
};

// An attacker's bonuses from the council, cities, thrones and the king's equipment. `player` may be a record
// for opponents, which lacks most of the player's tree.
BattleBonuses bonusesOf(const World& world, const XSONObject& player);

// Fights the battle and returns its report. Changes no army, stock or honour.
XSONObject fight(const World& world, Challenge challenge, engine::Random& chance);

}  // namespace game::server
