#include "rules/arena.h"

#include "battle/rewards.h"
#include "data/database.h"
#include "data/durations.h"
#include "net/remote_database_x.h"
#include "rules/rewards.h"

namespace game {
namespace {

// What a place wins: the settings have sixteen ranges of places, and the last also stands for all beyond.
int64_t ofRank(const XSONObject& control, int64_t rank, std::string_view what) {
  constexpr int last = 16;
  const auto member = [&](int lv, std::string_view name) {
    return control["rank" + std::to_string(lv).append(name)].n();
  };
  int lv = 1;
  while (lv < last && (rank < member(lv, "Min") || rank > member(lv, "Max"))) ++lv;
  return member(lv, what);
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
int64_t Arena::getArenaRankCoinNumber(int64_t rank) const {
  return ofRank(i->d->db["gameSettings"]["arenaControl"]["rewardControl"], rank, "Coin");
}
int64_t Arena::getArenaRankGemNumber(int64_t rank) const {
  return ofRank(i->d->db["gameSettings"]["arenaControl"]["rewardControl"], rank, "Gem");
}

void Arena::getRankCallback(BSONObject answer) {
  if (answer["request"].str() != "success") return;
  playerHonorRank_ = answer["playerHonorRank"].n();
  rankData_ = answer;
  ++revision_;
}

}  // namespace game
