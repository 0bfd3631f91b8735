#include "rules/arena.h"

#include "battle/rewards.h"
#include "data/database.h"
#include "net/remote_database_x.h"

namespace game {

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

void Arena::getRankCallback(BSONObject answer) {
  if (answer["request"].str() != "success") return;
  playerHonorRank_ = answer["playerHonorRank"].n();
  rankData_ = answer;
  ++revision_;
}

}  // namespace game
