#include "data/scroll_power.h"

#include <gtest/gtest.h>

using namespace game;

TEST(ScrollPower, TwentyFiveActivationsLeadThroughFiveStarsOfEachQuality) {
  int64_t power = 0;
  for (int quality = 1; quality <= 5; ++quality)
    for (int star = 1; star <= 5; ++star) {
      power += getScrollPowerInc(power);
      EXPECT_EQ(scrollPowerToQuality(power), quality) << power;
      EXPECT_EQ(scrollPowerToStar(power), star) << power;
    }
  EXPECT_EQ(power, completeScrollPower);
  EXPECT_EQ(getScrollPowerInc(power), 0);
  EXPECT_EQ(scrollPowerToStar(11), 0);
  EXPECT_EQ(scrollPowerToQuality(-1), 0);
  EXPECT_EQ(getScrollPowerInc(-1), 2);
}
