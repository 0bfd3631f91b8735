#include "data/city_rewards.h"

#include <gtest/gtest.h>

using namespace game;

TEST(CityRewards, FollowTheScoreUpToWhatThePalaceAllows) {
  const auto settings = XSONObject::Parse(
      R"({"moneyValueRatio": 50, "materialValueRatio": 50, "tsValueRatio": 10, "civResValueRatio": 5,
          "th1BoxValue": 1000, "th1MaxValue": 50000, "th1MaxTS": 5000})");
  const auto small = cityRewards(settings, 0, 9000), large = cityRewards(settings, 1, 1'000'000);
  EXPECT_EQ(small.money, 4500);
  EXPECT_EQ(small.chests, 4);  // halves go to the even number
  EXPECT_EQ(large.money, 50'000);
  EXPECT_EQ(large.material, 50'000);
  EXPECT_EQ(large.timeSand, 5000);
  EXPECT_EQ(large.civilizationRes, 50'000);
  EXPECT_EQ(cityRewards(settings, 1, 1).chests, 1);
}
