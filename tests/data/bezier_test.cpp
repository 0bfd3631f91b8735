#include "data/bezier.h"

#include <gtest/gtest.h>

TEST(Bezier, GoesFromEndToEndAndFollowsItsPoints) {
  using engine::Vec3;
  game::Bezier curve{{0, 0, 0}, {0, 1, 0}, {0, 1, 0}, {1, 0, 0}};
  EXPECT_EQ(curve.GetPointAtTime(0), Vec3(0, 0, 0));
  EXPECT_EQ(curve.GetPointAtTime(0.5f), Vec3(0.5f, 0.75f, 0));
  curve.p3 = {2, 0, 0};
  EXPECT_EQ(curve.GetPointAtTime(1), Vec3(2, 0, 0));
}
