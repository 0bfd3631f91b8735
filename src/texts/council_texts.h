#pragma once

#include <string>

#include "game/hubs.h"

namespace game {

// Texts about the council of the mightiest brotherhoods, and about the missions that it sets.
class CouncilTexts : public GameModule {
 public:
  std::string getCouncilElectionCountdown() const;
  std::string getCouncilRespectCountdown() const;  // until respect may be paid again; empty when it may now

  // Of policy 1 to 16: its effect for all players, and whether respect or knowledge activates it.
  std::string getCouncilPolicyDesc(int index) const;
  std::string getCouncilPolicyRequireType(int index) const;

  // The council's bonuses in the shop, in world wars, for training and in the casino.
  std::string getCouncilTotalShopBuff() const;
  std::string getCouncilTotalWWBuff() const;  // of the policy that is active
  std::string getCouncilWWBuff() const;       // to the player's own battles
  std::string getCouncilWWBuffDesc() const;
  std::string getCouncilWWMatchBuff() const;
  std::string getCouncilWWMatchBuffDesc() const;
  std::string getCouncilTSTrainBuff() const;  // the share of the time sand that training still takes
  std::string getCouncilTSTrainBuffDesc() const;
  std::string getCouncilCasinoBuff() const;
  std::string getCouncilCasinoBuffDesc() const;

  // Texts of a mission; `index` is the number of its policy.
  std::string getMissionTitle(int index) const;  // Silver solo mission
  std::string getMissionDesc(int index) const;
  std::string getMissionCountdown(int index) const;
};

}  // namespace game
