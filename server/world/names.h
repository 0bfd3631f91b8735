#pragma once

#include "data/name_lists.h"

namespace game::server {

// More names that the tables of the world are made of, as they travel.
inline const Names unitTypes(unitTypeNames.begin(), unitTypeNames.end());
inline const Names strategyNames = {"WaterBait",   "WaterFlank", "FireHumanwave", "FireStorm",
                                    "WindBlitz",   "WindMiss",   "AirDeception",  "AirDistraction",
                                    "EarthAmbush", "EarthCover"};
inline const Names skillNames = {"EarthShake",     "IntrepidAssault", "AgileRage",    "BattleTrance",
                                 "WarofGod",       "FanaticsArmor",   "WinterComing", "FogofWar",
                                 "PrimalRoar",     "ShadowofFear",    "LunaBlessing", "SonofSun",
                                 "VengefulSpirit", "RequiemofSouls"};
inline const Names attributes(unitAttributeNames.begin(), unitAttributeNames.end());

constexpr int palaceLevels = 10, barrackLevels = 22, vipLevels = 10;

}  // namespace game::server
