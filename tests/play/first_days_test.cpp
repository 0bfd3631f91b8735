#include <algorithm>

#include "data/building_kinds.h"
#include "data/durations.h"
#include "engine/camera.h"
#include "rules/attack.h"
#include "rules/buildings.h"
#include "rules/guide.h"
#include "rules/missions.h"
#include "rules/opponents.h"
#include "rules/tasks.h"
#include "rules/training.h"
#include "tests/play/played.h"
#include "ui/popups.h"
#include "ui/toasts.h"
#include "ui/wait.h"

namespace game {
namespace {

// A new player from the first start to a palace of level 5, at the world's normal speed; the test only skips
// the waiting.
class FirstDays : public Played {
 protected:
  FirstDays() : Played({.readyCity = false}) {}

  void beginAsNewcomer() {
    startFromLoading();
    stage->tapRow("itemList", 0, "enterBtn");
    stage->step();
    stage->tap("BtnTrial");
    until([&] { return i()->isCityReady(); });
    stage->step(3);
    for (Rounds rounds; i()->phase == Phase::tutorial && !HasFailure(); ++rounds) {
      stage->tap("nextButton");
      stage->step(8);
    }
  }

  int64_t levelOf(std::string_view type) const {
    int64_t lv = 0;
    for (const auto& [id, record] : i()->buildings->all())
      if (record["type"].str() == type) lv = std::max(lv, record["lv"].n());
    return lv;
  }

  // Upgrades the first building of this type that is idle, by taps on the screen; false if it can't be
  // upgraded now.
  bool upgradeOne(std::string_view type) {
    u()->popups->closeAll();
    stage->step(2);
    for (const auto& [id, record] : i()->buildings->all()) {
      if (record["type"].str() != type || record["upgrading"].b()) continue;
      const auto next = i()->buildings->getUpgrade(id);
      if (!next || i()->buildings->getBuildingUpgradeQuota() < 1) return false;
      u()->popups->openButtons(id);
      stage->step(10);
      stage->tap("buttonUpgrade");
      stage->step(10);
      EXPECT_EQ(stage->find("buildingUpgradeUI/upgradeButton")->isVisible(), next->isPossible());
      if (next->isPossible()) stage->tap("buildingUpgradeUI/upgradeButton");
      stage->step(3);
      u()->popups->closeAll();
      return next->isPossible();
    }
    return false;
  }

  // Does what the guide says. When it says nothing, closes what is open, or asks for the next lesson, which
  // is never the same as the last.
  void followGuide() {
    const bool isGuideShown = guideAppears();
    if (stage->find("noteButton")->isVisible()) return tapWhenUsable("noteButton");
    if (isGuideShown) {
      const auto at = guidesHand()->position();
      return stage->tapAt(Vec2{at.x, at.y} + engine::screenSize() * 0.5f);
    }
    if (u()->popups->isOpen()) return u()->popups->closeAll();
    const auto lesson = i()->guide->openLesson();
    EXPECT_NE(std::exchange(lastLesson_, lesson), lesson);
    stage->tap("guideBar");
  }

  void openQuests() {
    u()->popups->closeAll();
    stage->step(2);
    stage->tap("BtnMission/button");
    stage->step(12);
    stage->tap("questTab");
    stage->step(3);
  }

  // Claims the rewards of finished quests, then upgrades the buildings that the others ask for.
  void followQuests() {
    openQuests();
    for (Rounds rounds; i()->tasks->isQuestFinished(i()->tasks->quests().front()); ++rounds) {
      stage->tapRow("questList", 0, "claimButton");
      stage->step(3);
    }
    for (const auto& id : i()->tasks->quests()) {
      const auto row = i()->tasks->getQuestInfo(id);
      for (const auto& kind : buildingKinds)
        if (row["category"].str() == "buildings" && kind.level() == row["targetObj"].str())
          upgradeOne(kind.name);
    }
  }

  // A quest that is done on another screen has a button that opens it.
  void openQuestScreens() {
    for (size_t row = 0; row < i()->tasks->quests().size(); ++row) {
      openQuests();
      const auto& quest = stage->find("questList")->below()[row];
      if (!quest->find("jumpButton")->isVisible()) continue;
      const auto id = i()->tasks->quests()[row];
      stage->tapRow("questList", row, "jumpButton");
      stage->step(12);
      EXPECT_TRUE(u()->popups->isOpen()) << id;
      EXPECT_NE(u()->popups->top()->name(), "missionUI") << id;
    }
  }

