#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class World;

// Who has won most on a battlefield of the world map: players, brotherhoods, nations.
XSONObject mapRanks(const World& world, const std::string& uaid);

}  // namespace game::server
