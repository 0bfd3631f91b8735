#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Decides when a quest is given to the player, and when it is done, by its row of the table "Tasks". The
// row's category says what its members mean.
class QuestRules : private HubUser {
 public:
  bool isDue(const XSONObject& row) const { return holds(row, &Category::begins); }
  bool isReached(const XSONObject& row) const { return holds(row, &Category::ends); }
  // For tasks of the guide, which ask how many buildings there are; only of the palace they ask for the
  // level.
  bool isGuideTaskDone(const XSONObject& row) const;
  // Errors in a row, one text each: unknown names, and scrolls that belong to another unit.
  std::vector<std::string> faults(const XSONObject& row) const;

 private:
  using Condition = bool (QuestRules::*)(const XSONObject& row) const;
  struct Category {
    std::string_view name;
    Condition begins, ends;  // `ends` is null when a button press completes the quest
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