  // Fights one battle, with as many soldiers as the camp holds.
  void raid() {
    Training::Amounts swordsmen{};
    swordsmen[UnitType::heavyInfantry] = i()->training->getFreePopulation(Training::Army::city);
    i()->training->train(swordsmen);
    i()->opponents->findMatch();
    until([&] { return !u()->wait->isWaiting() && i()->sync->hasSentAll(); });
    if (i()->attack->attack()) until([&] { return i()->attack->canBattle(); });
    pass(11);
  }

  // Buys a building in the shop and puts it down at `at`.
  void build(const std::string& type, Vec2 at) {
    u()->popups->closeAll();
    stage->step(2);
    stage->tapAt({900, 200});
    stage->step(12);
    stage->tap("popupShopBuilding/shop" + type + "/btnBuild");
    stage->step(12);
    const auto from = stage->find(type)->position();
    stage->drag(type, at.x - from.x, at.y - from.y);
    stage->step(2);
    stage->tap("TempYes");
    stage->step(2);
    pass(60);
  }

 private:
  std::string lastLesson_;
};

TEST_F(FirstDays, LeadToAPalaceOfLevelFiveWithTheGuide) {
  beginAsNewcomer();
  for (int k = 0; k < 150 && !i()->guide->isIntroOver(); ++k) {
    pass(1.5);
    stage->step(10);
    followGuide();
  }
  EXPECT_TRUE(i()->guide->isIntroOver());
  EXPECT_GT(db()["battles"]["gloryMedals"].n(), 100);
  for (int k = 0; k < 30 && levelOf("Palace") < 5; ++k) {
    followQuests();
    if (k == 3) openQuestScreens();
    pass(600);
  }
  EXPECT_EQ(levelOf("Palace"), 5);
}

// For two hours the player does what the guide says, raids every few minutes, and claims each reward when it
// is ready.
TEST_F(FirstDays, BringNoMoreThanTheStoresHold) {
  beginAsNewcomer();
  const auto full = i()->lng->getLocalizedText("ResouceFull");
  const auto begun = i()->d->serverTime;
  for (int round = 0; i()->d->serverTime < begun + 2 * hourMs && !HasFailure(); ++round) {
    const bool isGuided = !i()->guide->isIntroOver();
    isGuided ? followGuide() : followQuests();
    if (!isGuided && round % 3 == 0) {
      for (const char* store : {"Treasury", "Warehouse"}) upgradeOne(store);
      raid();
    }
    for (const auto& kind : Missions::kinds) i()->missions->claimMissionRewards(kind.policy);
    pass(1.5);
    for (Rounds rounds; u()->toasts->shown(); ++rounds, stage->step(10))
      ASSERT_NE(u()->toasts->shown()->text, full);
    if (!isGuided) pass(120);
  }
  EXPECT_GT(db()["battles"]["wonCount"].n(), 4);
}

// The player ignores the guide and claims nothing, and no notice is ever in the way.
TEST_F(FirstDays, LeadToAPalaceOfLevelFiveWithoutTheGuide) {
  beginAsNewcomer();
  const std::tuple<const char*, float, float> places[] = {
      {"Barrack", 300, 120}, {"Factory", 300, -40}, {"Warehouse", -300, 120}, {"Bank", -300, -40},
      {"Camp", 0, 200},      {"Treasury", 0, -200}, {"EvolutionLab", 500, 40}};
  for (const auto& [type, x, y] : places) build(type, {x, y});
  for (int k = 0; k < 100 && levelOf("Palace") < 5; ++k) {
    if (!upgradeOne("Palace"))
      for (const auto& [type, x, y] : places)
        if (levelOf(type) < levelOf("Palace")) upgradeOne(type);
    pass(600);
  }
  EXPECT_EQ(levelOf("Palace"), 5);
  EXPECT_FALSE(i()->guide->isFinished("n24"));
}

}  // namespace
}  // namespace game
