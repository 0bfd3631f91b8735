#include "data/numbers.h"
#include "engine/text.h"
#include "rules/vip.h"
#include "screens/common/ranked.h"
#include "ui/rows.h"
#include "worldmap/battlefields.h"

namespace game {
namespace {

struct MapRank {
  RankShown who;
  XSONObject row;  // as the server sends it
};

// A row in a ranking of the battlefield, with the parts of its score.
class RTSRankRow : public GameComponent {
 public:
  SCENE(Text, occupyPoints, damageValue, damagePoints, totalPoints, vip);

  void fill(const MapRank& rank);
};
COMPONENT(RTSRankRow);

void RTSRankRow::fill(const MapRank& rank) {
  get<RankRow>()->fill(rank.who);
  const auto number = [&](const char* part) {
    return rank.row[part].exists() ? getNumberText(rank.row[part].n()) : "- -";
  };
  totalPoints->setText(number("score"));
  damagePoints->setText(number("damageScore"));
  damageValue->setText(number("damageValue"));
  occupyPoints->setText(number("occupyScore"));
  vip->show(rank.row["username"].exists());
  vip->setText("VIP " + std::to_string(i->vip->getVIPLevelByPoints(rank.row["vipPoints"].n(1))));
}

// One of the rankings of the battlefield on show. `RTSMap` requests them once a minute.
class RTSRankList : public GameComponent {
 public:
  SCENE(std::string, list);  // its name in the server's answer
  SCENE(Object, ranks);

  void eachFrame() override;

 private:
  RankShown ranked(const XSONObject& row, int64_t place) const;
};
COMPONENT(RTSRankList);

void RTSRankList::eachFrame() {
  std::vector<MapRank> rows;
  const auto all = i->battlefields->ranks();
  if (all.exists() && all[list].exists())
    for (const auto& [none, row] : all[list]) rows.push_back({ranked(row, int64_t(rows.size()) + 1), row});
  showRows<RTSRankRow>(ranks, "RTS/RTSRank", rows);
}

RankShown RTSRankList::ranked(const XSONObject& row, int64_t place) const {
  if (list == "Player") return rankedPlayer(row, place);
  if (list == "Bro") return rankedBrotherhood(row, place);
  return rankedNation(row["id"].str(""), place);
}

}  // namespace
}  // namespace game
