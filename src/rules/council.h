#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The supreme council: the brotherhoods that the server seats at each election, what they have collected, and
// the policies, 1 to 16, that they activate for everybody.
class Council : public GameModule {
 public:
  Council();

  int64_t getCouncilElectionCountdown() const;  // milliseconds; below 0 once it is due
  XSONObject getCouncilMembers() const { return current()["brotherhoods"]; }  // the first one leads
  XSONObject getCouncilPolicies() const { return current()["policies"]; }
  XSONObject getCouncilHistory() const;
  int64_t getCouncilRespect() const { return current()["respect"].n(0); }
  int64_t getCouncilCivilization() const { return current()["civPoints"].n(0); }

  int64_t getCouncilPolicyStatus(int index) const { return policy(index, "status"); }  // 1: active
  int64_t getCouncilPolicyStartTime(int index) const { return policy(index, "funcStart"); }
  int64_t getCouncilPolicyEndTime(int index) const { return policy(index, "funcEnd"); }
  // The policy's bonus in percent; for a mission's policy, how often the mission has started.
  int64_t getCouncilPolicyFuncNum(int index) const { return policy(index, "funcNum"); }
  int64_t getCouncilPolicyRequireNr(int index) const { return policy(index, "requireNum"); }
  int64_t getCouncilPolicyRequireType(int index) const { return policy(index, "requireType"); }
  bool getCouncilPolicyRequireCheck(int index) const;  // its needs are met
  bool isPolicyActive(int index) const;                // then it can't be activated again yet
  bool getCouncilMissionStatus(int index) const;       // its mission runs now

  bool isBrotherhoodInCouncil() const;
  bool isCouncilPresident() const;  // the player leads the brotherhood that leads the council

  // Extra gems on a package in the shop, as a fraction: by the council or the player's VIP level, or for the
  // first purchase of the package.
  float getCouncilShopBuff(std::string_view pkgName, bool isVIPOnly) const;
  // Bonus in wars for brotherhoods with a seat in the council, as a fraction.
  float getCouncilWWBuff() const;

  // The president of a brotherhood with a seat can give some of its knowledge to the council. False when that
  // isn't possible.
  bool mayGiveKnowledge() const;
  bool giveKnowledge(int64_t amount);

  // Every player can pay respect to the council: it costs money, brings a random number of gems, and has a
  // cooldown.
  bool payRespect();
  bool checkCouncilRespectTime() const;
  int64_t getCouncilRespectPrice() const;
  int64_t getCouncilRespectGemReward() const;

  // Only the council's president can do this, and only when the policy's needs are met.
  bool activatePolicy(int index);
  // Whether the policy starts a mission, for one day.
  static bool isMission(int index) { return index == 4 || index == 8 || index == 14; }

 private:
  XSONObject current() const;
  int64_t policy(int index, std::string_view member) const;
  std::string ubid() const;
  void takeAnswer(BSONObject answer);
  void respectPaid(BSONObject answer);
  int64_t respectCooldown() const;
};

}  // namespace game
