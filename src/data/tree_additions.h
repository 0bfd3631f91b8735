#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "data/xson_object.h"

namespace game {

// Something that the game has begun to keep in players' trees since its first version. New players begin with
// it; an older save gets it when it is opened.
struct TreeAddition {
  std::string_view record, marker;  // a tree that has the marker in this record has all the members
  XSONObject members;

  // True when the tree lacked it.
  bool addTo(const XSONObject& player) const;
};

// In their order: some stand in earlier ones.
std::vector<TreeAddition> treeAdditions(int64_t now);

// What the player made and looted since the last refresh, with the limits that his palace sets.
XSONObject dailyResourceControl(const XSONObject& gameSettings, int64_t palaceLv, int64_t nextRefresh);

}  // namespace game
