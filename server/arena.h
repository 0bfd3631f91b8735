#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class World;

// The places of the arena, the best first: whoever beats somebody above him takes his place.
class Arena {
 public:
  explicit Arena(World& world);  // with the places that the disk holds, or the computer players by strength

  int size() const { return places_.Count(); }
  std::string at(int place) const { return places_[place].str(); }  // counted from 0

  int placeOf(const std::string& id);  // a person's first look puts him at the end
  void put(const std::string& id, int place);
  void swap(const std::string& winner, const std::string& loser);

 private:
  XSONObject places_;
};

}  // namespace game::server
