#include "data/scroll_power.h"

#include <gtest/gtest.h>

#include <array>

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

TEST(ScrollPower, AnActivationTakesMoreAtEachQuality) {
  struct Case {
    int quality;
    std::array<int, 3> player, brotherhood;  // copies, materials, and the factor for money and time sand
  };
  const Case cases[] = {{1, {1, 1, 1}, {5, 5, 5}},
                        {2, {3, 3, 4}, {15, 15, 20}},
                        {3, {10, 6, 9}, {50, 30, 45}},
                        {4, {30, 10, 16}, {150, 50, 80}},
                        {5, {100, 15, 25}, {500, 75, 125}}};
  const auto all = [](const ScrollNeeds& needs) {
    return std::array{needs.copies, needs.materials, needs.costs};
  };
  for (const auto& [quality, player, brotherhood] : cases) {
    EXPECT_EQ(all(scrollNeeds(quality)), player) << quality;
    EXPECT_EQ(all(broScrollNeeds(quality)), brotherhood) << quality;
  }
}
