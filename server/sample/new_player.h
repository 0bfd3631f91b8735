#pragma once

#include <string>

#include "server/sample/make.h"

namespace game::server {

// What belongs to one player of the sample world, before anything was played.
struct Newcomer {
  std::string uuid = {}, username, nation;
  bool isAuto = false;
  int latitude = 0, longitude = 0;  // hundredths of a degree
  int64_t now = 0;
};

// The sections that a player's own tree has; the world adds those that it shares with all.
// `tables` are the static ones, `settings` the game's.
XSONObject newPlayer(const Newcomer& who, const XSONObject& tables, const XSONObject& settings);
XSONObject playerWithoutCity(const Newcomer& who, const XSONObject& tables, const XSONObject& settings);

// Sets buildings of a kind on free ground, finished at this level, with all that their levels bring.
void build(XSONObject player, const XSONObject& tables, std::string_view kind, int count, int level);

// The city of a palace of this level: as many of each kind as it allows, at its level.
void buildCity(const XSONObject& player, const XSONObject& tables, int palaceLevel, int barrackLevel);

}  // namespace game::server
