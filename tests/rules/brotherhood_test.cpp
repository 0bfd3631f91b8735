#include "rules/brotherhood.h"

#include "data/durations.h"
#include "rules/bro_army.h"
#include "rules/bro_war.h"
#include "rules/foreign_ministry.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class BrotherhoodRules : public Ruled {
 protected:
  BrotherhoodRules() {
    db()["interact"].SetField("ubid", "owls");
    db().SetField("brotherhood", XSONObject::Parse(R"({
      "lv":2, "totalContribution":150, "money":1000, "material":200000, "timeSand":5000, "president":"Mei",
      "BrotherhoodLv":{"lv2":{"totalContribution":100},"lv3":{"totalContribution":300},
                       "lv99":{"totalContribution":1000},"lv100":{"totalContribution":2000}},
      "members":{"x":{"memberName":"Xu","president":0,"officer":0,"contribution":90,"warPoints":1},
                 "y":{"memberName":"Yi","president":0,"officer":1,"contribution":50,"warPoints":7},
                 "a1":{"memberName":"Mei","president":1,"officer":1,"contribution":5,"warPoints":0}},
      "memberBuff":{"1":{"curLv":0,"maxLv":2,"resType":0,"unlockLv":1},"2":{"curLv":1,"maxLv":2,"resType":1,"unlockLv":2},
                    "3":{"curLv":2,"maxLv":2,"resType":1,"unlockLv":2},"4":{"curLv":0,"maxLv":2,"resType":2,"unlockLv":3}}})"));
  }
  XSONObject own() const { return db()["brotherhood"]; }
};

TEST_F(BrotherhoodRules, ALevelFillsUntilTheNext) {
  const struct {
    int64_t lv, contribution;
    float part;
  } cases[] = {{2, 150, 0.25f}, {2, 50, -0.25f}, {99, 1500, 0.5f}, {100, 0, 1}};
  for (const auto& [lv, contribution, part] : cases) {
    own().SetField("lv", lv);
    own().SetField("totalContribution", contribution);
    EXPECT_EQ(i->brotherhood->getBrotherhoodLvProcess(), part) << lv;
  }
}

TEST_F(BrotherhoodRules, ThePresidentStandsFirstInEveryList) {
  const auto names = [](const std::vector<XSONObject>& members) {
    std::string all;
    for (const auto& member : members) all += member["memberName"].str();
    return all;
  };
  EXPECT_EQ(names(i->brotherhood->getBrotherhoodMemberList()), "MeiXuYi");
  EXPECT_EQ(names(i->brotherhood->getProBrotherhoodMemberList()), "MeiYiXu");
  EXPECT_EQ(names(i->brotherhood->getOppBrotherhoodMemberList()), "");
}

TEST_F(BrotherhoodRules, NobodyAttacksInTheLastTenMinutesOfAWar) {
  own().SetField("warStatus", 2);
  own().SetField("warUntil", now + 10 * minuteMs + 1);
  own()["members"]["a1"].SetField("chanceLeft", 1);
  EXPECT_TRUE(i->broWar->canBattle());
  i->d->serverTime = now + 1;
  EXPECT_FALSE(i->broWar->canBattle());
  i->d->serverTime = now;
  own()["members"]["a1"].SetField("chanceLeft", 0);
  EXPECT_FALSE(i->broWar->canBattle());
}

