#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "data/xson_object.h"

namespace game {

// A migration of players' trees: members that the game has added since its first version. New players begin
// with them; an older save gets them when it is opened.
struct TreeAddition {
  std::string_view record, marker;  // a tree whose `record` has the member `marker` has all members already
  XSONObject members;

  // Returns false when the tree has the members already.
  bool addTo(const XSONObject& player) const;
};

// To be applied in this order: some add to records that earlier ones create.
std::vector<TreeAddition> treeAdditions(int64_t now);

// A new record that counts what the player produces and loots until `nextRefresh`, with the limits of the
// palace's level.
XSONObject dailyResourceControl(const XSONObject& gameSettings, int64_t palaceLv, int64_t nextRefresh);

}  // namespace game
