#pragma once

#include <string>

#include "data/xson_object.h"
#include "engine/random.h"

namespace game::server {

class World;

// An army of the world map in a battle. `section` is its leader's section of the battlefield, with the
// bonuses from places.
struct MapArmy {
  std::string leader;
  XSONObject units, section{};
};

// The result of a battle on the world map: a report that uses the names of units, and what is left of both
// armies.
struct MapBattle {
  XSONObject report, attackers, defenders;
  bool won = false;
};
MapBattle fightOnMap(World& world, const MapArmy& attacker, const MapArmy& defender, engine::Random& chance);

// Adds a report to a human player's list, the newest first. The list is short, as every heartbeat sends all
// of it.
void keepMapReport(World& world, const std::string& uuid, const XSONObject& report);

}  // namespace game::server
