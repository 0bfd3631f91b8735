#include "rules/bro_war.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/sorting.h"
#include "engine/markup.h"
#include "net/remote_database_x.h"
#include "rules/brotherhood.h"

namespace game {
namespace {

constexpr std::string_view match = "getRandomBrotherhoodMatch", lastWarKey = "lastWarHeard";

// How a war may end, in the order of `warResult` in its report, which counts from 1.
struct Result {
  Tone tone;
  const char* words;
};
constexpr Result results[] = {{Tone::good, "WarWon"}, {Tone::bad, "WarLost"}, {Tone::plain, "WarTied"}};

}  // namespace

BroWar::BroWar() {
  i->r->answers.onSuccess("brotherhoodRandomMatchingCallback", this, &BroWar::found);
  // With these values the server can choose an opponent of about the player's rank.
  i->r->provide("oppUBID", [this] { return i->d->db["brotherhood"]["oppBro"]["ubid"].str(); });
  i->r->provide("memberRank", [this] { return getBroMemberHonorRank(i->d->uuid); });
  i->r->provide("memberCount", [this] { return i->d->db["brotherhood"]["members"].Count(); });
}

int64_t BroWar::getBrotherhoodWarStatus() const { return i->brotherhood->getStock("warStatus"); }

bool BroWar::isMatching() const { return getBrotherhoodWarStatus() == matching || i->r->isAwaited(match); }

int64_t BroWar::getBroWarCountdown() const {
  constexpr int64_t quietEnd = 10 * minuteMs;
  return i->brotherhood->getStock("warUntil") - quietEnd - i->d->serverTime;
}

int64_t BroWar::getChancesLeft() const {
  const auto own = i->brotherhood->member(i->d->uuid);
  return own.exists() ? own["chanceLeft"].n(0) : 0;
}

bool BroWar::canBattle() const {
  return isBrotherhoodInWar() && checkBroWarChance() && isBrotherhoodWarCountdownAvaiable();
}

XSONObject BroWar::getAllBroWarReports() const { return i->d->db["brotherhood"]["warReports"]; }

void BroWar::startWar() {
  if (!i->brotherhood->isPresident() || isBrotherhoodInWar() || isMatching()) return;
  i->r->queue(match, BSONObject::obj(), i->r->answers.tellWhy("matchNotFound"));
  i->analysis->analysisEvent("BrotherhoodMatch", "Search", "", 1);
}

void BroWar::found(BSONObject answer) { i->brotherhood->takeAnswer(answer); }

void BroWar::askToSettle() {
  if (i->brotherhood->isPresident() && isBrotherhoodInWar() &&
      i->d->serverTime > i->brotherhood->getStock("warUntil") + minuteMs)
    i->r->queue("brotherhoodWarStatusCheck");
}

void BroWar::announceResult() {
  const auto wars = getAllBroWarReports();
  if (!wars.exists() || wars.Count() == 0) return;
  const auto last = wars[wars.Count() - 1];
  const auto time = last["timeStamp"].n(), result = last["warResult"].n();
  const auto& enemy = last["oppBro"]["brotherhoodName"].str();
  if (time <= i->d->db["playerInfo"][lastWarKey].n(time)) return;
  i->d->db["playerInfo"].SetField(lastWarKey, time);
  i->d->syncLocalDB();
  if (result < 1 || result > std::ssize(results)) return;
  const auto& [tone, words] = results[result - 1];
  u->say(words, {engine::literal(enemy)}, tone);
}

void BroWar::skipEarlierWars() { i->d->db["playerInfo"].SetField(lastWarKey, i->d->serverTime); }

// Rank of a member by honour, with the president first; -1 for an unknown id.
int64_t BroWar::getBroMemberHonorRank(std::string_view id) const {
  std::vector<XSONObject> members;
  for (const auto& [uuid, member] : i->d->db["brotherhood"]["members"]) members.push_back(member);
  std::ranges::stable_sort(members, MemberHonorComparer());
  const auto found =
      std::ranges::find_if(members, [&](const auto& member) { return member["memberID"].str() == id; });
  return found == members.end() ? -1 : found - members.begin() + 1;
}

}  // namespace game
