#include "rules/production.h"

#include "data/durations.h"
#include "engine/clock.h"
#include "rules/server_clock.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Absences : public Ruled {
 protected:
  Absences() {
    auto buildings = XSONObject::Parse(
        R"({"buildingCount":6,"palaceLv":1,
            "1":{"type":"Palace","lv":1},"2":{"type":"Bank","lv":3,"printing":true,"harvestMoney":500,"harvestTime":7},
            "4":{"type":"Factory","lv":2},"5":{"type":"Factory","lv":0},"6":{"type":"EvolutionLab","lv":1},
            "7":{"type":"Bank","lv":1}})");
    db().SetField("buildings", buildings);
    for (auto resource : resources) {
      info()[resource].SetField("curPoints", 0);
      info()[resource].SetField("maxPoints", 1'000'000'000);
    }
    info()["pvpData"].SetField("currentStamina", 0);
  }
  std::string comeBackAfter(int64_t milliseconds) {
    info().SetField("lastServerTime", i->d->serverTime - milliseconds);
    i->production.make<Production>().collectOfflineProduction();
    std::string got;
    for (auto resource : resources) got += std::to_string(info()[resource]["curPoints"].n()) + " ";
    return got + std::to_string(info()["pvpData"]["currentStamina"].n());
  }
  int64_t rate(const char* kind, int lv) { return i->buildings->row(kind, lv)["auto"].n(); }

  static constexpr std::string_view resources[] = {"money", "material", "timeSand", "civilizationRes"};
};

TEST_F(Absences, ArePaidOnce) {
  const auto got = [&](int64_t minutes, int64_t seconds, int64_t printed, int64_t stamina) {
    return std::to_string(rate("Bank", 3) * minutes + printed) + " " +
           std::to_string(rate("Factory", 2) * minutes) + " " + std::to_string(rate("Palace", 1) * seconds) +
           " " + std::to_string(rate("EvolutionLab", 1) * minutes) + " " + std::to_string(stamina);
  };
  EXPECT_EQ(comeBackAfter(-hourMs), got(0, 0, 500, 0));
  EXPECT_EQ(db()["buildings"]["2"].ToString(),
            R"({"type":"Bank","lv":3,"printing":false,"harvestMoney":0,"harvestTime":0})");
  EXPECT_EQ(comeBackAfter(59 * secondMs), got(0, 59, 500, 0));
  EXPECT_EQ(comeBackAfter(125 * minuteMs), got(125, 59 + 125 * 60, 500, 20));
  EXPECT_EQ(info()["lastServerTime"].n(), i->d->serverTime);

  // Money that is still being printed waits.
  db()["buildings"]["2"].SetField("harvestMoney", 9);
  db()["buildings"]["2"].SetField("harvestTime", i->d->serverTime + 1);
  EXPECT_EQ(comeBackAfter(0), got(125, 59 + 125 * 60, 500, 20));
  EXPECT_EQ(db()["buildings"]["2"]["harvestMoney"].n(), 9);
}

TEST_F(Absences, FillStorageThatWasBuiltMeanwhile) {
  const auto room = [&](int lv) { return i->buildings->row("Palace", lv)["maxTimeSand"].n(); };
  info()["timeSand"].SetField("maxPoints", room(1));
  auto palace = db()["buildings"]["1"];
  palace.SetField("upgrading", true);
  palace.SetField("upgradeUntil", i->d->serverTime - 9 * hourMs);
  comeBackAfter(10 * 24 * hourMs);
  EXPECT_EQ(palace["lv"].n(), 2);
  EXPECT_GT(room(2), room(1));
  EXPECT_EQ(info()["timeSand"]["curPoints"].n(), room(2));
}

TEST_F(Absences, OfAMachineThatSleptArePaid) {
  comeBackAfter(0);
  i->phase = Phase::playing;
  const auto money = info()["money"]["curPoints"].n();
  i->serverClock->set(i->d->serverTime + 20 * secondMs);  // a clock that is put right
  EXPECT_EQ(info()["money"]["curPoints"].n(), money);
  i->serverClock->set(i->d->serverTime + 240 * minuteMs);
  EXPECT_EQ(info()["money"]["curPoints"].n(), money + rate("Bank", 3) * 240);
}

// The server's answers put the clock right, mostly by a few seconds.
TEST_F(Absences, AreNotPaidAgainWhenTheClockIsSetBack) {
  comeBackAfter(0);
  const auto sandFor = [&](int64_t setBack, int64_t passed) {
    const auto had = info()["timeSand"]["curPoints"].n();
    i->d->serverTime -= setBack;
    i->production->update();
    i->d->serverTime += passed;
    i->production.make<Production>().collectOfflineProduction();
    return info()["timeSand"]["curPoints"].n() - had;
  };
  EXPECT_EQ(sandFor(50 * secondMs, 50 * secondMs), 0);
  EXPECT_EQ(sandFor(2 * hourMs, 50 * secondMs), 50 * rate("Palace", 1));  // the clock was quite wrong before
}

// Else everything in the city would be finished early.
TEST_F(Ruled, AClockThatIsAlwaysFastEndsTheGame) {
  for (int answers = 1; answers <= 15; ++answers) {
    EXPECT_TRUE(i->r->globalStatus()) << answers;
    i->serverClock->set(i->d->serverTime - 6 * secondMs);
  }
  EXPECT_FALSE(i->r->globalStatus());
}

class OtherIncome : public Ruled {};

TEST_F(OtherIncome, IsDoubledWhileTheGameIsOpen) {
  i->production.make<Production>();
  info()["money"].SetField("maxPoints", 1'000'000'000);
  const auto perMinute = [&] {
    const auto had = info()["money"]["curPoints"].n();
    for (int second = 0; second < 60; ++second) {
      engine::gameClock().beginFrame(1);
      i->production->frame();
    }
    return double(info()["money"]["curPoints"].n() - had);
  };
  const auto usual = perMinute();
  EXPECT_GT(usual, 0);
  info()["money"].SetField("doubleUntil", now);
  EXPECT_NEAR(perMinute(), 2 * usual, usual / 5);
}

TEST_F(OtherIncome, UndeadAreCalledOnceAtATimeAndPrintedMoneyIsPaidOnce) {
  i->production.make<Production>();
  db().SetField("buildings",
                XSONObject::Parse(
                    R"({"buildingCount":1,"1":{"type":"Cemetery","lv":3,"summoning":false,"harvestTime":0,
                                     "summonUntil":0,"totalLoot":5}})"));
  db()["buildings"]["1"].SetField("summonUntil", now);
  EXPECT_FALSE(i->production->summon("1"));
  i->d->serverTime = now + 1;
  EXPECT_TRUE(i->production->summon("1"));
  EXPECT_FALSE(i->production->summon("1"));

  auto brotherhood = db()["brotherhood"];
  brotherhood.SetField("money", 999);
  brotherhood.SetField("reserve", 1000);
  EXPECT_FALSE(i->production->printMoney());
  brotherhood.SetField("money", 1000);
  EXPECT_TRUE(i->production->printMoney());
  EXPECT_FALSE(i->production->printMoney() || i->production->harvestPrintedMoney());
  i->d->serverTime += 10 * secondMs;
  EXPECT_TRUE(i->production->harvestPrintedMoney());
  EXPECT_FALSE(i->production->harvestPrintedMoney());
  EXPECT_EQ(brotherhood["money"].n(), 1100);
}

}  // namespace
}  // namespace game
