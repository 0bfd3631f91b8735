#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "data/xson_object.h"

namespace game {

// The copy of one battlefield of the world map, kept in step with the server's. That never sends it whole
// again: it counts a version for each section, and whoever names the versions that he knows hears what came
// after.
//
//   link.addAndEncodeMsg({..., {"activeArena", knownVersions(battlefield, {.player = true})}});
//   const auto news = applyChanges(battlefield, answer);

// What is asked for, beside the battlefield's own record.
struct MapSections {
  bool player = false, brotherhood = false, nation = false, allPlaces = false;
  std::set<std::string> places = {};

  static MapSections all() { return {true, true, true, true}; }
  void add(const MapSections& other);
};

BSONObject knownVersions(const XSONObject& battlefield, const MapSections& sections);

struct MapNews {
  // Goods of the player's city: "inc" and "dec" change a balance, "set" and "update" replace it.
  struct Goods {
    std::string resource, cmd;
    int64_t amount = 0;
  };
  std::vector<Goods> goods;
  std::vector<BSONObject> notices;  // what has happened, in its order
};

// Only what is newer than the known versions counts. A record with a key of its own may come several times,
// and `isFirst` tells whether it does now for the first time. A part that cannot be carried out is logged,
// and the next one follows.
MapNews applyChanges(const XSONObject& battlefield, const BSONObject& answer,
                     const std::function<bool(const std::string& key)>& isFirst);

}  // namespace game
