#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class World;

// The ranking of the arena, the best player first. A player who beats a higher-ranked one swaps places with
// them.
class Arena {
 public:
  explicit Arena(World& world);  // loads the ranking, or ranks the computer players by strength

  int size() const { return places_.Count(); }
  std::string at(int place) const { return places_[place].str(); }  // counted from 0

  int placeOf(const std::string& id);  // adds a player who has no place yet at the end
  void put(const std::string& id, int place);
  void swap(const std::string& winner, const std::string& loser);

 private:
  XSONObject places_;
};

}  // namespace game::server
