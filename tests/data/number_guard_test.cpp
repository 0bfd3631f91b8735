#include "data/number_guard.h"

#include <gtest/gtest.h>

#include <cstring>

#include "data/xson_object.h"

using namespace game;

TEST(NumberGuard, ReportsAChangeFromOutsideOnce) {
  auto info = XSONObject::obj({{"gem", 500}, {"money", 20}});
  auto gem = info["gem"];
  numberGuard().setKey(77);
  gem.EnableMD5Check();
  gem.IncNumber(-100);
  numberGuard().setKey(78);  // another player logs in
  EXPECT_EQ(gem.n(), 400);
  EXPECT_FALSE(numberGuard().takeReport());

  editInMemory(gem, 9999);
  editInMemory(info["money"], 9999);
  EXPECT_EQ(gem.n(), 9999);
  EXPECT_EQ(gem.n(), 9999);
  EXPECT_TRUE(numberGuard().takeReport());
  EXPECT_FALSE(numberGuard().takeReport());
}

TEST(NumberGuard, NumbersAreMaskedInMemory) {
  const MaskedNumber number = 123'456'789;
  EXPECT_EQ(number, 123'456'789);
  int64_t inMemory = 0;
  std::memcpy(&inMemory, &number, sizeof inMemory);
  EXPECT_NE(inMemory, 123'456'789);
}
