#include "rules/cities.h"
#include "rules/city_war.h"
#include "screens/common/ranked.h"
#include "ui/rows.h"

namespace game {
namespace {

std::vector<RankShown> rowsWithScore(const XSONObject& ranks,
                                     RankShown (*shown)(const XSONObject&, int64_t)) {
  std::vector<RankShown> rows;
  for (const auto& [none, row] : ranks) {
    rows.push_back(shown(row, int64_t(rows.size()) + 1));
    rows.back().points = row["score"].n(0);
  }
  return rows;
}

// The ranking of players in the world war.
class CtlWWPlayerRank : public GameComponent {
 public:
  SCENE(Object, ranks);
  void eachFrame() override {
    showRows<RankRow>(ranks, "RankRow", rowsWithScore(i->cities->wwPlayerRankArray(), rankedPlayer));
  }
};
COMPONENT(CtlWWPlayerRank);

// A brotherhood in the ranking; a press shows the cities that it holds.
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
  void eachFrame() override {
    showRows<CtlWWRankBrotherhoodItem>(ranks, "WorldWar/Brotherhood",
                                       rowsWithScore(i->cities->wwBrotherhoodRankArray(), rankedBrotherhood));
  }
};
COMPONENT(CtlWWBrotherhoodRank);

}  // namespace
}  // namespace game
