#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The player's honour, the stage and group that it gives him, and his place among all players with its chest;
// and what the arena, where places are fought for, takes and brings.
class Arena : public GameModule {
 public:
  Arena();

  int64_t getPlayerHonor() const;
  int getCurrentHonorStageNr() { return find(stage_); }
  int getCurrentHonorGroupNr() { return find(group_); }
  std::string getHonorStageNr() const;  // the stage's name in the settings, as battles need it

  // A stage of honour, or a group of three of them.
  struct HonorStage {
    int64_t min = 0, max = 0;       // of the honour
    bool isLast = false;            // it has no upper end
    int64_t reward = 0, limit = 0;  // of a stage: what a battle brings on top, and the most that it may
  };
  std::vector<HonorStage> getHonorStages() const { return read(stage_); }
  std::vector<HonorStage> getHonorGroups() const { return read(group_); }
  int64_t getMaxHonor() const;  // at the player's barrack

  // The chest for the player's place among all, some hours after the last one; not before the place is known.
  int64_t getHonorRewardsCountdown() const;  // milliseconds
  void getHonorRewards();
  int64_t getHonorRankGemNumber(int64_t rank) const;

  // The chest of the arena for the player's place there, some hours after the last one; not before the place
  // is known.
  int64_t getArenaRewardsCountdown() const;  // milliseconds
  bool isArenaRewardsReady() const;
  void getArenaRewards();
  int64_t getArenaRankCoinNumber(int64_t rank) const;
  int64_t getArenaRankGemNumber(int64_t rank) const;

  // The first attacks of a period are paid in time sand, all further ones in gems, each dearer than the last.
  struct Cost {
    std::string_view resource;  // "timeSand" or "gem"
    int64_t amount = 0;
    bool isEnough = false;  // the player has more than that
  };
  Cost getArenaAttackCost() const;
  int64_t getAttacksLeft() const;     // for time sand
  int64_t getResetCountdown() const;  // milliseconds until the next period
  void decArenaAttackCost();
  void returnArenaAttackCost(const Cost& paid);
  void checkArenaReset();

  // Opponents for the player's place; others cost time sand.
  int64_t getArenaSearchCost() const;
  bool isArenaSearchTSEnough() const;
  void getFirstMatch();  // only when there were none yet
  void reMatch();
  bool isMatchAwaited() const;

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
  std::vector<HonorStage> read(const Range& range) const;
  XSONObject period() const;  // of the arena, with what the player has there
  XSONObject control(std::string_view part) const;
  void getRankCallback(BSONObject answer);

  Range stage_{"", 30}, group_{"group", 10};
  BSONObject rankData_;
  std::optional<int64_t> playerHonorRank_;
  int revision_ = 0;
};

}  // namespace game
