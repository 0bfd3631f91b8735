#include "rules/missions.h"

#include <algorithm>

#include "engine/image.h"
#include "engine/scroll.h"
#include "rules/attack.h"
#include "rules/buildings.h"
#include "rules/honor.h"
#include "rules/messages.h"
#include "rules/opponents.h"
#include "rules/rewards.h"
#include "rules/tasks.h"
#include "rules/training.h"
#include "rules/vip.h"
#include "tests/play/played.h"
#include "tests/server/test_client.h"
#include "ui/amount.h"
#include "ui/badges.h"
#include "ui/popups.h"
#include "ui/rank_row.h"
#include "ui/tabs.h"

namespace game {
namespace {

constexpr double day = 24 * 3600;

// Quests, tasks of the day, missions and ranks as a person plays them.
class MissionsPlayed : public Played {
 protected:
  void openPage(const char* screen, const char* page) {
    u()->open(screen);
    stage->find(screen)->get<Tabs>()->openPage(page);
    stage->step(15);
  }
  XSONObject info() { return db()["playerInfo"]; }
  int64_t gems() { return info()["gem"].n(); }
  int64_t letters(const char* type) {
    int64_t count = 0;
    for (const auto& [unused, letter] : db()["interact"]["messages"])
      count += letter["msgType"].str("") == type;
    return count;
  }
  int64_t ownScore() {
    i()->missions->askRanks();
    until([&] { return !i()->r->isAwaited("getMissionRanks"); });
    for (const auto& [unused, row] : i()->missions->ranks(Missions::kinds[0]))
      if (row["username"].str() == i()->d->username) return row["score"].n();
    return 0;
  }
  void awaitAnswer(const char* command) {
    until([&] { return !i()->r->isAwaited(command); });
  }
};

TEST_F(MissionsPlayed, ATaskOfTheDayPaysOnceADay) {
  playAs("captain");
  stage->step(40);
  u()->open("dailyTaskUI");
  stage->step(15);
  i()->tasks->claimDailyTask("task1");
  EXPECT_TRUE(i()->rewards->onShow().empty());  // the task isn't finished yet

  Training::Amounts fifty{};
  fifty[UnitType::heavyInfantry] = 50;
  ASSERT_TRUE(i()->training->train(fifty));
  stage->step();
  picture("daily-tasks");
  stage->tapRow("dailyTasks", 0);
  EXPECT_EQ(i()->rewards->onShow().size(), 10u);
  stage->step(60);
  stage->tap("okTitle");
  i()->vip->incVIPPoints(1);  // its heartbeat is under way when the next reward is claimed
  until([&] { return i()->r->isBusy && i()->r->currentCommand == "heartbeat"; });
  stage->tap("claimDaily");
  EXPECT_FALSE(i()->tasks->isDailyRewardReady());
  // The server gets the VIP point of a reward together with the rest of it.
  const auto points = [](const XSONObject& tree) { return tree["playerInfo"]["vip"]["currentPoints"].n(); };
  until([&] { return points(onServer()) == points(db()); });
  EXPECT_EQ(onServer()["tasks"]["task13"]["assigned"].n(), 0);
  heartbeat();
  expectAgreement();

  playAs("captain");
  EXPECT_TRUE(info()["dailyTask"]["task1"]["rewarded"].b());
  EXPECT_FALSE(i()->tasks->isDailyRewardReady());
  pass(day);
  stage->step(35);
  EXPECT_EQ(info()["dailyTask"]["task1"]["current"].n(), 0);
  EXPECT_TRUE(i()->tasks->isDailyRewardReady());
}

TEST_F(MissionsPlayed, AQuestPaysOnceThoughTheGameIsKilled) {
  playAs("settler");
  stage->step(200);
  u()->badges->newTaskDone = false;
  const auto buildings = i()->buildings->all();
  const auto palace =
      std::ranges::find_if(buildings, [](const auto& b) { return b.record["type"].str() == "Palace"; });
  ASSERT_TRUE(i()->buildings->upgrade(palace->id));
  pass(double(i()->buildings->getUpgrade(palace->id)->seconds) + 1);
  until([&] { return u()->badges->newTaskDone; });
  stage->tap("BtnMission/button");
  stage->step(15);
  EXPECT_FALSE(u()->badges->newTaskDone);
  picture("quests");

  const auto id = i()->tasks->quests().front();
  const auto row = i()->tasks->getQuestInfo(id);
  const auto before = gems();
  stage->tapRow("questList", 0, "claimButton");
  EXPECT_EQ(gems(), before + row["gem"].n());
  EXPECT_NE(i()->tasks->quests().front(), id);
  stage->step(2);

  stage.reset();  // killed, before any heartbeat
  startGame();
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  untilPlaying();
  EXPECT_EQ(gems(), before + row["gem"].n());
  EXPECT_FALSE(i()->tasks->claim(id));

  sidesMayDiffer = true;
  for (auto [unused, task] : db()["tasks"]) task.SetField("rewarded", 1);
  openPage("missionUI", "quest");
  EXPECT_TRUE(stage->find("noQuests")->isVisible());
  picture("no quests");
}

TEST_F(MissionsPlayed, WhateverThePlayerDoesCountsForAllMissionsOnce) {
  playAs("captain");
  i()->opponents->findMatch();
  until([&] { return u()->popups->isOpen() && i()->sync->hasSentAll(); });
  ASSERT_TRUE(i()->attack->attack());
  until([&] { return i()->attack->canBattle(); });
  for (const auto& kind : Missions::kinds) EXPECT_EQ(i()->missions->getMissionPoints(kind.policy), 10);
  awaitAnswer("uploadMissionPoints");
  i()->missions->addBetMissionPoints("gem", 95);
  until([&] { return i()->r->isBusy && i()->r->currentCommand == "uploadMissionPoints"; });
  i()->r->commandFailed();  // its answer is lost
  awaitAnswer("uploadMissionPoints");
  EXPECT_EQ(ownScore(), 200);

  openPage("missionUI", "mission");
  const auto money = info()["money"]["curPoints"].n(), sand = info()["timeSand"]["curPoints"].n();
  stage->tapRow("missionList", 0, "claimButton");
  EXPECT_GE(info()["money"]["curPoints"].n(), money + 10'000);
  EXPECT_GE(info()["timeSand"]["curPoints"].n(), sand + 3'000);
  stage->step(20);
  picture("missions");
  EXPECT_FALSE(i()->missions->isMissionClaimable(4));
  EXPECT_TRUE(i()->missions->isMissionClaimable(8));
}

TEST_F(MissionsPlayed, PrizesComeAsLettersWhenAMissionEnds) {
  playAs("emperor");
  i()->missions->addBetMissionPoints("gem", 4000);
  awaitAnswer("uploadMissionPoints");
  const auto solo = letters("SoloMission");
  const auto first = i()->missions->getMissionStages(4)[0].reward;
  const auto announced = i()->missions->getPrize(Missions::kinds[2], 1);
  pass(day + 3600);
  heartbeat();
  stage->step(5);
  EXPECT_EQ(i()->missions->getMissionPoints(4), 0);
  EXPECT_EQ(i()->missions->getMissionStages(4)[0].reward, first * 3 / 2);
  EXPECT_EQ(letters("SoloMission"), solo + 1);
  ASSERT_EQ(letters("NationMission"), 1);
  const auto before = gems(), all = int64_t(db()["interact"]["messages"].Count());
  const auto claim = [&] {
    for (const auto& [unused, letter] : db()["interact"]["messages"])
      if (letter["msgType"].str("") == "NationMission") i()->messages->claimRewards(letter["umid"].str());
    EXPECT_EQ(gems(), before + announced);
  };
  claim();
  playAs("emperor");  // the server hasn't heard of the claim: the letter is there again
  stage->step(5);
  EXPECT_EQ(letters("NationMission"), 1);
  EXPECT_EQ(db()["interact"]["messages"].Count(), all);
  claim();
  heartbeat();
  playAs("emperor");
  stage->step(5);
  EXPECT_EQ(letters("NationMission"), 0);
  EXPECT_EQ(gems(), before + announced);
}

TEST_F(MissionsPlayed, RankingsStayWhereTheyWereScrolledWhenTheyAreRefreshed) {
  TestClient rival(server);
  const std::string name = "<color=#FF0000>x</color>";
  rival.enroll(name, "secret1");
  rival.ask("UploadMissionPoints",
            XSONObject::obj({{"missionPoints", XSONObject::obj({{"points", 10'000}, {"playerMission", 1}})},
                             {"syncKey", "k"}}));
  playAs("captain");
  stage->step(5);
  stage->tap("honorStageIcon");
  stage->step(15);
  picture("honour");
  EXPECT_EQ(u()->popups->top()->name(), "honorStageUI");
  openPage("missionUI", "missionRank");
  awaitAnswer("getMissionRanks");
  stage->step(10);
  picture("mission-ranks");
  stage->tap("nationRankTab");
  stage->step(5);
  const auto& fourth = *stage->find("nationRankPage/ranks")->below()[3]->get<RankRow>();
  EXPECT_EQ(fourth.prizes[0]->number->text(), "- -");
  picture("nation-ranks");

  openPage("rankUI", "player");
  awaitAnswer("getRank");
  stage->step(10);
  const auto list = stage->find("playerPage/ranks");
  for (const auto& row : list->below())
    EXPECT_EQ(row->get<Image>()->tint() == engine::colourNamed("chosen"),
              row->get<RankRow>()->who->text() == "captain");
  const auto view = list->parent()->get<Scroll>();
  view->scrollTo(*list->below()[70]);
  stage->step();
  const auto place = list->below()[70]->position().y;
  for (int k = 0; k < 2; ++k) {
    const auto before = i()->honor->rankData();
    stage->pass(31);
    until([&] { return !i()->honor->rankData().isSame(before); });
    stage->step(3);
  }
  EXPECT_EQ(list->below()[70]->position().y, place);
  picture("ranks");

  heartbeat();  // above, only the client's clock went on
  const auto before = gems();
  stage->tap("honorChest/chest");
  EXPECT_EQ(gems(), before + i()->honor->getHonorRankGemNumber(*i()->honor->playerHonorRank()));
  EXPECT_GT(i()->honor->getHonorRewardsCountdown(), 0);
  i()->honor->getHonorRewards();
  EXPECT_EQ(gems(), before + i()->honor->getHonorRankGemNumber(*i()->honor->playerHonorRank()));
  pass(day);
  EXPECT_LE(i()->honor->getHonorRewardsCountdown(), 0);
}

// A row may have nothing but its rank.
TEST_F(MissionsPlayed, RankingsShowDashesForWhatARowLacks) {
  playAs("captain");
  for (const auto& [page, list] : {std::pair<std::string, const char*>("player", "playerRank"),
                                   {"brotherhood", "brotherhoodRank"},
                                   {"arena", "arenaRank"},
                                   {"worldWar", "worldDominationRank"}}) {
    openPage("rankUI", page.c_str());
    until([&] { return !i()->r->isAwaited("getRank"); });
    auto first = i()->honor->rankData()[list][0];
    for (const auto& name : first.keys())
      if (name != "rank") first.RemoveField(name);
    stage->step(3);
    const auto& rows = stage->find(page + "Page/ranks")->below();
    ASSERT_GE(rows.size(), 12u) << page;
    const auto& row = *rows[0]->get<RankRow>();
    for (const auto& words : {row.who, row.nationCode}) EXPECT_EQ(words->text(), "- -") << page;
  }
  picture("a gap in the ranks");
}

}  // namespace
}  // namespace game
