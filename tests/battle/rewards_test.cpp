#include <gtest/gtest.h>

#include "tests/battle/armies.h"

using namespace game;

TEST(Rewards, HonorOfBothSides) {
  struct Case {
    int64_t attacker, defender;
    int stars;
    std::array<int64_t, 4> honor;  // attackWin, attackLose, defenseWin, defenseLose
  };
  const Case cases[]{
      {1000, 2000, 3, {30, -1, 1, -20}},  // capped; the weaker the defender, the smaller their loss
      {1000, 2000, 2, {23, -1, 1, -15}},  //
      {1000, 1000, 0, {0, -8, 8, -1}},    // a failed attack still costs
      {2500, 3500, 3, {0, -8, 0, -24}},   // both are above what the barrack allows
      {4000, 4000, 3, {0, -11, 0, -12}},  // above slowHonorLimit
      {1000, 2000, 4, {0, -1, 1, -1}},    // no such stars
  };
  for (const Case& c : cases) {
    const auto honor = getBattleHonorInfo(plainSettings(), 5, c.attacker, c.defender, c.stars);
    EXPECT_EQ((std::array{honor.attackWin, honor.attackLose, honor.defenseWin, honor.defenseLose}), c.honor)
        << c.attacker << " " << c.defender << " " << c.stars;
  }
  EXPECT_EQ(getBattleHonorInfo(plainSettings(), 5, 1000, 2000, 3, true).attackWin, 60);
}

TEST(Rewards, Experience) {
  const auto exp = [](const char* mode, int stars) { return getBattleExpInfo(plainSettings(), mode, stars); };
  EXPECT_EQ(exp("normal", 3), 25);
  EXPECT_EQ(exp("normal", 2), 20);
  EXPECT_EQ(exp("normal", 0), 8);
  EXPECT_EQ(exp("campaign", 3), 12);
}

TEST(Rewards, Loot) {
  const auto opponent = [](int64_t money, const char* extra = "{}") {
    auto info = XSONObject::obj({{"palaceLv", 3}});
    for (const char* resource : {"money", "material", "civilizationRes"})
      info.SetField(resource, XSONObject::obj({{"curPoints", money}}));
    info.Merge(XSONObject::Parse(extra));
    return XSONObject::obj({{"playerInfo", info}, {"aiArmyValue", money}});
  };
  const char* robbed = R"({"moneyLootReduce": 100, "materialLootReduce": 50})";
  struct Case {
    const char* mode;
    XSONObject opponent;
    int stars;
    DailyLoot daily;
    std::array<int64_t, 7> loot;  // money, material, knowledge; their shares of the stock; honour reward
  };
  const Case cases[]{
      {"normal", opponent(10000), 3, {}, {2000, 2000, 1000, 20, 20, 10, 100}},
      {"normal", opponent(10000), 0, {}, {200, 200, 100, 2, 2, 1, 100}},
      {"normal", opponent(10000), 3, {.isNationWarTarget = true}, {2500, 2500, 1000, 25, 25, 10, 100}},
      {"normal",
       opponent(10000),
       3,
       {.moneyReduce = 0.5f, .materialReduce = 0},
       {1000, 0, 1000, 10, 0, 10, 100}},
      {"normal", opponent(100000), 3, {}, {5000, 5000, 10000, 5, 5, 10, 100}},  // the stage's limit
      {"normal", opponent(0), 3, {}, {0, 0, 0, 0, 0, 0, 100}},
      {"normal", opponent(10000, robbed), 3, {}, {200, 1000, 1000, 2, 10, 10, 100}},
      {"target", opponent(10000, robbed), 3, {}, {2000, 1000, 1000, 20, 10, 10, 100}},
      {"campaign", opponent(100), 3, {}, {3000, 3000, 267, 0, 0, 0, 100}},
      {"campaign", opponent(10000), 3, {}, {5775, 5775, 513, 0, 0, 0, 100}},
      {"campaign",
       opponent(10000),
       3,
       {.moneyReduce = 0.4f, .materialReduce = 0},
       {2310, 0, 513, 0, 0, 0, 100}},
      {"broWar", opponent(100), 3, {}, {1200000, 1200000, 0, 0, 0, 0, 100}},
      {"broWar", opponent(100), 3, {.moneyReduce = 0.5f, .materialReduce = 0}, {600000, 0, 0, 0, 0, 0, 100}},
      {"arena", opponent(100), 3, {}, {}},
  };
  for (const Case& c : cases) {
    engine::Random chance(1);
    const auto loot =
        getBattleLootInfo(plainSettings(), c.mode, c.opponent, 1000000, c.daily, c.stars, chance);
    ASSERT_TRUE(loot);
    EXPECT_EQ((std::array{loot->money, loot->material, loot->civRes, loot->moneyReduce, loot->materialReduce,
                          loot->civResReduce, loot->honorReward}),
              c.loot)
        << c.mode << c.opponent.ToString();
  }
  engine::Random chance(1);
  EXPECT_FALSE(getBattleLootInfo(plainSettings(), "worldWar", opponent(100), 1000000, {}, 3, chance));

  // A small army brings home little: 72 to 136 % of its own value here.
  std::set<int64_t> taken;
  for (int k = 0; k < 1000; ++k)
    taken.insert(getBattleLootInfo(plainSettings(), "normal", opponent(10000), 1000, {}, 3, chance)->money);
  EXPECT_GE(*taken.begin(), 720);
  EXPECT_LE(*taken.rbegin(), 1360);
  EXPECT_GT(taken.size(), 100u);
}

TEST(Rewards, UnitPrices) {
  const std::array<std::array<int64_t, 3>, 7> cases{{{50, 100, 86},
                                                     {300, 500, 480},
                                                     {100, 3, 100},
                                                     {800, 552, 1000},
                                                     {990, 27, 1000},
                                                     {1200, 1000, 1500},
                                                     {0, 0, 0}}};
  for (auto [atk, health, price] : cases)
    EXPECT_EQ(calculatePrice(atk, health), price) << atk << ' ' << health;
  EXPECT_EQ(priceOnUnlocking(300, 500), 481);
  for (const auto& [price, sand] : {std::pair{0, 0}, {1, 2}, {100, 30}, {480, 71}, {1000, 107}, {10000, 385}})
    EXPECT_EQ(calcTrainTime(price), sand) << price;
  EXPECT_EQ(calcArmyValue(record("", {{UnitType::navy, 10, 50, 100}, {UnitType::cavalry, 2, 300, 500}})),
            1820);
  EXPECT_EQ(calcArmyValue(XSONObject::obj()), 0);
}
