#pragma once

#include <functional>

#include "battle/battle.h"
#include "battle/rewards.h"

namespace game {

// What a report needs to know besides the battle itself.
struct BattleStakes {
  std::string oppID{};
  int64_t barrackLv = 0;  // the attacker's
  DailyLoot loot{};
  std::function<XSONObject(int stars)> scrolls{}, items{};  // return the loot of a win with that many stars
  XSONObject unitsTable{};                                  // the table "Units"
  std::string ubid{}, oppUBID{};                            // the brotherhoods of both players in a war
  std::string broURID{};  // for a revenge on behalf of `ubid`: the attack in its list of wanted players
  bool ignoreShield = false;
  int64_t seconds = 10;  // until the report takes effect
};

// What other players may see of a player's record: no secrets and no private data.
XSONObject publicInfo(const XSONObject& playerInfo);

// The report of a finished battle, as it is sent, stored and shown: it never holds a password or key.
XSONObject buildBattleResult(const Battle& battle, const BattleStakes& stakes, engine::Random& chance,
                             bool forceThreeStars = false);

// A new player's first battle is won without a fight and without losses.
constexpr int64_t firstBattleHonor = 30;
XSONObject buildFirstBattleResult(const Battle& battle, const BattleStakes& stakes, engine::Random& chance);

// Contains only stars and losses.
XSONObject getExpeditionBattleResult(const Battle& battle, const XSONObject& unitsTable);

}  // namespace game
