#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Races for points that the council starts anew again and again: for single players, for brotherhoods and for
// nations. Battles, bets and donations count for all that run. Each pays three stages on the way, and at its
// end the best of all.
class Missions : public GameModule {
 public:
  struct Kind {
    int policy;                  // of the council, and the mission's number everywhere
    std::string_view name;       // of its texts: SoloMission, SoloMissionDesc ...
    std::string_view prizes;     // of the constants: MISSION_PLAYER_1ST ...
    std::string_view flag, who;  // of the points that are sent
    std::string_view ranks;      // of the server's answer
  };
  static constexpr std::array kinds{
      Kind{4, "SoloMission", "PLAYER", "playerMission", "uuid", "missionPlayerRank"},
      Kind{8, "BroMission", "BROTHERHOOD", "brotherhoodMission", "ubid", "missionBrotherhoodRank"},
      Kind{14, "NationMission", "NATION", "nationMission", "nation", "missionNationRank"}};

  Missions();

  // What the player does for them.
  void addBattleMissionPoints(std::string_view kind);          // "pvp" or "pve"
  void addBetMissionPoints(std::string_view kind, int count);  // "gold" or "gem"
  void addDonateMissionPoints(const XSONObject& donation);     // amounts by the names of resources

  int64_t getMissionPoints(int policy) const { return record(policy)["curPoints"].n(); }
  float getMissionProcess(int policy) const;  // 0 to 1; each stage is a third of the way

  struct Stage {
    int64_t neededPoints = 0;
    std::string_view resource = {};  // that it pays; empty for none
    int64_t reward = 0;              // in the present run: later ones pay more
    bool isReached = false, isClaimed = false;
    bool isClaimable() const { return isReached && !isClaimed; }
  };
  std::array<Stage, 3> getMissionStages(int policy) const;
  bool isMissionClaimable(int policy) const;
  void claimMissionRewards(int policy);  // of all stages that are reached

  // Each frame. A new run begins at 0, and the nations that were best in the last one have a letter.
  void checkMissionFuncNum();
  void checkNationMissionReward();

  // The best of all, as the server sent them last; empty before. To be asked for while somebody looks.
  void askRanks();
  XSONObject ranks(const Kind& kind) const;
  int64_t getPrize(const Kind& kind, int place) const;                 // places count from 1
  std::vector<std::string> getPrizeResources(const Kind& kind) const;  // so much of each

 private:
  XSONObject record(int policy) const;
  int64_t worth(std::string_view deed, std::string_view kind) const;
  std::string who(const Kind& kind) const;
  void addMissionPoints(int64_t points);
  void pay(const Stage& stage);
  XSONObject prizeOf(int place) const;
  void congratulate(const std::string& token, const XSONObject& prize);
  void getMissionRanksCallback(BSONObject answer);

  XSONObject ranks_;
};

}  // namespace game
