#pragma once

#include <string>

#include "server/sample/make.h"

namespace game::server {

// The data that differs from one new player to the next.
struct Newcomer {
  std::string uuid = {}, username, nation;
  bool isAuto = false;
  int latitude = 0, longitude = 0;  // hundredths of a degree
  int64_t now = 0;
};

// The sections of a new player's own tree; `World::wholeTree` adds those that all players share. `tables` are
// the static ones, `settings` the game's.
XSONObject newPlayer(const Newcomer& who, const XSONObject& tables, const XSONObject& settings);
XSONObject playerWithoutCity(const Newcomer& who, const XSONObject& tables, const XSONObject& settings);

// Sets buildings of a kind on free ground, finished at this level, with all that their levels bring.
void build(XSONObject player, const XSONObject& tables, std::string_view kind, int count, int level);

// Builds a city for a palace of this level: as many buildings of each kind as it allows, at the same level.
void buildCity(const XSONObject& player, const XSONObject& tables, int palaceLevel, int barrackLevel);

}  // namespace game::server
