#include "rules/arena.h"

#include <algorithm>
#include <cmath>

#include "data/database.h"
#include "data/debug_log.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "data/rank_ranges.h"
#include "net/remote_database_x.h"
#include "rules/attack.h"
#include "rules/ledger.h"
#include "rules/opponents.h"
#include "rules/resources.h"
#include "rules/rewards.h"
#include "rules/sync.h"

namespace game {
namespace {

constexpr std::string_view match = "getArenaMatch";
constexpr int64_t periodMs = 20 * hourMs, betweenRewards = 8 * hourMs;

}  // namespace

XSONObject Arena::period() const { return i->d->db["playerInfo"]["arena"]; }
XSONObject Arena::control(std::string_view part) const {
  return i->d->db["gameSettings"]["arenaControl"][part];
}

void Arena::checkArenaReset() {
  if (auto info = i->d->db["playerInfo"]; !info.HasField("arena"))
    info.SetField("arena", XSONObject::obj(
                               {{"arenaCoin", 0}, {"arenaNextReward", i->d->serverTime}, {"nextReset", 0}}));
  if (getResetCountdown() > 0) return;
  period().SetField("searchTimes", 1);
  period().SetField("attackTimes", 1);
  period().SetField("nextReset", i->d->serverTime + periodMs);
  i->sync->setArenaData();
}

int64_t Arena::getResetCountdown() const { return i->d->timeLeft(period(), "nextReset", periodMs); }

int64_t Arena::getArenaRewardsCountdown() const {
  return i->d->timeLeft(period(), "arenaNextReward", betweenRewards);
}

bool Arena::isArenaRewardsReady() const {
  return i->opponents->arenaMatchData().exists() && (xDebug::allowDebug || getArenaRewardsCountdown() <= 0);
}

// The stars of the chest depend only on the half of the ranking in which the player is: the place divided by
// the number of places is rounded to 0 (upper half) or 1 (lower half).
void Arena::getArenaRewards() {
  if (!isArenaRewardsReady()) return;
  const auto& match = i->opponents->arenaMatchData();
  const auto rank = match["arenaRank"].n();
  const auto half = rounded(float(rank) / float(match["arenaSize"].n()));
  const auto rules = control("rewardControl");
  auto prizes =
      i->rewards->getKingAdvantageItem("star" + std::to_string(findRange(rules, "star", 5, 1, half)));
  prizes[0] = {RewardKind::arenaCoin, getArenaRankCoinNumber(rank)};
  prizes[1] = {RewardKind::gem, getArenaRankGemNumber(rank)};
  period().SetField("arenaNextReward", i->d->serverTime + betweenRewards);
  i->sync->setArenaData();
  i->rewards->claimRewards(prizes);
  i->d->syncLocalDB();
}

int64_t Arena::getAttacksLeft() const {
  const auto rules = control("attackControl");
  return std::max<int64_t>(0, rules["maxTSTimes"].n() - period()["attackTimes"].n() + 1);
}

int64_t Arena::getArenaSearchCost() const {
  const auto rules = control("attackControl");
  const auto palace = std::max<int64_t>(1, i->d->db["buildings"]["palaceLv"].n());
  return rules["baseTS"].n() * rules["palaceRatio"].n() * palace;
}

Arena::Cost Arena::getArenaAttackCost() const {
  const auto rules = control("attackControl");
  const auto info = i->d->db["playerInfo"];
  const auto times = period()["attackTimes"].n();
  if (getAttacksLeft() > 0) {
    const auto sand = times * getArenaSearchCost() * rules["timeRatio"].n();
    return {"timeSand", sand, info["timeSand"]["curPoints"].n() > sand};
  }
  const auto gems =
      rounded(float(rules["gemRatio"].n()) * std::pow(float(rules["gemBase"].n()), float(times)));
  const auto price = std::min(gems, rules["gemMax"].n());
  return {"gem", price, info["gem"].n() > price};
}

Entries Arena::attackEntries() const {
  const auto cost = getArenaAttackCost();
  const bool gems = cost.resource == "gem";
  return {{gems ? "playerInfo.gem" : "playerInfo.timeSand.curPoints", -cost.amount},
          {"playerInfo.arena.attackTimes", 1}};
}

bool Arena::isArenaSearchTSEnough() const {
  return i->d->db["playerInfo"]["timeSand"]["curPoints"].n() >= getArenaSearchCost();
}

// The answer to a won battle in the arena brings new opponents, too.
bool Arena::isMatchAwaited() const { return i->r->isAwaited(match) || !i->attack->canBattle(); }

// The player in first place attacks nobody, so only this request tells them that another player has taken
// their place.
void Arena::getFirstMatch() {
  const auto& known = i->opponents->arenaMatchData();
  if (!known.exists() || known["arenaRank"].n() == 1) i->r->queue(match);
}

void Arena::getFreeMatch() { i->r->queue(match); }

void Arena::reMatch() {
  i->ledger->order({.command = match,
                    .entries = {{"playerInfo.timeSand.curPoints", -getArenaSearchCost()}},
                    .refusedText = "ArenaRefused"});
}

int64_t Arena::getArenaRankCoinNumber(int64_t rank) const {
  return getRankPrize(control("rewardControl"), rank, "Coin");
}
int64_t Arena::getArenaRankGemNumber(int64_t rank) const {
  return getRankPrize(control("rewardControl"), rank, "Gem");
}

}  // namespace game
