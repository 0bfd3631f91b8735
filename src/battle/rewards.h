#pragma once

#include <optional>
#include <string>

#include "data/xson_object.h"
#include "engine/random.h"

namespace game {

// How the honour of both sides changes when an attack succeeds or fails. Losses are negative.
struct BattleHonor {
  int64_t attackWin = 0, attackLose = 0, defenseWin = 0, defenseLose = 0;
};
// `barrackLv` is the attacker's. It sets the honour from which a victory brings no more.
BattleHonor getBattleHonorInfo(const XSONObject& gameSettings, int64_t barrackLv, int64_t attackerHonor,
                               int64_t defenderHonor, int stars, bool isDouble = false);

int64_t getBattleExpInfo(const XSONObject& gameSettings, std::string_view mode, int stars);

// The key of the honour stage that this honour has reached.
std::string getHonorStageNr(const XSONObject& gameSettings, int64_t honor);

// The attacker's limits for the loot of this day.
struct DailyLoot {
  std::string honorStage = "1";
  float moneyReduce = 1, materialReduce = 1;  // fraction of the loot that the attacker still gets
  bool isNationWarTarget = false;             // the nations of the two players are at war
};

// What the attacker takes, and what percentage of the opponent's stock that is.
struct BattleLoot {
  int64_t money = 0, material = 0, civRes = 0;
  int64_t moneyReduce = 0, materialReduce = 0, civResReduce = 0;
  int64_t honorReward = 0;  // comes on top of money and of material
};

// `armyValue` is that of the attacker's whole army. Nothing for modes without loot rules.
std::optional<BattleLoot> getBattleLootInfo(const XSONObject& gameSettings, std::string_view mode,
                                            const XSONObject& opponent, int64_t armyValue,
                                            const DailyLoot& daily, int stars, engine::Random& chance);

}  // namespace game
