#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The player's honour, and the stage and group among all players that it gives him.
class Arena : public GameModule {
 public:
  Arena();

  int64_t getPlayerHonor() const;
  int getCurrentHonorStageNr() { return find(stage_); }
  int getCurrentHonorGroupNr() { return find(group_); }
  std::string getHonorStageNr() const;  // the stage's name in the settings, as battles need it

  // Who stands where among all players: the lists playerRank, brotherhoodRank, arenaRank and
  // worldDominationRank. No node until the server has told them; each time the revision rises.
  const BSONObject& rankData() const { return rankData_; }
  std::optional<int64_t> playerHonorRank() const { return playerHonorRank_; }
  int revision() const { return revision_; }

 private:
  // Looked up again when the honour has changed; one between two ranges stays where it was.
  struct Range {
    std::string_view prefix;
    int last;
    int64_t honor = -1;
    int found = 1;
  };
  int find(Range& range);
  void getRankCallback(BSONObject answer);

  Range stage_{"", 30}, group_{"group", 10};
  BSONObject rankData_;
  std::optional<int64_t> playerHonorRank_;
  int revision_ = 0;
};

}  // namespace game
