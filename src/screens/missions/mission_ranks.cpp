#include <algorithm>

#include "data/database.h"
#include "engine/text.h"
#include "rules/council.h"
#include "rules/missions.h"
#include "screens/common/ranked.h"
#include "texts/council_texts.h"
#include "texts/resource_texts.h"
#include "ui/rows.h"

namespace game {
namespace {

// The ranking of one mission, with the prizes of each place.
class CtlMissionRanks : public GameComponent {
 public:
  SCENE(int, index);  // the policy of the mission
  SCENE(Object, notStarted, started, ranks);
  SCENE(Text, caption, countdown);

  void eachFrame() override;

 private:
  RankShown who(const Missions::Kind& kind, const XSONObject& row, int place) const;
  std::vector<RankShown::Prize> prizes(const Missions::Kind& kind, int place) const;
};
COMPONENT(CtlMissionRanks);

void CtlMissionRanks::eachFrame() {
  const auto& kind = *std::ranges::find(Missions::kinds, index, &Missions::Kind::policy);
  const bool runs = i->council->getCouncilMissionStatus(index);
  started->show(runs);
  notStarted->show(!runs);
  if (!runs) return;
  caption->setText(text(std::string(kind.name) + "Countdown"));
  countdown->setText(u->councilTexts->getMissionCountdown(index));

  std::vector<RankShown> rows;
  for (const auto& [unused, row] : i->missions->ranks(kind)) {
    const int place = int(rows.size()) + 1;
    rows.push_back(who(kind, row, place));
    rows.back().own = false;  // no row is highlighted here
    rows.back().points = row["score"].n(0);
    rows.back().prizes = prizes(kind, place);
  }
  showRows<RankRow>(ranks, "RankRow", rows);
}

RankShown CtlMissionRanks::who(const Missions::Kind& kind, const XSONObject& row, int place) const {
  if (kind.who == "uuid") return rankedPlayer(row, place);
  if (kind.who == "ubid") return rankedBrotherhood(row, place);
  return rankedNation(row["nation"].str(""), place);
}

// Only the first three brotherhoods and nations win something.
std::vector<RankShown::Prize> CtlMissionRanks::prizes(const Missions::Kind& kind, int place) const {
  constexpr int winners = 3;
  if (kind.who != "uuid" && place > winners) return {{}};
  std::vector<RankShown::Prize> prizes;
  const auto amount = i->missions->getPrize(kind, place);
  for (const auto& resource : i->missions->getPrizeResources(kind))
    prizes.push_back({u->resourceTexts->getResourceIcon(resource), amount});
  return prizes;
}

}  // namespace
}  // namespace game
