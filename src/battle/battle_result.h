#pragma once

#include <functional>

#include "battle/battle.h"
#include "battle/rewards.h"

namespace game {

// What a battle is fought for, as far as its armies do not tell it.
struct BattleStakes {
  std::string oppID{};
  int64_t barrackLv = 0;  // the attacker's
  DailyLoot loot{};
  std::function<XSONObject(int stars)> scrolls{}, items{};  // what a win of so many stars brings
  XSONObject unitsTable{};                                  // the table "Units"
  std::string ubid{}, oppUBID{};                            // the brotherhoods, when they are at war
  std::string broURID{};  // the wanted attack for which the brotherhood `ubid` takes revenge
  bool ignoreShield = false;
  int64_t seconds = 10;  // until the report counts
};

// What others may read of a player: no secrets, and nothing that is only his own.
XSONObject publicInfo(const XSONObject& playerInfo);

// The report of a finished battle, as it is sent, stored and shown: it never holds a password or key.
XSONObject buildBattleResult(const Battle& battle, const BattleStakes& stakes, engine::Random& chance,
                             bool forceThreeStars = false);

// A new player's first battle is won without a fight and without losses.
constexpr int64_t firstBattleHonor = 30;
XSONObject buildFirstBattleResult(const Battle& battle, const BattleStakes& stakes, engine::Random& chance);

// Stars and losses only.
XSONObject getExpeditionBattleResult(const Battle& battle, const XSONObject& unitsTable);

}  // namespace game
