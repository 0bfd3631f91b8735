#include "data/number_guard.h"

#include <gtest/gtest.h>

#include <cstring>

#include "data/node.h"

using namespace game;

TEST(NumberGuard, TellsOnceThatAnotherChangedAWatchedNumber) {
  auto info = XSONObject::obj({{"gem", 500}, {"money", 20}});
  auto gem = info["gem"];
  numberGuard().setKey(77);
  gem.EnableMD5Check();
  gem.IncNumber(-100);
  numberGuard().setKey(78);  // of a player who logs in
  EXPECT_EQ(gem.n(), 400);
  EXPECT_FALSE(numberGuard().takeReport());

  XSONObject::Node::of(gem)->n = 9999;  // as a foreign hand does it
  XSONObject::Node::of(info["money"])->n = 9999;
  EXPECT_EQ(gem.n(), 9999);
  EXPECT_EQ(gem.n(), 9999);
  EXPECT_TRUE(numberGuard().takeReport());
  EXPECT_FALSE(numberGuard().takeReport());
}

TEST(NumberGuard, NumbersStandMaskedInMemory) {
  const MaskedNumber number = 123'456'789;
  EXPECT_EQ(number, 123'456'789);
  int64_t inMemory = 0;
  std::memcpy(&inMemory, &number, sizeof inMemory);
  EXPECT_NE(inMemory, 123'456'789);
}
