#include "engine/device.h"
#include "tests/rules/growth.h"

namespace game {
namespace {

TEST_F(Growth, OneStrategyIsUpgradedAtATimeAndNoneBeyondItsMaximum) {
  info()["civilizationRes"].SetField("curPoints", 5000);
  const auto step = i->research->getStrategyUpgrade("WaterBait").value();
  const auto material = has("material");
  EXPECT_TRUE(i->research->upgradeStrategy("WaterBait"));
  EXPECT_FALSE(i->research->upgradeStrategy("WaterBait"));
  EXPECT_FALSE(i->research->upgradeStrategy("WindMiss"));
  EXPECT_EQ(has("civilizationRes"), 5000 - step.civilizationRes);
  EXPECT_LT(has("material"), material);
  EXPECT_EQ(has("material"), material - step.material);
  pass(step.seconds * 500);
  EXPECT_FLOAT_EQ(i->research->getStrategyUpgradeProcess("WaterBait"), 0.5f);
  pass(step.seconds * 500);
  EXPECT_EQ(db()["strategies"]["WaterBait"]["strength"].n(), 10);
  EXPECT_FALSE(i->research->finishStrategyUpgrading("WaterBait"));

  db()["strategies"]["WaterBait"].SetField("raw", 495);  // one more step would exceed the maximum
  EXPECT_FALSE(i->research->upgradeStrategy("WaterBait"));
  EXPECT_FALSE(i->research->isStrategyMaxStrength("WaterBait"));
}

TEST_F(Growth, MagicIsPaidFirstAndLastsFourHoursFromNow) {
  auto skill = db()["buff"]["EarthShake"];
  info()["gem"].SetNumber(299);
  EXPECT_EQ(i->research->useMagic("scroll4").words.substr(0, 21), "Earth Shake activated");
  pass(hourMs);
  EXPECT_EQ(i->research->useMagic("scroll4").words, "You have 4 more hours for Earth Shake.");
  EXPECT_EQ(i->research->getMagicCountdown("scroll4"), 7 * hourMs);
  EXPECT_FALSE(i->research->useMagic("scroll4").worked);
  EXPECT_EQ(info()["gem"].n(), 99);
  pass(8 * hourMs);
  EXPECT_EQ(skill["valid"].n(), 0);
  info()["gem"].SetNumber(100);
  EXPECT_TRUE(i->research->useMagic("scroll4").worked);
  EXPECT_EQ(i->research->getMagicCountdown("scroll4"), 4 * hourMs);

  for (const char* none : {"scroll0", "scroll18", "scroll", "item4", "scroll4x"})
    EXPECT_FALSE(i->research->useMagic(none).worked) << none;
}

TEST_F(Growth, TwoMagicScrollsDependOnTheTimeOfDay) {
  struct {
    float hour;
    bool night, day;
  } const cases[] = {{5.9f, true, false}, {6, false, true}, {18, false, true}, {18.1f, true, false}};
  for (const auto& [hour, night, day] : cases) {
    engine::device().setHour(hour);
    info()["gem"].SetNumber(200);
    EXPECT_EQ(i->research->useMagic("scroll1").worked, night) << hour;
    EXPECT_EQ(i->research->useMagic("scroll2").worked, day) << hour;
    EXPECT_EQ(info()["gem"].n(), 100);
  }
  engine::device().setHour(19);
  EXPECT_FALSE(i->research->dayOrNight());
  i->research->sunInfo(60, 10);  // it is July there: the sun sets later
  EXPECT_TRUE(i->research->dayOrNight());
  engine::device().setHour({});
}

}  // namespace
}  // namespace game
