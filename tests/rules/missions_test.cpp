#include "rules/missions.h"

#include "data/typed_text.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class MissionsOfCouncil : public Ruled {
 protected:
  MissionsOfCouncil() {
    db().SetField("councils",
                  XSONObject::Parse(R"({"current":{"policies":{"nationMission":{"1":"","2":"","3":""}}}})"));
    for (const auto& kind : Missions::kinds) run(kind.policy, 1);
    db()["gameSettings"]["missionControl"].SetField("policy4", XSONObject::Parse(R"({
      "s1":{"neededPoints":100,"rewardType":3,"rewardNumber":5},
      "s2":{"neededPoints":300,"rewardType":4,"rewardNumber":5},
      "s3":{"neededPoints":600,"rewardType":1,"rewardNumber":5}})"));
  }
  XSONObject policies() { return db()["councils"]["current"]["policies"]; }
  void run(int policy, int funcNum) {
    policies().SetField(
        "policy" + std::to_string(policy),
        XSONObject::obj({{"status", 1}, {"funcNum", funcNum}, {"funcStart", now}, {"funcEnd", now + 1000}}));
    i->missions->checkMissionFuncNum();
  }
  XSONObject mission(int policy) { return db()["missions"]["policy" + std::to_string(policy)]; }
};

TEST_F(MissionsOfCouncil, PointsCountInAllRunningMissions) {
  policies()["policy8"].SetField("status", 0);
  i->missions->addBetMissionPoints("luck", 10);  // a kind that the settings don't have
  u->toasts->advance(0.01);
  EXPECT_EQ(u->toasts->shown()->text, "Mission points: +0");
  i->missions->addBattleMissionPoints("pvp");
  i->missions->addBetMissionPoints("gem", 10);
  i->missions->addDonateMissionPoints(XSONObject::obj({{"money", 29999}, {"timeSand", 4999}}));
  EXPECT_EQ(mission(4)["curPoints"].n(), 10 + 20 + 2);
  EXPECT_EQ(mission(8)["curPoints"].n(), 0);
  EXPECT_EQ(mission(14)["curPoints"].n(), 32);
  EXPECT_TRUE(i->r->isQueued("uploadMissionPoints"));

  i->missions->addDonateMissionPoints(XSONObject::obj({{"money", 9999}}));
  i->d->serverTime += 1001;  // all missions are over
  i->missions->addBattleMissionPoints("pvp");
  EXPECT_EQ(mission(4)["curPoints"].n(), 32);
}

TEST_F(MissionsOfCouncil, FillTheirBarByThirds) {
  for (const auto& [points, part] :
       {std::pair(0, 0.f), {100, .333f}, {200, .4995f}, {300, .666f}, {600, 1.f}, {900, 1.f}}) {
    mission(4).SetField("curPoints", points);
    EXPECT_FLOAT_EQ(i->missions->getMissionProcess(4), part) << points;
  }
}

TEST_F(MissionsOfCouncil, PayMoreInLaterRunsAndEachStageOnce) {
  for (const auto& [funcNum, reward] :
       {std::pair(0, 5), {1, 5}, {2, 8}, {3, 10}, {4, 12}, {5, 15}, {9, 15}}) {
    mission(4).SetField("funcNum", funcNum);
    EXPECT_EQ(i->missions->getMissionStages(4)[0].reward, reward) << funcNum;
  }
  mission(4).SetField("curPoints", 600);
  const auto money = info()["money"]["curPoints"].n(), gems = info()["gem"].n();
  i->missions->claimMissionRewards(4);
  EXPECT_FALSE(i->missions->isMissionClaimable(4));
  i->missions->claimMissionRewards(4);
  EXPECT_EQ(info()["money"]["curPoints"].n(), money + 15);
  EXPECT_EQ(info()["gem"].n(), gems + 15);

  run(4, 2);
  EXPECT_EQ(mission(4)["curPoints"].n(), 0);
  EXPECT_FALSE(mission(4)["s1Claimed"].b());
}

TEST_F(MissionsOfCouncil, SendTheBestNationsOneLetterAResult) {
  run(14, 3);
  policies().SetField("nationMission",
                      XSONObject::Parse(R"({"1":"US","2":"CN","USToken":"t1","CNToken":"t1"})"));
  auto letters = db()["interact"]["messages"];
  i->missions->checkNationMissionReward();
  i->missions->checkNationMissionReward();
  ASSERT_EQ(letters.Count(), 1);
  EXPECT_EQ(letters[0]["rewards"]["gem"].n(), 75);  // by the run that ended
  policies()["nationMission"].SetField("CNToken", "t2");
  i->missions->checkNationMissionReward();
  EXPECT_EQ(letters.Count(), 2);
  while (letters.Count() > 0) letters.RemoveAt(0);  // as on another device, which has not seen them
  i->missions->checkNationMissionReward();
  EXPECT_EQ(letters.Count(), 2);
  for (const char* done : {"t2", "t1"}) {
    i->messages->claimRewards(done);
    i->missions->checkNationMissionReward();
    EXPECT_FALSE(info()["nationPrizes"].HasField(done));
  }
}

TEST_F(MissionsOfCouncil, APrizeWithABrokenPlaceIsStillPaid) {
  info().SetField("nationPrizes", XSONObject::Parse(R"({"t1":{"place":1000000,"amount":5,"timeStamp":0}})"));
  i->missions->checkNationMissionReward();
  EXPECT_EQ(i->messages->getMessageByUMID("t1")["rewards"]["gem"].n(), 5);
}

TEST_F(MissionsOfCouncil, ALetterWithQuotesInItsTextIsSaved) {
  i->lng->updateLanguageTable("EN", XSONObject::Parse(R"({"NationMission1st":"[1] has the 12\" guns!"})"));
  info().SetField("nationPrizes", XSONObject::Parse(R"({"t1":{"place":1,"amount":5,"timeStamp":0}})"));
  i->missions->checkNationMissionReward();
  const auto kept = XSONObject::Parse(db()["interact"].ToString());
  EXPECT_TRUE(unescaped(kept["messages"][0]["msg"].str()).ends_with(" has the 12\" guns!"));
}

}  // namespace
}  // namespace game
