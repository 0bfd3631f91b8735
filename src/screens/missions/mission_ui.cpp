#include <algorithm>

#include "data/numbers.h"
#include "engine/button.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/council.h"
#include "rules/missions.h"
#include "texts/council_texts.h"
#include "texts/resource_texts.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "ui/rows.h"

namespace game {
namespace {

// The screen with quests, running missions and their rankings, which it requests again every ten seconds.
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

// A prize of a mission, above the points that it requires.
class CtlMissionStage : public GameComponent {
 public:
  SCENE(ItemTile, prize);
  SCENE(Image, claimed);
  SCENE(Text, reward, neededPoints);

  void fill(const Missions::Stage& stage) {
    prize->fill({.picture = u->resourceTexts->getResourceIcon(stage.resource),
                 .quality = stage.isClaimable() ? "Green" : ""});
    reward->setText(getNumberText(stage.reward));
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
  SCENE(Object, missionList, missionNotStartedHint);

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

}  // namespace
}  // namespace game
