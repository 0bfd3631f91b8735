#include "rules/arena.h"

#include <algorithm>
#include <cmath>

#include "battle/rewards.h"
#include "data/analysis.h"
#include "data/database.h"
#include "data/debug_log.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "net/remote_database_x.h"
#include "rules/attack.h"
#include "rules/opponents.h"
#include "rules/resources.h"
#include "rules/rewards.h"
#include "rules/sync.h"

namespace game {
namespace {

constexpr std::string_view match = "getArenaMatch";

// The settings have ranges of places, "rank1Min" to "rank1Max" and so on: the first that holds this one.
int levelOf(const XSONObject& control, const std::string& range, int last, int unlessThere, int64_t place) {
  for (int lv = 1; lv <= last; ++lv) {
    const auto name = range + std::to_string(lv);
    if (place >= control[name + "Min"].n() && place <= control[name + "Max"].n()) return lv;
  }
  return unlessThere;
}

// What a place wins; the last range also stands for all beyond.
int64_t ofRank(const XSONObject& control, int64_t rank, std::string_view what) {
  constexpr int last = 16;
  return control["rank" + std::to_string(levelOf(control, "rank", last, last, rank)).append(what)].n();
}

}  // namespace

Arena::Arena() { i->r->answers.on("getRankCallback", this, &Arena::getRankCallback); }

int64_t Arena::getPlayerHonor() const { return i->d->db["battles"]["gloryMedals"].n(); }

int Arena::find(Range& range) {
  constexpr int64_t openEnd = 99999;
  const auto honor = getPlayerHonor();
  if (honor == range.honor) return range.found;
  const auto control = i->d->db["gameSettings"]["honorControl"];
  for (int n = 1; n <= range.last; ++n) {
    const auto row = control[std::string(range.prefix) + std::to_string(n)];
    if (!row.exists()) continue;
    const auto most = row["max"].n();
    if (honor < row["min"].n() || honor > (most == 0 && !range.prefix.empty() ? openEnd : most)) continue;
    range.found = n;
    break;
  }
  range.honor = honor;
  return range.found;
}

std::string Arena::getHonorStageNr() const {
  return game::getHonorStageNr(i->d->db["gameSettings"], getPlayerHonor());
}

std::vector<Arena::HonorStage> Arena::read(const Range& range) const {
  const auto control = i->d->db["gameSettings"]["honorControl"];
  const auto row = [&](int n) { return control[std::string(range.prefix) + std::to_string(n)]; };
  std::vector<HonorStage> stages;
  for (int n = 1; row(n).exists(); ++n)
    stages.push_back({row(n)["min"].n(), row(n)["max"].n(), !row(n + 1).exists(), row(n)["reward"].n(0),
                      row(n)["limit"].n(0)});
  return stages;
}

int64_t Arena::getMaxHonor() const {
  const auto& db = i->d->db;
  return db["gameSettings"]["pvpControl"]["maxHonor" + std::to_string(db["buildings"]["barrackLv"].n())].n();
}

int64_t Arena::getHonorRewardsCountdown() const {
  return i->d->db["playerInfo"]["honorNextReward"].n() - i->d->serverTime;
}

void Arena::getHonorRewards() {
  if (getHonorRewardsCountdown() > 0 || !playerHonorRank_) return;
  const auto hours = i->d->db["gameSettings"]["honorRewardControl"]["rewardPeriod"].n();
  auto prizes = i->rewards->getScrollItems();
  prizes[0] = {RewardKind::gem, getHonorRankGemNumber(*playerHonorRank_)};
  i->d->db["playerInfo"].SetField("honorNextReward", i->d->serverTime + hours * hourMs);
  i->rewards->claimRewards(prizes);
  i->d->syncLocalDB();
}

int64_t Arena::getHonorRankGemNumber(int64_t rank) const {
  return ofRank(i->d->db["gameSettings"]["honorRewardControl"], rank, "Gem");
}

XSONObject Arena::period() const { return i->d->db["playerInfo"]["arena"]; }
XSONObject Arena::control(std::string_view part) const {
  return i->d->db["gameSettings"]["arenaControl"][part];
}

void Arena::checkArenaReset() {
  constexpr int64_t length = 20 * hourMs;
  if (auto info = i->d->db["playerInfo"]; !info.HasField("arena"))
    info.SetField("arena", XSONObject::obj(
                               {{"arenaCoin", 0}, {"arenaNextReward", i->d->serverTime}, {"nextReset", 0}}));
  if (getResetCountdown() >= 0) return;
  period().SetField("searchTimes", 1);
  period().SetField("attackTimes", 1);
  period().SetField("nextReset", i->d->serverTime + length);
  i->sync->setArenaData();
}

int64_t Arena::getResetCountdown() const { return period()["nextReset"].n() - i->d->serverTime; }

int64_t Arena::getArenaRewardsCountdown() const { return period()["arenaNextReward"].n() - i->d->serverTime; }

bool Arena::isArenaRewardsReady() const {
  return i->opponents->arenaMatchData().exists() && (xDebug::allowDebug || getArenaRewardsCountdown() <= 0);
}

// The stars go by the place as a part of all places.
void Arena::getArenaRewards() {
  constexpr int64_t pause = 8 * hourMs;
  if (!isArenaRewardsReady()) return;
  const auto& match = i->opponents->arenaMatchData();
  const auto rank = match["arenaRank"].n();
  const auto percent = rounded(float(rank) / float(match["arenaSize"].n()));
  const auto rules = control("rewardControl");
  auto prizes =
      i->rewards->getKingAdvantageItem("star" + std::to_string(levelOf(rules, "star", 5, 1, percent)));
  prizes[0] = {RewardKind::arenaCoin, getArenaRankCoinNumber(rank)};
  prizes[1] = {RewardKind::gem, getArenaRankGemNumber(rank)};
  period().SetField("arenaNextReward", i->d->serverTime + pause);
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

void Arena::decArenaAttackCost() {
  const auto cost = getArenaAttackCost();
  if (cost.resource == "gem") {
    i->resources->incGem(-cost.amount);
    i->analysis->analysisEvent("GemCostArenaAttack", "", "", -cost.amount);
  } else {
    i->resources->decTimeSand(cost.amount);
  }
  period()["attackTimes"].IncNumber(1);
  i->sync->setArenaData();
}

void Arena::returnArenaAttackCost(const Cost& paid) {
  paid.resource == "gem" ? i->resources->incGem(paid.amount) : i->resources->incTimeSand(paid.amount);
  period().SetField("attackTimes", std::max<int64_t>(1, period()["attackTimes"].n() - 1));
  i->sync->setArenaData();
}

bool Arena::isArenaSearchTSEnough() const {
  return i->d->db["playerInfo"]["timeSand"]["curPoints"].n() >= getArenaSearchCost();
}

// A battle in the arena brings new ones, too.
bool Arena::isMatchAwaited() const { return i->r->isAwaited(match) || !i->attack->canBattle(); }

void Arena::getFirstMatch() {
  if (!i->opponents->arenaMatchData().exists()) i->r->queue(match);
}

void Arena::reMatch() {
  const auto cost = getArenaSearchCost();
  if (!isArenaSearchTSEnough()) return;
  const auto refused = [this, cost](const BSONObject&) {
    i->resources->incTimeSand(cost);
    i->d->syncLocalDB();
    u->say("ArenaRefused", Tone::bad);
  };
  if (!i->r->queue(match, {}, refused)) return;
  i->resources->decTimeSand(cost);
  i->d->syncLocalDB();
}

int64_t Arena::getArenaRankCoinNumber(int64_t rank) const {
  return ofRank(control("rewardControl"), rank, "Coin");
}
int64_t Arena::getArenaRankGemNumber(int64_t rank) const {
  return ofRank(control("rewardControl"), rank, "Gem");
}

void Arena::getRankCallback(BSONObject answer) {
  if (!Answers::isSuccess(answer)) return;  // it is asked for again by itself
  playerHonorRank_ = answer["playerHonorRank"].n();
  rankData_ = answer;
  ++revision_;
}

}  // namespace game
