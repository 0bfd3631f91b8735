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
  // The percent that it gives; of a mission's, how often that has begun.
  int64_t getCouncilPolicyFuncNum(int index) const { return policy(index, "funcNum"); }
  int64_t getCouncilPolicyRequireNr(int index) const { return policy(index, "requireNum"); }
  int64_t getCouncilPolicyRequireType(int index) const { return policy(index, "requireType"); }
  bool getCouncilPolicyRequireCheck(int index) const;  // it may be activated
  bool isPolicyActive(int index) const;                // and cannot be activated again yet
  bool getCouncilMissionStatus(int index) const;       // its mission runs now

  bool isBrotherhoodInCouncil() const;
  bool isCouncilPresident() const;  // the player leads the brotherhood that leads the council

  // What players get on top of a package in the shop, as a fraction: of the council or their VIP level, or
  // for buying it the first time.
  float getCouncilShopBuff(std::string_view pkgName, bool isVIPOnly) const;
  // For wars of brotherhoods that have a seat.
  float getCouncilWWBuff() const;

  // The president of a brotherhood with a seat gives of its knowledge. False when it can't be.
  bool mayGiveKnowledge() const;
  bool giveKnowledge(int64_t amount);

  // Everybody may pay respect: that costs money, brings gems by luck, and takes a rest afterwards.
  bool payRespect();
  bool checkCouncilRespectTime() const;
  int64_t getCouncilRespectPrice() const;
  int64_t getCouncilRespectGemReward() const;

  // Only for the council's president, and when its needs are met.
  bool activatePolicy(int index);
  static bool isMission(int index) { return index == 4 || index == 8 || index == 14; }  // for a day at a time

 private:
  XSONObject current() const;
  int64_t policy(int index, std::string_view member) const;
  std::string ubid() const;
  void takeAnswer(BSONObject answer);
  void respectPaid(BSONObject answer);
  int64_t respectRest() const;
};

}  // namespace game
