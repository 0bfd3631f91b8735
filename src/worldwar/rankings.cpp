#include "rules/cities.h"
#include "rules/city_war.h"
#include "screens/common/ranked.h"
#include "ui/rows.h"

namespace game {
namespace {

// Who has won most: players.
class CtlWWPlayerRank : public GameComponent {
 public:
  SCENE(Object, ranks);
  void eachFrame() override;
};
COMPONENT(CtlWWPlayerRank);

void CtlWWPlayerRank::eachFrame() {
  std::vector<RankShown> rows;
  for (const auto& [none, row] : i->cities->wwPlayerRankArray()) {
    rows.push_back(rankedPlayer(row, int64_t(rows.size()) + 1));
    rows.back().points = row["score"].n();
  }
  showRows<RankRow>(ranks, "RankRow", rows);
}

// A brotherhood among them; a press shows the cities that it holds.
class CtlWWRankBrotherhoodItem : public GameComponent {
 public:
  ACTIONS(showOccupied);
  void fill(const RankShown& rank) {
    name_ = rank.name;
    get<RankRow>()->fill(rank);
  }
  void showOccupied() {
    i->cityWar->chosen.brotherhood = name_;
    u->openOver("broOccupiedUI");
  }

 private:
  std::string name_;
};
COMPONENT(CtlWWRankBrotherhoodItem);

class CtlWWBrotherhoodRank : public GameComponent {
 public:
  SCENE(Object, ranks);
  void eachFrame() override;
};
COMPONENT(CtlWWBrotherhoodRank);

void CtlWWBrotherhoodRank::eachFrame() {
  std::vector<RankShown> rows;
  for (const auto& [none, row] : i->cities->wwBrotherhoodRankArray()) {
    rows.push_back(rankedBrotherhood(row, int64_t(rows.size()) + 1));
    rows.back().points = row["score"].n();
  }
  showRows<CtlWWRankBrotherhoodItem>(ranks, "WorldWar/Brotherhood", rows);
}

}  // namespace
}  // namespace game
