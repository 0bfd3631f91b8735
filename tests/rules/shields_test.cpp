#include "rules/shields.h"

#include "tests/rules/ruled.h"

namespace game {
namespace {

class ShieldsOfCities : public Ruled {};

TEST_F(ShieldsOfCities, CostTimeSandAndRunOut) {
  auto battles = db()["battles"];
  auto sand = info()["timeSand"]["curPoints"];
  battles.SetField("protectUntil", now + 1500);
  EXPECT_EQ(i->shields->getShieldCountdown(), 1500);
  i->d->serverTime += 1500;
  EXPECT_EQ(i->shields->getShieldCountdown(), 0);

  sand.SetNumber(8 * 3600 - 1);
  i->shields->addShieldTime(8);
  EXPECT_EQ(sand.n(), 8 * 3600 - 1);
  i->shields->addShieldTime(-8);
  EXPECT_EQ(sand.n(), 8 * 3600 - 1);
  sand.SetNumber(2 * 8 * 3600);
  battles.SetField("shieldNextAvaiable", i->d->serverTime + 1);
  i->shields->addShieldTime(8);  // the last one was raised not long ago
  EXPECT_EQ(sand.n(), 2 * 8 * 3600);
  battles.SetField("shieldNextAvaiable", 0);
  for (int k = 0; k < 2; ++k) i->shields->addShieldTime(8);  // the cooldown begins with the order
  EXPECT_EQ(sand.n(), 8 * 3600);
  EXPECT_EQ(i->shields->getShieldAvaiableCountdown(), 12 * 3600 * 1000);

  const auto until = i->d->serverTime + 500;
  i->r->answers.add("protectStartCallback", BSONObject::obj({{"request", "success"},
                                                             {"protectUntil", until},
                                                             {"protected", true},
                                                             {"shieldNextAvaiable", until}}));
  i->r->answers.update();
  EXPECT_EQ(i->shields->getShieldCountdown(), 500);
  EXPECT_EQ(i->shields->getShieldAvaiableCountdown(), 500);

  i->r->leave(false);  // a command that was never sent is refunded
  EXPECT_EQ(sand.n(), 2 * 8 * 3600);
  EXPECT_EQ(i->shields->getShieldAvaiableCountdown(), 0);
}

}  // namespace
}  // namespace game
