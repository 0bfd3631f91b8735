#pragma once

#include "data/unit_types.h"

namespace game {

// What a player researches for battles: the members of the section "strategies", in this order everywhere.
enum class Strategy : uint8_t {
  waterBait,
  waterFlank,
  fireHumanwave,
  fireStorm,
  windBlitz,
  windMiss,
  airDeception,
  airDistraction,
  earthAmbush,
  earthCover
};

template <class T>
using PerStrategy = NamedArray<Strategy, T, 10>;

inline constexpr PerStrategy<std::string_view> strategyNames{
    "WaterBait", "WaterFlank",   "FireHumanwave",  "FireStorm",   "WindBlitz",
    "WindMiss",  "AirDeception", "AirDistraction", "EarthAmbush", "EarthCover"};

// What a magic scroll gives the player's army for some hours: members of the section "buff", in this order
// everywhere.
enum class Skill : uint8_t {
  earthShake,
  intrepidAssault,
  agileRage,
  battleTrance,
  warofGod,
  fanaticsArmor,
  winterComing,
  fogofWar,
  primalRoar,
  shadowofFear,
  lunaBlessing,
  sonofSun,
  vengefulSpirit,
  requiemofSouls
};

template <class T>
using PerSkill = NamedArray<Skill, T, 14>;

inline constexpr PerSkill<std::string_view> skillNames{
    "EarthShake",    "IntrepidAssault", "AgileRage",      "BattleTrance",  "WarofGod",
    "FanaticsArmor", "WinterComing",    "FogofWar",       "PrimalRoar",    "ShadowofFear",
    "LunaBlessing",  "SonofSun",        "VengefulSpirit", "RequiemofSouls"};

}  // namespace game
