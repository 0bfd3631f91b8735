#include "rules/council.h"

#include "rules/cities.h"
#include "rules/tasks.h"
#include "tests/play/played.h"
#include "ui/rank_row.h"

namespace game {
namespace {

class SupremeCouncil : public Played {
 protected:
  int64_t stock() { return db()["brotherhood"]["civilizationRes"].n(); }
  void awaitAnswer(const char* command) {
    until([&] { return !i()->r->isAwaited(command); });
  }
};

TEST_F(SupremeCouncil, TakesKnowledgeAndActivatesPolicies) {
  playAs("emperor");
  stage->tap("BtnCouncil");
  stage->step(2);
  picture("council");
  const auto knowledge = stock(), given = i()->council->getCouncilCivilization();
  EXPECT_FALSE(i()->council->giveKnowledge(knowledge + 1));
  EXPECT_TRUE(i()->council->giveKnowledge(knowledge / 2));
  EXPECT_EQ(stock(), knowledge - knowledge / 2);
  awaitAnswer("donateCivToCouncil");
  heartbeat();
  EXPECT_EQ(i()->council->getCouncilCivilization(), given + knowledge / 2);

  stage->tap("policiesTab");
  stage->step(2);
  picture("policies");
  stage->find("policiesPage")->call("choose", "policy7");  // as a tap on the star of that policy does
  stage->step(2);
  EXPECT_EQ(stage->text("comesFirst"), "Policy 6 comes first.");
  picture("policy ahead");
  EXPECT_FALSE(i()->council->activatePolicy(16));  // the policies before it are missing
  int next = 1;
  while (i()->council->getCouncilPolicyStatus(next) == 1) ++next;
  if (i()->council->getCouncilPolicyRequireCheck(next)) {
    EXPECT_TRUE(i()->council->activatePolicy(next));
    awaitAnswer("councilActivatePolicy");
    heartbeat();
    EXPECT_EQ(i()->council->getCouncilPolicyStatus(next), 1);
  }
  stage->tap("hallOfFameTab");
  stage->step(2);
  picture("hall of fame");
}

TEST_F(SupremeCouncil, RewardsRespectOnceInEightHours) {
  playAs("captain");
  overfill("money");
  const auto gems = db()["playerInfo"]["gem"].n(), money = db()["playerInfo"]["money"]["curPoints"].n();
  const auto respect = i()->council->getCouncilRespect(), price = i()->council->getCouncilRespectPrice();
  // A server may leave this out until the first tribute.
  db()["playerInfo"].RemoveField("councilTributeUntil");
  u()->open("councilRespectUI");
  stage->step(2);
  EXPECT_TRUE(i()->council->payRespect());
  EXPECT_FALSE(i()->council->payRespect());
  awaitAnswer("payRespectToCouncil");
  EXPECT_GE(db()["playerInfo"]["gem"].n(), gems + 5);
  EXPECT_EQ(db()["playerInfo"]["money"]["curPoints"].n(), money - price);
  heartbeat();
  EXPECT_GT(i()->council->getCouncilRespect(), respect);
  restartGame();
  EXPECT_FALSE(i()->council->checkCouncilRespectTime());
  pass(8 * 3600);
  EXPECT_TRUE(i()->council->checkCouncilRespectTime());
}

TEST_F(SupremeCouncil, FinishesItsQuestWhenVisited) {
  playAs("captain");
  i()->tasks->checkTasks();
  std::string quest;
  for (const auto& id : i()->tasks->quests())
    if (i()->tasks->getQuestInfo(id)["category"].str() == "council") quest = id;
  ASSERT_NE(quest, "");
  EXPECT_FALSE(i()->tasks->claim(quest));
  stage->tap("BtnCouncil");
  stage->step(2);
  EXPECT_TRUE(i()->tasks->claim(quest));
  EXPECT_FALSE(i()->tasks->claim(quest));
}

TEST_F(SupremeCouncil, ShowsTheRankingWhileItIsEmpty) {
  playAs("captain");
  sidesMayDiffer = true;
  db()["councils"]["current"].SetField("brotherhoods", XSONObject::arr());
  stage->tap("BtnCouncil");
  until([&] { return stage->find("brotherhoodRankList")->below().size() > 0; });
  EXPECT_TRUE(stage->find("vacancyCover")->isVisible());
  stage->step(10);
  picture("empty council");

  // The latest ranking counts, also one that has come with the data of cities.
  const auto first = [&](const char* list) {
    stage->step();  // the screen asks for rankings as it opens
    awaitAnswer("getRank");
    i()->cities->setBrotherhoodRanks(XSONObject::Parse(R"([{"brotherhoodName":"Owls"}])"));
    stage->step(3);
    return stage->find(list)->below()[0]->get<RankRow>()->who->text();
  };
  EXPECT_EQ(first("brotherhoodRankList"), "Owls");
  u()->open("rankUI");
  stage->find("rankUI")->call("openPage", "worldWar");
  EXPECT_EQ(first("worldWarPage/ranks"), "Owls");
}

}  // namespace
}  // namespace game
