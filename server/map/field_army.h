#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class World;

// Armies on the world map: {unit name: {own, unitPhase, ...}}.

std::string unitTypeOf(const std::string& unit);  // refused for what is no unit

// An army as a client tells it, with nothing but what units have. `units` are a new player's.
XSONObject plainArmy(const XSONObject& told, const XSONObject& units);

// Refuses an army that ten of the player's camps could not hold. It may be larger than what the server's copy
// of him has, as his own game books first.
void checkFromCamp(const XSONObject& army, int64_t maxPopulation);

int64_t menIn(const XSONObject& army);  // none in no node

// Adds an army to what stands in a place, or takes it away.
void mergeArmy(XSONObject deployed, const XSONObject& army, int sign);

// Somebody as he fights there: with this army, and the strength of his units at home.
XSONObject fighterWith(World& world, const std::string& uuid, const XSONObject& army);

// The men of computer players.
XSONObject spearmen(int64_t count);

// What is left of an army whose types lost so many; `lost` tells it by the army's own names.
XSONObject survivors(const XSONObject& army, const XSONObject& losses, XSONObject lost);

}  // namespace game::server