TEST_F(BrotherhoodRules, ABlessingCostsTheCubeOfItsLevel) {
  const auto first = i->brotherhood->getBlessing("1"), second = i->brotherhood->getBlessing("2");
  EXPECT_EQ(first.price, 12'500);
  EXPECT_FALSE(first.resCheck);
  EXPECT_TRUE(first.timeSandCheck);
  EXPECT_EQ(second.price, 100'000);
  EXPECT_EQ(second.timeSand, 10'000);
  EXPECT_TRUE(second.resCheck);
  EXPECT_FALSE(second.timeSandCheck);
  EXPECT_TRUE(i->brotherhood->getBlessing("3").isMaxLv);
  EXPECT_FALSE(i->brotherhood->getBlessing("4").lvCheck);
  EXPECT_EQ(i->brotherhood->getBlessing("4").resource, "");
}

// A fifth of the camp here is room for ten soldiers of the brotherhood.
TEST_F(BrotherhoodRules, ItLendsWhatTheCampHasRoomFor) {
  info().SetField("maxPopulation", 50);
  db()["gameSettings"]["broControl"].SetField("borrowRatio", 20);
  own().SetField("barrack", XSONObject::obj({{"maxPopulation", 500}, {"currentPopulation", 100}}));
  own().SetField("units", db()["units"].clone());
  own()["units"]["heavyInfantry"].SetField("own", 100);
  EXPECT_FALSE(i->broArmy->borrow(UnitType::heavyInfantry, 11));
  EXPECT_TRUE(i->broArmy->borrow(UnitType::heavyInfantry, 10));
  EXPECT_EQ(own()["units"]["heavyInfantry"]["own"].n(), 90);
}

// Whom a president, an officer and a plain member can manage.
TEST_F(BrotherhoodRules, RanksDecideWhomThePlayerManages) {
  const auto managed = [&] {
    std::string all;
    for (const char* id : {"x", "y", "a1"})
      if (i->foreignMinistry->mayManage(id)) all += id;
    return all;
  };
  EXPECT_EQ(managed(), "xya1");
  own()["members"]["a1"].SetField("president", 0);
  EXPECT_EQ(managed(), "xa1");
  own()["members"]["a1"].SetField("officer", 0);
  EXPECT_EQ(managed(), "a1");
}

TEST_F(BrotherhoodRules, TheMinistryRunsABarrackThatTakesItsTime) {
  auto& ministry = *i->foreignMinistry;
  for (const auto& [name, value] : XSONObject::Parse(R"({"barrackLv":1,
      "Barrack":{"lv2":{"unlockBrotherhoodLv":2,"buildMaterial":600,"buildTime":10,"unlockUnit":"bow"}},
      "Units":{"bow":{"unitType":"longRange","atk":20,"health":27}},
      "units":{"longRange":{"atk":10,"health":0,"price":40,"trainTime":100,"own":1}}})"))
    own().SetField(name, value);
  const auto unit = own()["units"]["longRange"];

  EXPECT_FALSE(ministry.train("longRange", 26));  // costs 1040 money
  EXPECT_TRUE(ministry.train("longRange", 10));
  EXPECT_FALSE(ministry.train("longRange", 1));
  i->d->serverTime += 999;
  EXPECT_FALSE(ministry.checkTraining());
  i->d->serverTime += 1;
  EXPECT_TRUE(ministry.checkTraining());
  EXPECT_FALSE(ministry.checkTraining());
  EXPECT_EQ(unit["own"].n(), 11);

  ministry.upgradeBarrack();
  EXPECT_EQ(own()["money"].n(), 0);
  i->d->serverTime += 10'000;
  ministry.checkBarrackUpgrade();
  ministry.checkBarrackUpgrade();
  EXPECT_EQ(own()["barrackLv"].n(), 2);
  EXPECT_TRUE(own()["Units"]["bow"]["unlock"].b());
  EXPECT_EQ(unit["atk"].n(), 30);
  EXPECT_EQ(unit["price"].n(), 39);      // 30 + 27 / 2.76, rounded down
  EXPECT_EQ(unit["trainTime"].n(), 17);  // 39^0.556 x 2.3
}

TEST_F(BrotherhoodRules, AGiftOfOneKindBringsExperienceByTheLevel) {
  info()["money"].SetField("curPoints", 50'000);
  const auto experience = [&] { return info()["prestige"].n(); };
  const auto before = experience();
  EXPECT_TRUE(i->foreignMinistry->donateToBrotherhood("money", 0, 10'000));
  EXPECT_EQ(experience() - before, 25);
  const auto orders = info()["openOrders"];
  const auto gift = orders[orders.keys().front()]["parameter"];
  for (const char* kind : {"resource", "scroll", "compoundScroll", "item"})
    EXPECT_TRUE(gift.HasField(kind)) << kind;
  own().SetField("lv", 0);
  EXPECT_FALSE(i->foreignMinistry->donateToBrotherhood("money", 0, 10'000));
  EXPECT_EQ(info()["money"]["curPoints"].n(), 40'000);
}

}  // namespace
}  // namespace game
