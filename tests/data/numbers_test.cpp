#include "data/numbers.h"

#include <gtest/gtest.h>

#include "data/value.h"

using game::getAmbiguousNumberText;
using game::getNumberText;
using game::rounded;
using game::Value;

TEST(Numbers, FloatsAreRoundedAndClamped) {
  EXPECT_EQ(rounded(2.5), 2);
  EXPECT_EQ(rounded(3.5f), 4);
  EXPECT_EQ(rounded(-2.5), -2);
  EXPECT_EQ(game::truncated(-2.9), -2);
  EXPECT_EQ(rounded(std::nan("")), 0);
  EXPECT_EQ(rounded(1e30), INT64_MAX);
  EXPECT_EQ(rounded(-INFINITY), INT64_MIN);
  EXPECT_EQ(rounded<int32_t>(3e9), INT32_MAX);
  EXPECT_EQ(rounded<uint8_t>(-1.0), 0);
  EXPECT_EQ(game::limited<int32_t>(-5'000'000'000), INT32_MIN);
}

TEST(Numbers, TextsAreGroupedOrBlurred) {
  const struct {
    int64_t number;
    std::string grouped, blurred;
  } cases[] = {
      {0, "0", "?"},
      {7, "7", "?"},
      {45, "45", "4?"},
      {999, "999", "9??"},
      {12'345, "12,345", "1?,???"},
      {-1'203, "-1,203", "-1,2?3"},
      {-123, "-123", "-123"},
      {987'654'321, "987,654,321", "98?,???,???"},
      {3'000'000'000, "3,000,000,000", "3,???,???,???"},
  };
  for (const auto& [number, grouped, blurred] : cases) {
    EXPECT_EQ(getNumberText(number), grouped);
    EXPECT_EQ(getAmbiguousNumberText(number), blurred);
  }
}

TEST(Numbers, ValuesMixWithEveryNumber) {
  const Value big((int64_t(1) << 32) + 10), seven(7);
  static_assert(std::same_as<decltype(big + 1), int64_t>);
  static_assert(std::same_as<decltype(1L - big), int64_t>);
  static_assert(std::same_as<decltype(big * 0.5f), float>);
  static_assert(std::same_as<decltype(2.0 / big), double>);
  static_assert(std::same_as<decltype(big + seven), Value>);
  EXPECT_EQ(big + 1, (int64_t(1) << 32) + 11);
  EXPECT_EQ(Value(INT64_MAX) + 1, INT64_MIN);
  EXPECT_EQ(Value(INT64_MIN) / -1, INT64_MIN);
  EXPECT_EQ(Value(-7) / 2, -3);
  EXPECT_EQ(7 - seven, 0);
  EXPECT_EQ(seven * 0.5f, 3.5f);
  EXPECT_EQ(Value((1 << 24) + 1) * 1.0f, float(1 << 24));
  EXPECT_TRUE(Value(-1) == -1 && Value(-1) < seven && 8 > seven && seven >= 7.0 && seven != 6.5f);
  EXPECT_FALSE(Value((int64_t(1) << 32) - 1) == -1);
  EXPECT_FALSE(seven < std::nan("") || seven >= std::nan(""));
  EXPECT_EQ(Value(-12).ToString(), "-12");
  EXPECT_THROW(seven / 0, game::DividedByZero);
  EXPECT_THROW(1 / Value(0), game::DividedByZero);
  EXPECT_EQ(seven / 0.0, INFINITY);
}
