#include "rules/honor.h"

#include "battle/rewards.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/rank_ranges.h"
#include "net/remote_database_x.h"
#include "rules/cities.h"
#include "rules/rewards.h"

namespace game {

Honor::Honor() { i->r->answers.on("getRankCallback", this, &Honor::getRankCallback); }

int64_t Honor::getPlayerHonor() const { return i->d->db["battles"]["gloryMedals"].n(); }

int Honor::find(Range& range) {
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

std::string Honor::getHonorStageNr() const {
  return game::getHonorStageNr(i->d->db["gameSettings"], getPlayerHonor());
}

std::vector<Honor::HonorStage> Honor::read(const Range& range) const {
  const auto control = i->d->db["gameSettings"]["honorControl"];
  const auto row = [&](int n) { return control[std::string(range.prefix) + std::to_string(n)]; };
  std::vector<HonorStage> stages;
  for (int n = 1; row(n).exists(); ++n)
    stages.push_back({row(n)["min"].n(), row(n)["max"].n(), !row(n + 1).exists(), row(n)["reward"].n(0),
                      row(n)["limit"].n(0)});
  return stages;
}

int64_t Honor::getMaxHonor() const {
  const auto& db = i->d->db;
  return db["gameSettings"]["pvpControl"]["maxHonor" + std::to_string(db["buildings"]["barrackLv"].n())].n();
}

int64_t Honor::rewardPeriod() const {
  return i->d->db["gameSettings"]["honorRewardControl"]["rewardPeriod"].n() * hourMs;
}

int64_t Honor::getHonorRewardsCountdown() const {
  return i->d->timeLeft(i->d->db["playerInfo"], "honorNextReward", rewardPeriod());
}

void Honor::getHonorRewards() {
  if (getHonorRewardsCountdown() > 0 || !playerHonorRank_) return;
  auto prizes = i->rewards->getScrollItems();
  prizes[0] = {RewardKind::gem, getHonorRankGemNumber(*playerHonorRank_)};
  i->d->db["playerInfo"].SetField("honorNextReward", i->d->serverTime + rewardPeriod());
  i->rewards->claimRewards(prizes);
  i->d->syncLocalDB();
}

int64_t Honor::getHonorRankGemNumber(int64_t rank) const {
  return getRankPrize(i->d->db["gameSettings"]["honorRewardControl"], rank, "Gem");
}

void Honor::getRankCallback(BSONObject answer) {
  if (!Answers::isSuccess(answer)) return;  // repeated while a screen shows rankings
  rankData_ = answer;
  playerHonorRank_ = answer["playerHonorRank"].n(playerHonorRank_.value_or(0));
  // The data of cities may come without this ranking.
  if (const auto ranks = answer["worldDominationRank"]; ranks.exists()) i->cities->setBrotherhoodRanks(ranks);
}

}  // namespace game
