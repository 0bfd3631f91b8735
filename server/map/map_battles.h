#pragma once

#include <string>

#include "data/xson_object.h"
#include "engine/random.h"

namespace game::server {

class World;

// An army of the world map as it goes into battle. What its leader's places give him there, his section says.
struct MapArmy {
  std::string leader;
  XSONObject units, section{};
};

// A battle of the world map, told by the names of the units, and who is left of both armies.
struct MapBattle {
  XSONObject report, attackers, defenders;
  bool won = false;
};
MapBattle fightOnMap(World& world, const MapArmy& attacker, const MapArmy& defender, engine::Random& chance);

// What a person reads of it, the newest first. Only so many are kept, as each heartbeat brings them all.
void keepMapReport(World& world, const std::string& uuid, const XSONObject& report);

}  // namespace game::server
