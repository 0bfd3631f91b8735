#include "rules/guide.h"

#include "rules/council.h"
#include "rules/production.h"
#include "rules/training.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Notices : public Ruled {
 protected:
  XSONObject marks() { return info()["notice"]; }
};

TEST_F(Notices, ShowUntilTheyAreFinished) {
  i->guide->startNotice("n5");
  EXPECT_EQ(i->guide->active(), "n5");
  i->guide->finishNotice("n20");  // another one, which never began
  EXPECT_EQ(i->guide->active(), "n5");
  i->guide->finishAndStartNotice("n5", "n20");
  EXPECT_EQ(i->guide->active(), "");
  i->guide->startNotice("n10a");
  i->guide->finishActiveNotice();
  EXPECT_TRUE(marks()["n5Finished"].b() && marks()["n20Finished"].b() && marks()["n10aFinished"].b());
}

TEST_F(Notices, AreForTheFirstDayAfterTheTutorial) {
  info().SetField("tutorialFinished", false);
  const auto before = marks().ToString();
  i->guide->startNotice("n5");
  i->guide->finishNotice("n5");
  EXPECT_EQ(marks().ToString(), before);
  info().SetField("tutorialFinished", true);
  i->d->serverTime += 24 * 3600 * 1000;
  for (const char* notice : {"n5", "n33e", "", "never"}) i->guide->startNotice(notice);
  EXPECT_EQ(i->guide->active(), "");
  i->guide->startNotice("n34");
  EXPECT_EQ(i->guide->active(), "n34");
}

// The lesson of the open task, whatever its mark and the account's age; no other notice comes with it.
TEST_F(Notices, AreToldAgainWhenThePlayerAsks) {
  i->d->serverTime += 25 * 3600 * 1000;
  info()["notice"].SetField("n3Finished", true);
  for (const char* notice : {"n6", "n6a"}) i->guide->finishNotice(notice);
  db()["buildings"].SetField("campNr", 0);
  i->guide->openGuideDetails();
  EXPECT_EQ(i->guide->active(), "n6");
  i->guide->finishAndStartNotice("n1", "n2");
  EXPECT_EQ(i->guide->active(), "n6");
  i->guide->finishAndStartNotice("n6", "n6a");
  EXPECT_EQ(i->guide->active(), "n6a");
  i->guide->finishNotice("n6a");
  i->guide->finishAndStartNotice("n6", "n6a");
  EXPECT_EQ(i->guide->active(), "");

  db()["buildings"].SetField("campNr", 1);
  db()["buildings"].SetField("barrackNr", 0);
  i->guide->openGuideDetails();
  EXPECT_EQ(i->guide->active(), "n4");  // no soldiers without a barrack
  db()["buildings"].SetField("barrackNr", 1);
  info()["currentPopulation"].SetNumber(info()["maxPopulation"].n());
  i->guide->openGuideDetails();
  EXPECT_EQ(i->guide->active(), "n8");  // the camp is full: there is nobody to train
}

TEST_F(Notices, EndWithWhatTheyAskFor) {
  i->production.make<Production>();
  i->guide->addDeed("train", {.ends = {"n7", "n7a"}, .begins = "n8", .task = "task2"});
  i->guide->addDeed("raisePalace", {.ends = {"n20"}});
  i->guide->startNotice("n7");
  info()["timeSand"]["curPoints"].SetNumber(100'000);
  EXPECT_TRUE(i->training->train({{0, 1}}));
  EXPECT_EQ(i->guide->active(), "n8");
  EXPECT_TRUE(i->tasks->isQuestFinished("task2"));
  EXPECT_TRUE(i->buildings->directUpgardePalaceToLv(2));
  EXPECT_TRUE(marks()["n20Finished"].b());
}

class Councils : public Ruled {
 protected:
  Councils() {
    db().SetField("councils", XSONObject::Parse(R"({"nextElection":1500000005000,"current":{"respect":50,
        "civPoints":20,"shopBuff":30,"brotherhoods":[{"ubid":"owls","buff":250},{"ubid":"bees","buff":199}],
        "policies":{
          "policy1":{"status":1,"funcStart":0,"funcEnd":9,"funcNum":1,"requireType":1,"requireNum":50},
          "policy2":{"status":0,"funcStart":0,"funcEnd":0,"funcNum":0,"requireType":2,"requireNum":21},
          "policy3":{"status":0,"funcStart":0,"funcEnd":0,"funcNum":0,"requireType":1,"requireNum":0}}}})"));
  }
};

TEST_F(Councils, ActivateOnePolicyAfterTheOther) {
  EXPECT_TRUE(i->council->getCouncilPolicyRequireCheck(1));
  EXPECT_FALSE(i->council->getCouncilPolicyRequireCheck(2));  // too little knowledge
  db()["councils"]["current"].SetField("civPoints", 21);
  EXPECT_TRUE(i->council->getCouncilPolicyRequireCheck(2));
  EXPECT_FALSE(i->council->getCouncilPolicyRequireCheck(3));  // the second is not active
  EXPECT_FALSE(i->council->getCouncilMissionStatus(1));
  db()["councils"]["current"]["policies"]["policy1"].SetField("funcEnd", now);
  EXPECT_TRUE(i->council->getCouncilMissionStatus(1));
  EXPECT_FALSE(i->council->getCouncilMissionStatus(7));  // there is none
}

TEST_F(Councils, StrengthenTheirBrotherhoods) {
  EXPECT_FALSE(i->council->isBrotherhoodInCouncil());
  for (const auto& [ubid, bonus] : {std::pair{"owls", 0.02f}, {"bees", 0.01f}, {"cats", 0}}) {
    db()["interact"].SetField("ubid", ubid);
    EXPECT_FLOAT_EQ(i->council->getCouncilWWBuff(), bonus) << ubid;
  }
}

TEST_F(Councils, RaiseWhatTheShopGives) {
  auto shop = db()["gameSettings"]["shopControl"];
  shop.SetField("firstPurchaseBonus", 100);
  shop.SetField("vipBonus", 10);
  EXPECT_FLOAT_EQ(i->council->getCouncilShopBuff("bigGemPkg", false), 1);
  info().SetField("bigGemPkgPurchased", true);
  EXPECT_FLOAT_EQ(i->council->getCouncilShopBuff("bigGemPkg", false), 0.3f);
  EXPECT_FLOAT_EQ(i->council->getCouncilShopBuff("bigGemPkg", true), 0.4f);
}

TEST_F(Councils, TakeRespectAndRestFromIt) {
  for (const auto& [store, price] : {std::pair{0, 10}, {250, 2}, {350, 4}, {2'500'000, 20'000}}) {
    info()["money"].SetField("maxPoints", store);
    EXPECT_EQ(i->council->getCouncilRespectPrice(), price) << store;
  }
  EXPECT_TRUE(i->council->checkCouncilRespectTime());
  info().SetField("councilTributeUntil", i->d->serverTime + 1);
  EXPECT_FALSE(i->council->checkCouncilRespectTime());
  db()["gameSettings"].SetField("maxCouncilGem", 3);
  EXPECT_EQ(i->council->getCouncilRespectGemReward(), 3);
}

}  // namespace
}  // namespace game
