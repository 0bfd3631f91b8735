#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class World;

// The council of the five brotherhoods that hold most of the world, its policies, and the three missions that
// some of them run.
class Council {
 public:
  explicit Council(World& world);

  XSONObject current() const { return state_["council"]; }
  XSONObject shown() const;  // as every player's `councils`, with the leaders' names of today

  bool isLedBy(const std::string& ubid) const;
  bool seats(const std::string& ubid) const;
  void donate(const std::string& ubid, int64_t civilizationRes);
  void payRespect();
  void activate(const std::string& policyID);  // refused when its requirement is not met

  // Who brings the token of the last run gets no prize for his nation's victory; empty before the first.
  std::string missionToken() const;

  // Points of a player, a brotherhood or a nation for its mission.
  void score(const char* mission, const std::string& who, int64_t points);
  XSONObject scores(const char* mission) const { return state_["scores"][mission]; }  // {who: points}

 private:
  void create();
  static XSONObject newState();  // before the first election
  void elect(int passed = 0);    // so many of the best brotherhoods have no seat
  void hour();                   // what computer players do for it
  bool isComputerLed(const XSONObject& seat) const;
  bool isLeftToComputers(const XSONObject& seat) const;
  bool mayActivate(const std::string& policyID) const;
  void start(const XSONObject& policy, const std::string& policyID);
  void endPolicies();
  void renewMissions();  // a new run every day, with the winners of the last
  void payWinners();
  void drawScores();  // of the computer players; people begin at 0

  World& world_;
  XSONObject state_;
};

}  // namespace game::server
