#include "server/sample/settings.h"

namespace game::server {
namespace {

// 16 bands of ranks without gaps between them; the last one is open.
XSONObject rankBands(const Names& ends) {
  constexpr int64_t last[] = {1, 2, 3, 5, 10, 20, 30, 50, 75, 100, 150, 200, 300, 500, 1000, 999999};
  auto all = obj();
  for (int n = 1; n <= 16; ++n) {
    const auto name = "rank" + std::to_string(n);
    add(all, {{name + "Min", n == 1 ? 1 : last[n - 2] + 1}, {name + "Max", last[n - 1]}});
    for (const auto& end : ends) all.SetField(name + end, end == "Coin" ? 10 * (17 - n) : 3 * (17 - n));
  }
  return all;
}

// Stages of honour, and groups of them; a group whose end is 0 is open.
XSONObject honour() {
  constexpr int stages = 30, groups = 10;
  auto all = each(numbered("", 1, stages), [](int n) {
    return obj({{"min", 200 * (n - 1)},
                {"max", n == stages ? 99999 : 200 * n - 1},
                {"limit", 5000 * n},
                {"reward", 100 * n}});
  });
  add(all, each(numbered("group", 1, groups), [](int n) {
        return obj({{"min", 600 * (n - 1)}, {"max", n == groups ? 0 : 600 * n - 1}});
      }));
  return all;
}

XSONObject battles() {
  auto all = obj({{"maxStamina", 100},
                  {"battleCost", 10},
                  {"staminaRecMin", 6},
                  {"staminaMinPrice", 3},
                  {"battleRounds", 20},
                  {"extraRoundMin", 5},
                  {"expeditionExtraRoundMin", 5},
                  {"maxSingleLostPercentage", 80},
                  {"expPerBattle", 100},
                  {"slowHonorLimit", 3000},
                  {"BWinDivisor", 150},
                  {"BLoseDivisor", 150},
                  {"RWinDivisor", 100},
                  {"RLoseDivisor1", 100},
                  {"RLoseDivisor2", 200},
                  {"assumeLost", 40},
                  {"rawRevenueMax", 200},
                  {"randomRevenueMax", 50},
                  {"broBattleBonus", 2},
                  {"s1Rate", 20},
                  {"s2Rate", 35},
                  {"s3Rate", 50},
                  {"casinoUnlockPalaceLv", 2},
                  {"kingshipUnlockPalaceLv", 3},
                  {"arenaUnlockPalaceLv", 3},
                  {"broWarUnlockPalaceLv", 4},
                  {"expeditionUnlockPalaceLv", 4},
                  {"wwUnlockPalaceLv", 5}});
  add(all, each(numbered("s", 1, 9, "RewardMin"), [](int n) { return XSONObject(30 * n); }));
  add(all,
      each(numbered("maxHonor", 0, barrackLevels), [](int n) { return XSONObject(500 + 250 * (n - 1)); }));
  return all;
}

XSONObject counters() {
  // Each type is strong against the next.
  constexpr std::string_view ring[] = {"lightInfantry", "heavyInfantry", "cavalry",
                                       "longRange",     "navy",          "airForce"};
  auto all = obj({{"enabled", false}});  // battles do not use these bonuses
  for (size_t k = 0; k < std::size(ring); ++k)
    add(all, {{std::string(ring[k]) + "Target", ring[(k + 1) % std::size(ring)]},
              {std::string(ring[k]) + "Bonus", 20}});
  return all;
}

}  // namespace

XSONObject battleSettings() {
  auto stars = obj({{"star1Min", 1},
                    {"star1Max", 1},
                    {"star2Min", 2},
                    {"star2Max", 2},
                    {"star3Min", 3},
                    {"star3Max", 3},
                    {"star4Min", 4},
                    {"star4Max", 4},
                    {"star5Min", 0},
                    {"star5Max", 0}});
  add(stars, rankBands({"Coin", "Gem"}));
  auto honourRewards = rankBands({"Gem"});
  honourRewards.SetField("rewardPeriod", 24);
  auto gold = each(numbered("", 1, palaceLevels), [](int n) { return XSONObject(500 * n * n); });
  auto gems = each(numbered("", 1, palaceLevels), [](int n) { return XSONObject(5 + n); });
  return obj({{"unitCounter", counters()},
              {"honorControl", honour()},
              {"pvpControl", battles()},
              {"arenaControl", obj({{"rewardControl", stars},
                                    {"attackControl", obj({{"maxTSTimes", 3},
                                                           {"gemRatio", 2},
                                                           {"gemBase", 2},
                                                           {"gemMax", 100},
                                                           {"baseTS", 50},
                                                           {"palaceRatio", 2},
                                                           {"timeRatio", 1}})}})},
              {"honorRewardControl", honourRewards},
              {"betControl",
               obj({{"goldControl", gold}, {"gemControl", gems}, {"goldTsThres", 95}, {"gemTsThres", 95}})}});
}

}  // namespace game::server
