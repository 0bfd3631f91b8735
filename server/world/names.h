#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/unit_types.h"

namespace game::server {

// The names that the tables of the world are made of, as they travel.
using Names = std::vector<std::string>;

// Every name of the first list followed by every one of the second.
Names joined(const Names& first, const Names& second);
// "lv1", "lv2", ... with what follows the number.
Names numbered(std::string_view prefix, int from, int to, std::string_view ending = "");
Names together(Names first, const Names& second);

inline const Names unitTypes(unitTypeNames.begin(), unitTypeNames.end());
inline const Names qualities = {"White", "Green", "Blue", "Purple", "Orange"};
inline const Names buildingKinds = {"Palace",          "EvolutionLab", "Bank", "Treasury",   "Factory",
                                    "Warehouse",       "Barrack",      "Camp", "BlackSuite", "Cemetery",
                                    "ForeignMinistry", "Intelligence"};
inline const Names strategyNames = {"WaterBait",   "WaterFlank", "FireHumanwave", "FireStorm",
                                    "WindBlitz",   "WindMiss",   "AirDeception",  "AirDistraction",
                                    "EarthAmbush", "EarthCover"};
inline const Names skillNames = {"EarthShake",     "IntrepidAssault", "AgileRage",    "BattleTrance",
                                 "WarofGod",       "FanaticsArmor",   "WinterComing", "FogofWar",
                                 "PrimalRoar",     "ShadowofFear",    "LunaBlessing", "SonofSun",
                                 "VengefulSpirit", "RequiemofSouls"};
inline const Names attributes(unitAttributeNames.begin(), unitAttributeNames.end());
inline const Names languages = {"EN", "CN", "TW", "JP", "DE", "FR", "ES", "RU", "AR"};

// Items that raise attack or health of one unit type, or of all, for some days.
inline const Names timedItems =
    together(joined(unitTypes, {"Atk1Day", "Atk7Day"}),
             together(joined(unitTypes, {"Health1Day", "Health7Day"}),
                      joined({"all"}, {"Atk1Day", "Atk7Day", "Health1Day", "Health7Day"})));
inline const Names advancedItems = {
    "StaminaLimit",       "StaminaUnlimited", "DoubleLoot",        "DoubleGold", "DoubleMaterial",
    "ReduceBuildingTime", "ReduceScrollTime", "ReduceScrollTime2", "ReduceWWTS", "ReduceWWTS2"};
inline const Names mapItems =
    joined({"accelerate", "bomb", "bigBomb", "nuke", "bio"}, {"1", "2", "3", "4", "5"});

inline const Names policyIds = {"cnCiv",    "egyptCiv",  "arabicCiv",    "usCiv",     "greeceCiv",
                                "romaCiv",  "ukCiv",     "byzantineCiv", "franceCiv", "germanyCiv",
                                "japanCiv", "russiaCiv", "spainCiv",     "indiaCiv",  "mongoliaCiv"};
inline const Names policyNations = {"CN", "",   "",   "US", "GR", "IT", "UK", "TR",
                                    "FR", "DE", "JP", "RU", "ES", "IN", "MN"};
inline const Names equipmentIds = {"ancientDagger", "fireTotem",     "billowTomahawk", "evilSickle",
                                   "holySword",     "mithrilHammer", "knightCloak",    "fanaticsArmor",
                                   "icyRing",       "elfShield",     "marsBelt",       "goddessNecklace"};
inline const Names policyItems = {"wood", "cotton", "stone", "cereals", "leather", "spices"};
inline const Names equipmentItems = {"iron", "copper", "silver", "sulfur", "niter", "meteorite"};

constexpr int palaceLevels = 10, barrackLevels = 22, vipLevels = 10;

}  // namespace game::server
