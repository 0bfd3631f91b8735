#pragma once

#include <string>

#include "data/xson_object.h"

namespace game::server {

class World;

// The council of the five brotherhoods that hold most of the world, its policies, and the three missions that
// are started by policies.
class Council {
 public:
  explicit Council(World& world);

  XSONObject current() const { return state_["council"]; }
  XSONObject shown() const;  // the `councils` section of every player, with the presidents' current names

  bool isLedBy(const std::string& ubid) const;
  bool hasSeat(const std::string& ubid) const;
  void donate(const std::string& ubid, int64_t civilizationRes);
  void payRespect();
  void activate(const std::string& policyID);  // refused when its requirement is not met

  // The token of the nation mission's last finished run; empty before the first. New players start with it,
  // so that they get no prize for that run.
  std::string missionToken() const;

  // Adds points for `mission`: "player", "brotherhood" or "nation". `who` is the id of one of these.
  void score(const char* mission, const std::string& who, int64_t points);
  XSONObject scores(const char* mission) const { return state_["scores"][mission]; }  // {who: points}

 private:
  void create();
  static XSONObject newState();  // before the first election
  void elect(int passed = 0);    // skips this many of the best brotherhoods
  void hour();                   // what computer players contribute
  bool isComputerLed(const XSONObject& seat) const;
  bool isLeftToComputers(const XSONObject& seat) const;
  bool mayActivate(const std::string& policyID) const;
  void start(const XSONObject& policy, const std::string& policyID);
  void endPolicies();
  void renewMissions();  // a new run every day, with the winners of the last
  void payWinners();
  void drawScores();  // new scores for the computer players; human players begin at 0

  World& world_;
  XSONObject state_;
};

}  // namespace game::server
