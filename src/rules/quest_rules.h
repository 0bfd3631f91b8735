#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// When a quest is given to the player, and when it is done: by its row of the table "Tasks", whose category
// says what its members mean.
class QuestRules : private HubUser {
 public:
  bool isDue(const XSONObject& row) const { return holds(row, &Category::begins); }
  bool isReached(const XSONObject& row) const { return holds(row, &Category::ends); }
  // The guide asks how many buildings stand, and only of the palace for its level.
  bool isLearnt(const XSONObject& row) const;
  // What a row names that is nowhere, or belongs to somebody else; a line each.
  std::vector<std::string> faults(const XSONObject& row) const;

 private:
  using Condition = bool (QuestRules::*)(const XSONObject& row) const;
  struct Category {
    std::string_view name;
    Condition begins, ends;  // none: the player ends it by a press
  };
  static const Category categories[];
  bool holds(const XSONObject& row, Condition Category::*which) const;

  bool isAtLevel(const XSONObject& row) const;
  bool isFromLevelOn(const XSONObject& row) const;
  bool hasUnit(const XSONObject& row) const;
  bool hasCivilization(const XSONObject& row) const;
  bool reachesTarget(const XSONObject& row) const;
  bool learnsCivilization(const XSONObject& row) const;
  bool raisesScroll(const XSONObject& row) const;

  int64_t counter(const std::string& name) const;
};

}  // namespace game
