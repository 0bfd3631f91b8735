#pragma once

#include <string>

#include "game/hubs.h"

namespace game {

// How the council of the mightiest brotherhoods reads, and the missions that it sets.
class CouncilTexts : public GameModule {
 public:
  std::string getCouncilElectionCountdown() const;
  std::string getCouncilRespectCountdown() const;  // until the player may pay it again; empty when he may

  // Of a policy, 1 to 16: what it does for everybody, and what activates it.
  std::string getCouncilPolicyDesc(int index) const;
  std::string getCouncilPolicyRequireType(int index) const;

  // What the council brings: in the shop, in world wars, for training and in the casino.
  std::string getCouncilTotalShopBuff() const;
  std::string getCouncilTotalWWBuff() const;  // of the policy that is active
  std::string getCouncilWWBuff() const;       // to the player's own battles
  std::string getCouncilWWBuffDesc() const;
  std::string getCouncilWWMatchBuff() const;
  std::string getCouncilWWMatchBuffDesc() const;
  std::string getCouncilTSTrainBuff() const;  // what is left of its price
  std::string getCouncilTSTrainBuffDesc() const;
  std::string getCouncilCasinoBuff() const;
  std::string getCouncilCasinoBuffDesc() const;

  // Missions, by the number of their policy.
  std::string getMissionTitle(int index) const;  // Silver solo mission
  std::string getMissionDesc(int index) const;
  std::string getMissionCountdown(int index) const;
};

}  // namespace game
