#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class World;

// Armies on the world map: {unit name: {own, unitPhase, ...}}.

std::string unitTypeOf(const std::string& unit);  // refused for an unknown unit

// Copies an army that a client has sent, but only members that units have. `units` are a new player's.
XSONObject cleanedArmy(const XSONObject& told, const XSONObject& units);

// Refuses an army that would not fit into ten of the player's camps. It may be larger than in the server's
// copy of the player's tree, as the client books first.
void checkArmySize(const XSONObject& army, int64_t maxPopulation);

int64_t menIn(const XSONObject& army);  // number of soldiers; 0 for no node

// Adds an army to the one in a place (`sign` +1), or subtracts it (-1).
void mergeArmy(XSONObject deployed, const XSONObject& army, int sign);

// A player's record for a battle on the map: with this army, and units as strong as those at home.
XSONObject fighterWith(World& world, const std::string& uuid, const XSONObject& army);

// An army of spearmen, as computer players have on the map.
XSONObject spearmen(int64_t count);

// The rest of an army after `losses` by unit type; `lost` gets the losses by the names of its units.
XSONObject survivors(const XSONObject& army, const XSONObject& losses, XSONObject lost);

}  // namespace game::server
