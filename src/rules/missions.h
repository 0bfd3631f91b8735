#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Missions: competitions for points, started by the council again and again, for single players, for
// brotherhoods and for nations. Battles, bets and donations count in all missions that are on. Each pays
// prizes at three stages, and to the best at its end.
class Missions : public GameModule {
 public:
  struct Kind {
    int policy;                  // the council's policy, whose number is also the mission's
    std::string_view name;       // in its text keys: SoloMission, SoloMissionDesc ...
    std::string_view prizes;     // in its constants: MISSION_PLAYER_1ST ...
    std::string_view flag, who;  // members of the command that sends points
    std::string_view ranks;      // member of the server's answer with the ranking
  };
  static constexpr std::array kinds{
      Kind{4, "SoloMission", "PLAYER", "playerMission", "uuid", "missionPlayerRank"},
      Kind{8, "BroMission", "BROTHERHOOD", "brotherhoodMission", "ubid", "missionBrotherhoodRank"},
      Kind{14, "NationMission", "NATION", "nationMission", "nation", "missionNationRank"}};

  Missions();

  // Points for what the player did. They count in all missions that are on.
  void addBattleMissionPoints(std::string_view kind);          // "pvp" or "pve"
  void addBetMissionPoints(std::string_view kind, int count);  // "gold" or "gem"
  void addDonateMissionPoints(const XSONObject& donation);     // amounts by the names of resources

  int64_t getMissionPoints(int policy) const { return record(policy)["curPoints"].n(); }
  float getMissionProcess(int policy) const;  // 0 to 1; each stage is a third of the way

  struct Stage {
    int64_t neededPoints = 0;
    std::string_view resource = {};  // paid at this stage; empty for none
    int64_t reward = 0;              // in the current run: later ones pay more
    bool isReached = false, isClaimed = false;
    bool isClaimable() const { return isReached && !isClaimed; }
  };
  std::array<Stage, 3> getMissionStages(int policy) const;
  bool isMissionClaimable(int policy) const;
  void claimMissionRewards(int policy);  // of all stages that are reached

  // Call these each frame. The first starts a new run with 0 points. The second writes a letter with the
  // prize when the player's nation was among the best.
  void checkMissionFuncNum();
  void checkNationMissionReward();

  // The rankings as the server sent them last; empty before. Screens call `askRanks` while they show them.
  void askRanks();
  XSONObject ranks(const Kind& kind) const;
  int64_t getPrize(const Kind& kind, int place) const;                 // places count from 1
  std::vector<std::string> getPrizeResources(const Kind& kind) const;  // the prize is paid in each of them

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
