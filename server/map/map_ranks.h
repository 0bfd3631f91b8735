#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class World;

// The ranks of a battlefield: players, brotherhoods and nations by their scores.
XSONObject mapRanks(const World& world, const std::string& uaid);

}  // namespace game::server
