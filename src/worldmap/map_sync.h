#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "data/xson_object.h"

namespace game {

// Keeps the client's copy of a battlefield in sync with the server's. Once it is loaded only changes travel:
// each section has a version, the client names the versions that it has, and the server answers with what is
// newer.
//
//   link.addAndEncodeMsg({..., {"activeArena", knownVersions(battlefield, {.player = true})}});
//   const auto news = applyChanges(battlefield, answer);

// The sections to request; the battlefield's own record always comes along.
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
  std::vector<BSONObject> notices;  // news for the player, in the order of the answer
};

// Applies an answer to `battlefield`; changes that aren't newer than the known versions are skipped. A change
// with a "syncKey" may arrive several times, and `isFirst` tells whether this is the first. One that fails is
// logged, and the others still apply.
MapNews applyChanges(const XSONObject& battlefield, const BSONObject& answer,
                     const std::function<bool(const std::string& key)>& isFirst);

}  // namespace game
