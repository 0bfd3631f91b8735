#pragma once

#include "battle/battle_result.h"
#include "server/world.h"

namespace game::server {

// A battle that somebody asks the server to fight.
struct Challenge {
  std::string mode;
  XSONObject attacker, defender;
  BattleStakes stakes;  // what only the attacker's game knows; the server adds the rest
};

// What the world gives to somebody who attacks: the council's seat, cities, a throne, the king's equipment.
BattleBonuses bonusesOf(const World& world, const XSONObject& player);

// Fights it and gives the report. Nobody's army, stock or honour changes.
XSONObject fight(const World& world, Challenge challenge, engine::Random& chance);

}  // namespace game::server
