#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "engine/text.h"
#include "net/remote_database_x.h"
#include "rules/arena.h"
#include "rules/cities.h"
#include "rules/honor.h"
#include "screens/common/ranked.h"
#include "ui/amount.h"
#include "ui/ready_chest.h"
#include "ui/rows.h"

namespace game {
namespace {

// Keeps the rankings fresh while a screen shows them.
class FreshRanks : public GameComponent {
 public:
  void shown() override { i->analysis->analysisEvent("CheckRank", "", "", 1); }
  void eachFrame() override {
    constexpr int64_t period = 30 * secondMs;
    if (i->d->serverTime < next_) return;
    next_ = i->d->serverTime + period;
    i->r->queue("getRank");
  }

 private:
  int64_t next_ = 0;  // server time; opening the screen again does not send a request sooner
};
COMPONENT(FreshRanks);

// The rankings of players and brotherhoods, with the player's own place and the chest for it.
class CtlRankUI : public GameComponent {
 public:
  SCENE(Object, arenaTab);
  SCENE(ReadyChest, honorChest);
  SCENE(Text, honorRankTitle);
  SCENE(Amount, honorPrize);
  ACTIONS(getHonorRewards);

  void eachFrame() override;
  void getHonorRewards() { i->honor->getHonorRewards(); }
};
COMPONENT(CtlRankUI);

void CtlRankUI::eachFrame() {
  const auto& db = i->d->db;
  arenaTab->show(db["buildings"]["palaceLv"].n() >=
                 db["gameSettings"]["pvpControl"]["arenaUnlockPalaceLv"].n());
  const auto rank = i->honor->playerHonorRank();
  honorChest->set(rank ? std::optional(i->honor->getHonorRewardsCountdown()) : std::nullopt);
  honorRankTitle->setText(text("HonorRank", {rank ? std::to_string(*rank) : "- -"}));
  honorPrize->set(rank ? i->honor->getHonorRankGemNumber(*rank) : 0);
}

// One of the rankings.
class CtlRankList : public GameComponent {
 public:
  SCENE(std::string, list);  // its name in the server's answer
  SCENE(Object, ranks);

  void eachFrame() override;

 private:
  RankShown ranked(const XSONObject& row, int64_t position) const;
};
COMPONENT(CtlRankList);

void CtlRankList::eachFrame() {
  const auto& answer = i->honor->rankData();
  // The world war's ranking also comes with the data of cities.
  const auto all = list == "worldDominationRank" ? i->cities->wwBrotherhoodRankArray()
                   : answer.exists()             ? answer[list]
                                                 : answer;
  std::vector<RankShown> rows;
  if (all.exists())
    for (const auto& [unused, row] : all) rows.push_back(ranked(row, int64_t(rows.size()) + 1));
  showRows<RankRow>(ranks, "RankRow", rows);
}

RankShown CtlRankList::ranked(const XSONObject& row, int64_t position) const {
  const auto place = row["rank"].n(position);
  if (list == "playerRank") {
    auto player = rankedPlayer(row, place);
    player.points = row["gloryMedals"].n(0);
    player.prizes = {{"gem", i->honor->getHonorRankGemNumber(place)}};
    return player;
  }
  if (list == "arenaRank") {
    auto player = rankedPlayer(row, place);
    player.prizes = {{"arenaCoin", i->arena->getArenaRankCoinNumber(place)},
                     {"gem", i->arena->getArenaRankGemNumber(place)}};
    return player;
  }
  auto brotherhood = rankedBrotherhood(row, place);
  brotherhood.points = row[list == "brotherhoodRank" ? "gloryMedals" : "score"].n(0);
  return brotherhood;
}

}  // namespace
}  // namespace game
