#include "rules/council.h"

#include "data/durations.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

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
  EXPECT_FALSE(i->council->getCouncilMissionStatus(7));  // there is no policy 7 here
}

// Two taps in one frame activate a policy only once.
TEST_F(Councils, ActivateAPolicyOnce) {
  db()["interact"].SetField("ubid", "owls");
  db().SetField("brotherhood", XSONObject::Parse(R"({"members":{"a1":{"president":1}}})"));
  auto current = db()["councils"]["current"];
  current.SetField("civPoints", 21);
  EXPECT_TRUE(i->council->activatePolicy(2));
  EXPECT_FALSE(i->council->activatePolicy(2));

  auto mission = current["policies"]["policy3"].clone();
  current["policies"]["policy3"].SetField("status", 1);
  mission.SetField("requireType", 2);
  current["policies"].SetField("policy4", mission);
  EXPECT_TRUE(i->council->activatePolicy(4));
  EXPECT_FALSE(i->council->activatePolicy(4));
  EXPECT_EQ(i->council->getCouncilPolicyFuncNum(4), 1);
  EXPECT_EQ(i->council->getCouncilPolicyEndTime(2), now + 7 * dayMs);
  i->d->serverTime += 24 * 3600 * 1000;
  EXPECT_FALSE(i->council->isPolicyActive(4));  // its mission is over
  EXPECT_TRUE(i->council->isPolicyActive(2));
}

TEST_F(Councils, StrengthenTheirBrotherhoods) {
  EXPECT_FALSE(i->council->isBrotherhoodInCouncil());
  for (const auto& [ubid, bonus] : {std::pair{"owls", 0.02f}, {"bees", 0.01f}, {"cats", 0}}) {
    db()["interact"].SetField("ubid", ubid);
    EXPECT_FLOAT_EQ(i->council->getCouncilWWBuff(), bonus) << ubid;
  }
}

TEST_F(Councils, RaiseTheGemsOfShopPackages) {
  auto shop = db()["gameSettings"]["shopControl"];
  shop.SetField("firstPurchaseBonus", 100);
  shop.SetField("vipBonus", 10);
  EXPECT_FLOAT_EQ(i->council->getCouncilShopBuff("bigGemPkg", false), 1);
  info().SetField("bigGemPkgPurchased", true);
  EXPECT_FLOAT_EQ(i->council->getCouncilShopBuff("bigGemPkg", false), 0.3f);
  EXPECT_FLOAT_EQ(i->council->getCouncilShopBuff("bigGemPkg", true), 0.4f);
}

TEST_F(Councils, RespectHasAPriceAndACooldown) {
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
