#include <gtest/gtest.h>

#include "battle/battle_result.h"
#include "server/opponents.h"
#include "server/sample/settings.h"
#include "server/sample/tables.h"

namespace game::server {
namespace {

// Battles between armies like those of this world's players, with this world's settings.
class ArmiesTest : public testing::Test {
 protected:
  Battle fought(const XSONObject& attacker, const XSONObject& defender) {
    Battle battle({.attacker = attacker, .defender = defender, .gameSettings = settings, .mode = "normal"},
                  chance);
    battle.runBattleRounds();
    return battle;
  }
  static XSONObject army(int palaceLevel, int64_t campPercent) {
    return computerPlayer("id", "name", "US", palaceLevel, 600 * (palaceLevel - 1), campPercent);
  }

  engine::Random chance{1};
  const XSONObject settings = gameSettings(Pace(1));
};

TEST_F(ArmiesTest, NumbersOfABattleReportAreNeverNegative) {
  std::vector<XSONObject> armies;
  for (int k = 0; k < 200; ++k)
    armies.push_back(army(int(chance.whole(1, palaceLevels + 1)), chance.whole(0, 120)));
  const auto any = [&] { return armies[size_t(chance.whole(0, int64_t(armies.size())))]; };
  const BattleStakes stakes{.barrackLv = 10, .unitsTable = unitsTable()};
  for (int k = 0; k < 10000; ++k) {
    const auto battle = fought(any(), any());
    for (const auto* side : {&battle.attacker(), &battle.defender()})
      for (const Legion& legion : side->legions())
        ASSERT_TRUE(legion.current >= 0 && legion.totalLost >= 0 && legion.turnDamage >= 0);
    if (k % 50 > 0) continue;
    const auto report = buildBattleResult(battle, stakes, chance);
    for (const auto& [name, value] : report) {
      const bool mayFall = name.ends_with("HonorInc") || name == "relativeRevenue" || name == "revenueRatio";
      if (!value.IsNumber() || mayFall) continue;
      ASSERT_GE(value.n(), 0) << name;
    }
  }
}

TEST_F(ArmiesTest, TwiceTheArmyWinsClearlyMoreOften) {
  for (int palace = 1; palace <= palaceLevels; ++palace) {
    const auto half = army(palace, 50);
    const auto wins = [&](const XSONObject& attacker) {
      int won = 0;
      for (int k = 0; k < 100; ++k) {
        const auto battle = fought(attacker, half);
        won += battle.defender().lostPercentage() > battle.attacker().lostPercentage();
      }
      return won;
    };
    EXPECT_LT(wins(half), 95) << palace;
    EXPECT_GT(wins(army(palace, 100)), 95) << palace;
  }
}

}  // namespace
}  // namespace game::server
