#include "rules/council.h"

#include <algorithm>

#include "battle/bonuses.h"
#include "data/analysis.h"
#include "data/constants.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "data/shop_bonus.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/brotherhood.h"
#include "rules/gem_offers.h"
#include "rules/ledger.h"
#include "rules/resources.h"
#include "rules/tasks.h"
#include "rules/vip.h"

namespace game {

Council::Council() {
  auto& answers = i->r->answers;
  for (const char* name : {"donateCivToCouncilCallback", "councilActivatePolicyCallback"})
    answers.onSuccess(name, this, &Council::takeAnswer);
  answers.onSuccess("payRespectToCouncilCallback", this, &Council::respectPaid);
}

// While other changes to the council or the brotherhood are queued or in flight, the answer may lack them:
// the heartbeat after the last one brings all.
void Council::takeAnswer(BSONObject answer) {
  if (!i->r->hasSharedChanges()) i->d->db.SetField("councils", answer["councils"]);
  i->d->syncLocalDB();
}

XSONObject Council::current() const { return i->d->db["councils"]["current"]; }
XSONObject Council::getCouncilHistory() const { return i->d->db["councils"]["history"]; }
std::string Council::ubid() const { return i->d->db["interact"]["ubid"].str(""); }

int64_t Council::policy(int index, std::string_view member) const {
  const auto found = getCouncilPolicies()["policy" + std::to_string(index)];
  return found.exists() ? found[member].n(0) : 0;
}

int64_t Council::getCouncilElectionCountdown() const {
  return i->d->db["councils"]["nextElection"].n() - i->d->serverTime;
}

bool Council::isPolicyActive(int index) const {
  return getCouncilPolicyStatus(index) == 1 &&
         (!isMission(index) || i->d->serverTime < getCouncilPolicyEndTime(index));
}

bool Council::getCouncilMissionStatus(int index) const {
  return getCouncilPolicyStatus(index) == 1 && getCouncilPolicyFuncNum(index) > 0 &&
         getCouncilPolicyStartTime(index) <= i->d->serverTime &&
         i->d->serverTime <= getCouncilPolicyEndTime(index);
}

bool Council::getCouncilPolicyRequireCheck(int index) const {
  if (index != 1 && getCouncilPolicyStatus(index - 1) != 1) return false;
  const auto needed = getCouncilPolicyRequireNr(index);
  switch (getCouncilPolicyRequireType(index)) {
    case 1:
      return getCouncilRespect() >= needed;
    case 2:
      return getCouncilCivilization() >= needed;
    default:
      return false;
  }
}

bool Council::isBrotherhoodInCouncil() const {
  if (!i->brotherhood->isPlayerInBrotherhood()) return false;
  for (const auto& [unused, seat] : getCouncilMembers())
    if (seat["ubid"].str("") == ubid()) return true;
  return false;
}

bool Council::isCouncilPresident() const {
  const auto first = getCouncilMembers()[0];
  return i->brotherhood->isPresident() && first.exists() && first["ubid"].str("") == ubid();
}

float Council::getCouncilShopBuff(std::string_view pkgName, bool isVIPOnly) const {
  const auto general = std::max(current()["shopBuff"].n(0), i->vip->getVIPShopBonus());
  return float(shopBonus(i->d->db["gameSettings"]["shopControl"], i->d->db["playerInfo"], general, pkgName,
                         isVIPOnly)) /
         100;
}

// Only whole percents count.
float Council::getCouncilWWBuff() const {
  return float(councilSeatBonus(i->d->db["councils"], ubid()) / 100) / 100;
}

int64_t Council::respectCooldown() const { return getConstInt(i->d->db, "COUNCIL_TRIBUTE_CD") * hourMs; }

bool Council::checkCouncilRespectTime() const {
  return i->d->isNewDay(i->d->db["playerInfo"], "councilTributeUntil", respectCooldown());
}

bool Council::mayGiveKnowledge() const { return isBrotherhoodInCouncil() && i->brotherhood->isPresident(); }

bool Council::giveKnowledge(int64_t amount) {
  if (amount < 1 || !mayGiveKnowledge()) return false;
  return i->ledger->order({.command = "donateCivToCouncil",
                           .parameter = BSONObject::obj({{"count", amount}}),
                           .entries = {{"brotherhood.civilizationRes", -amount}},
                           .refusedText = "CouncilRefused"});
}

bool Council::payRespect() {
  if (!checkCouncilRespectTime()) return false;
  const auto rest = i->d->serverTime + respectCooldown();
  const auto until = i->d->db["playerInfo"]["councilTributeUntil"].n(0);
  return i->ledger->order({.command = "payRespectToCouncil",
                           .parameter = BSONObject::obj({{"count", 1}}),
                           .entries = {{"playerInfo.money.curPoints", -getCouncilRespectPrice()},
                                       {"playerInfo.councilTributeUntil", rest - until},
                                       {"councils.current.respect", 1}},
                           .refusedText = "CouncilRefused"});
}

void Council::respectPaid(BSONObject answer) {
  const auto reward = getCouncilRespectGemReward();
  i->resources->incGem(reward);
  i->tasks->setDailyTaskNumber(daily::payRespect, 1);
  u->say("SaluteReward", {std::to_string(reward)}, Tone::good);
  i->analysis->analysisEvent("gemCouncilRespect", "", "", reward);
  i->analysis->analysisEvent("payRespectToCouncil", "", "", 1);
  i->analysis->analysisEvent("payRespectToCouncilGem", "", "", reward);
  takeAnswer(answer);
}

// The player's copy changes at once; other players get the new state with their next heartbeats.
bool Council::activatePolicy(int index) {
  if (isPolicyActive(index) || !getCouncilPolicyRequireCheck(index)) return false;
  if (!isCouncilPresident()) {
    u->say("PolicyLeaderHint", Tone::bad);
    return false;
  }
  const auto id = "policy" + std::to_string(index), path = "councils.current.policies." + id + ".";
  Entries entries{{path + "status", 1 - getCouncilPolicyStatus(index)}};
  if (getCouncilPolicyRequireType(index) != 1) {
    const auto now = i->d->serverTime, end = now + (isMission(index) ? 1 : 7) * dayMs;
    if (isMission(index)) entries.emplace_back(path + "funcNum", 1);
    entries.emplace_back(path + "funcStart", now - getCouncilPolicyStartTime(index));
    entries.emplace_back(path + "funcEnd", end - getCouncilPolicyEndTime(index));
  }
  return i->ledger->order({.command = "councilActivatePolicy",
                           .parameter = BSONObject::obj({{"policyID", id}}),
                           .entries = entries,
                           .refusedText = "CouncilRefused"});
}

int64_t Council::getCouncilRespectPrice() const {
  constexpr int64_t most = 20'000, withoutStore = 10;
  const auto capacity = i->d->db["playerInfo"]["money"]["maxPoints"].n();
  return capacity == 0 ? withoutStore : std::min(most, rounded(float(capacity) * 0.01f));
}

int64_t Council::getCouncilRespectGemReward() const {
  constexpr int64_t least = 5;
  const auto worth = i->gemOffers->calcResourceToGem(getCouncilRespectPrice(), "money");
  return std::min(std::max(least, rounded(engine::chance().fraction() * double(worth))),
                  i->d->db["gameSettings"]["maxCouncilGem"].n());
}

}  // namespace game
