#pragma once

#include "battle/battle_result.h"

namespace game {

// Settings for short battles that are easy to calculate.
inline XSONObject plainSettings() {
  return XSONObject::Parse(R"({
    "pvpControl": {"battleRounds": 4, "extraRoundMin": 0, "expeditionExtraRoundMin": 30, "maxSingleLostPercentage": 40,
      "s1Rate": 2, "s2Rate": 35, "s3Rate": 50, "expPerBattle": 25, "slowHonorLimit": 3000, "BWinDivisor": 150,
      "BLoseDivisor": 150, "RWinDivisor": 100, "RLoseDivisor1": 100, "RLoseDivisor2": 200, "maxHonor5": 2000,
      "assumeLost": 40, "rawRevenueMax": 200, "randomRevenueMax": 50, "broBattleBonus": 150},
    "constControl": {"ARMOR_EFFECT_MAX": 75, "VALID_RATIO_BASE": 6, "AI_EXP_TIMES": 50, "AI_RES_TIMES": 100},
    "honorControl": {"1": {"limit": 5000, "reward": 100}},
    "resRobPercent": {"th1": 10, "th3": 20}, "civRobPercent": {"th1": 5, "th3": 10},
    "worldWarSettings": {"nationWarBonus3": 5},
    "itemControl": {"allAtk1Day": {"buffEffect": 10}, "allAtk7Day": {"buffEffect": 10},
                    "cavalryAtk1Day": {"buffEffect": 5}, "navyHealth7Day": {"buffEffect": 7}}
  })");
}

// A unit type in an army; attributes that are not listed keep plain values.
struct Troop {
  UnitType type;
  int64_t own, atk, health;
  int phase = 1;
  std::vector<std::pair<UnitAttribute, int64_t>> attributes = {};
};

inline XSONObject record(const std::string& username, const std::vector<Troop>& troops) {
  auto units = XSONObject::obj();
  for (UnitType type : unitTypes) {
    auto unit = XSONObject::obj({{"own", 0}, {"unitPhase", 0}});
    for (auto name : unitAttributeNames) unit.SetField(name, 0);
    unit.SetField("atkSpeed", 100);
    unit.SetField("atkAccuracy", 100);
    units.SetField(nameOf(type), unit);
  }
  for (const Troop& troop : troops) {
    auto unit = units[nameOf(troop.type)];
    unit.SetField("own", troop.own);
    unit.SetField("unitPhase", troop.phase);
    unit.SetField("atk", troop.atk);
    unit.SetField("health", troop.health);
    for (auto [attribute, value] : troop.attributes) unit.SetField(nameOf(attribute), value);
  }
  return XSONObject::obj({{"playerInfo", XSONObject::obj({{"username", username}})}, {"units", units}});
}

}  // namespace game
