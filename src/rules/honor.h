#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The player's honour with its stage and group, and the player's rank among all players with the chest for
// it.
class Honor : public GameModule {
 public:
  Honor();

  int64_t getPlayerHonor() const;
  int getCurrentHonorStageNr() { return find(stage_); }
  int getCurrentHonorGroupNr() { return find(group_); }
  std::string getHonorStageNr() const;  // the stage's name in the settings, as battles need it

  // A stage of honour, or a group of three of them.
  struct HonorStage {
    int64_t min = 0, max = 0;       // of the honour
    bool isLast = false;            // it has no upper end
    int64_t reward = 0, limit = 0;  // of a stage: added to a battle's loot, and that loot's limit
  };
  std::vector<HonorStage> getHonorStages() const { return read(stage_); }
  std::vector<HonorStage> getHonorGroups() const { return read(group_); }
  int64_t getMaxHonor() const;  // that the player's barrack allows

  // The chest for the player's rank. It is ready some hours after the last one, but not before the server has
  // sent the rankings. A player without a rank gets the prize of the last ones.
  int64_t getHonorRewardsCountdown() const;  // milliseconds
  void getHonorRewards();                    // opens the chest and pays it out, if it is ready
  int64_t getHonorRankGemNumber(int64_t rank) const;

  // The rankings of all players: the lists playerRank, brotherhoodRank, arenaRank and worldDominationRank. No
  // node until the server has sent them.
  const BSONObject& rankData() const { return rankData_; }
  std::optional<int64_t> playerHonorRank() const { return playerHonorRank_; }  // 0: none

 private:
  // Caches which range the player's honour is in. Honour between two ranges keeps the last result.
  struct Range {
    std::string_view prefix;
    int last;
    int64_t honor = -1;
    int found = 1;
  };
  int find(Range& range);
  int64_t rewardPeriod() const;
  std::vector<HonorStage> read(const Range& range) const;
  void getRankCallback(BSONObject answer);

  Range stage_{"", 30}, group_{"group", 10};
  BSONObject rankData_;
  std::optional<int64_t> playerHonorRank_;
};

}  // namespace game
