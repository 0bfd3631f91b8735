#include <algorithm>

#include "data/constants.h"
#include "data/database.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/council.h"
#include "rules/missions.h"
#include "screens/common/ranked.h"
#include "texts/council_texts.h"
#include "texts/resource_texts.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "ui/rows.h"

namespace game {
namespace {

// Quests, the missions that run, and who is best in them. While it is open, the server is asked for that.
class CtlMissionUI : public GameComponent {
 public:
  void shown() override { i->missions->askRanks(); }
  void eachFrame() override {
    if (again_.due()) i->missions->askRanks();
  }

 private:
  engine::Every again_{10};
};
COMPONENT(CtlMissionUI);

// A prize on the way, above the points that it takes.
class CtlMissionStage : public GameComponent {
 public:
  SCENE(ItemTile, prize);
  SCENE(Image, claimed);
  SCENE(Text, neededPoints);

  void fill(const Missions::Stage& stage) {
    prize->fill({.picture = u->resourceTexts->getResourceIcon(stage.resource),
                 .quality = stage.isClaimable() ? "Green" : "",
                 .count = stage.reward});
    prize->picture->setAvailable(stage.isReached);
    claimed->show(stage.isClaimed);
    neededPoints->setText(std::to_string(stage.neededPoints));
  }
};
COMPONENT(CtlMissionStage);

// A mission that runs, in the colour of its tier.
class CtlMissionItem : public GameComponent {
 public:
  SCENE(Text, missionTitle, missionCountdown, missionContent, missionPoints);
  SCENE(Object, stages);
  SCENE(Image, missionProcess);
  SCENE(Button, claimButton);
  ACTIONS(claimRewards);

  void fill(int policy);
  void claimRewards() { i->missions->claimMissionRewards(index_); }

 private:
  int index_ = 0;
};
COMPONENT(CtlMissionItem);

void CtlMissionItem::fill(int policy) {
  constexpr const char* tiers[] = {"bronzeCard", "silverCard", "goldCard", "diamondCard", "crimsonCard"};
  index_ = policy;
  const auto runs = i->council->getCouncilPolicyFuncNum(policy);
  get<Image>()->setSprite(tiers[std::clamp<int64_t>(runs, 1, std::size(tiers)) - 1]);
  const auto& texts = *u->councilTexts;
  missionTitle->setText(texts.getMissionTitle(policy));
  missionCountdown->setText(texts.getMissionCountdown(policy));
  missionContent->setText(texts.getMissionDesc(policy));
  missionPoints->setText(getNumberText(i->missions->getMissionPoints(policy)));
  missionProcess->setFill(i->missions->getMissionProcess(policy));
  showRows<CtlMissionStage>(stages, "MissionStage", i->missions->getMissionStages(policy));
  setUsable(*claimButton, i->missions->isMissionClaimable(policy));
}

class CtlMissionCards : public GameComponent {
 public:
  SCENE(Object, missionList);
  SCENE(Text, missionNotStartedHint);

  void eachFrame() override {
    std::vector<int> running;
    for (const auto& kind : Missions::kinds)
      if (i->council->getCouncilMissionStatus(kind.policy)) running.push_back(kind.policy);
    showRows<CtlMissionItem>(missionList, "MissionItem", running);
    missionList->show(!running.empty());
    missionNotStartedHint->show(running.empty());
  }
};
COMPONENT(CtlMissionCards);

// The best of one mission, and what their places will win.
class CtlMissionRanks : public GameComponent {
 public:
  SCENE(int, index);  // the policy of the mission
  SCENE(Object, started, ranks);
  SCENE(Text, notStarted, caption, countdown);

  void eachFrame() override;

 private:
  std::vector<RankShown::Prize> prizes(const Missions::Kind& kind, int place) const;
};
COMPONENT(CtlMissionRanks);

void CtlMissionRanks::eachFrame() {
  const auto& kind = *std::ranges::find(Missions::kinds, index, &Missions::Kind::policy);
  const bool runs = i->council->getCouncilMissionStatus(index);
  started->show(runs);
  notStarted->show(!runs);
  notStarted->setText(text(std::string(kind.name) + "NotStarted"));
  if (!runs) return;
  caption->setText(text(std::string(kind.name) + "Countdown"));
  countdown->setText(u->councilTexts->getMissionCountdown(index));

  std::vector<RankShown> rows;
  for (const auto& [unused, row] : i->missions->ranks(kind)) {
    const int place = int(rows.size()) + 1;
    auto shown =
        kind.who == "uuid" ? rankedPlayer(row, place)
        : kind.who == "ubid"
            ? rankedBrotherhood(row, place)
            : RankShown{.place = place, .nation = row["nation"].str(), .name = text(row["nation"].str())};
    shown.points = row["score"].n();
    shown.prizes = prizes(kind, place);
    rows.push_back(std::move(shown));
  }
  showRows<RankRow>(ranks, "RankRow", rows);
}

std::vector<RankShown::Prize> CtlMissionRanks::prizes(const Missions::Kind& kind, int place) const {
  std::vector<RankShown::Prize> prizes;
  const auto amount = i->missions->getPrize(kind, place);
  for (const auto& resource : i->missions->getPrizeResources(kind))
    prizes.push_back({u->resourceTexts->getResourceIcon(resource), amount});
  return prizes;
}

struct Deed {
  std::string name, icon, amount, points;
};

class MissionDeed : public engine::Component {
 public:
  SCENE(Text, deed, amount, points);
  SCENE(Image, icon);

  void fill(const Deed& shown) {
    deed->setText(shown.name);
    icon->setSprite(shown.icon);
    amount->setText(shown.amount);
    points->setText(shown.points);
  }
};
COMPONENT(MissionDeed);

// What brings how many points.
class CtlMissionInfoUI : public GameComponent {
 public:
  SCENE(Object, deeds);
  void eachFrame() override;
};
COMPONENT(CtlMissionInfoUI);

void CtlMissionInfoUI::eachFrame() {
  const auto control = i->d->db["gameSettings"]["missionControl"];
  const auto points = [&](const char* deed, const char* kind) {
    return "+" + std::to_string(control[deed][kind].n());
  };
  std::vector<Deed> rows = {{text("Bet"), "money", "", points("bet", "gold")},
                            {text("Bet"), "gem", "", points("bet", "gem")},
                            {text("MatchBattle"), "attack", "", points("battle", "pvp")},
                            {text("Campaign"), "map", "", points("battle", "pve")}};
  for (const char* resource : {"money", "material", "timeSand", "civilizationRes"})
    rows.push_back({text("DonateToBro"), u->resourceTexts->getResourceIcon(resource),
                    std::to_string(control["donate"][resource].n()), "+1"});
  showRows<MissionDeed>(deeds, "MissionDeed", rows);
}

}  // namespace
}  // namespace game
