#pragma once

#include <cstdint>
#include <string_view>

#include "game/hubs.h"

namespace game {

// The player's honour, and the stage and group among all players that it gives him.
class Arena : public Rules {
 public:
  int64_t getPlayerHonor() const;
  int getCurrentHonorStageNr() { return find(stage_); }
  int getCurrentHonorGroupNr() { return find(group_); }

 private:
  // Looked up again when the honour has changed; one between two ranges stays where it was.
  struct Range {
    std::string_view prefix;
    int last;
    int64_t honor = -1;
    int found = 1;
  };
  int find(Range& range);

  Range stage_{"", 30}, group_{"group", 10};
};

}  // namespace game
