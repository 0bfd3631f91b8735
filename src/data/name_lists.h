#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/unit_types.h"
#include "data/xson_object.h"

namespace game {

// Lists of names as they stand in saves and travel to the server. Many are made of two shorter ones.
using Names = std::vector<std::string>;

// Each name of `first` joined with each one of `second`: "cavalry" and "Atk" give "cavalryAtk".
Names joined(const Names& first, const Names& second);
// "lv1", "lv2", ...: the prefix, a number, and the ending.
Names numbered(std::string_view prefix, int from, int to, std::string_view ending = "");
Names together(Names first, const Names& second);
bool isOneOf(const Names& names, std::string_view name);

// Sets a copy of `value` under each name.
void fill(XSONObject object, const Names& names, const XSONObject& value);
XSONObject filled(const Names& names, const XSONObject& value);

inline const Names qualities = {"White", "Green", "Blue", "Purple", "Orange"};

// Items that raise attack or health of one unit type, or of all, for some days.
inline const Names timedItems =
    together(joined(Names(unitTypeNames.begin(), unitTypeNames.end()), {"Atk1Day", "Atk7Day"}),
             together(joined(Names(unitTypeNames.begin(), unitTypeNames.end()), {"Health1Day", "Health7Day"}),
                      joined({"all"}, {"Atk1Day", "Atk7Day", "Health1Day", "Health7Day"})));
inline const Names advancedItems = {
    "StaminaLimit",       "StaminaUnlimited", "DoubleLoot",        "DoubleGold", "DoubleMaterial",
    "ReduceBuildingTime", "ReduceScrollTime", "ReduceScrollTime2", "ReduceWWTS", "ReduceWWTS2"};
// The weapons of the world map, weakest first: level 1 of a weapon comes after the last level of the one
// before.
inline constexpr std::string_view mapWeapons[] = {"bomb", "bigBomb", "bio", "nuke"};
inline const Names mapItems =
    joined({"accelerate", "bomb", "bigBomb", "nuke", "bio"}, {"1", "2", "3", "4", "5"});

// The guide's notices in their order. Those up to number 33 belong to the player's first day.
inline const Names noticeKeys = {
    "n1",   "n2",   "n3",   "n3a", "n4",   "n5",   "n6",   "n6a", "n6b",  "n6c",  "n6d",  "n7",
    "n7a",  "n7b",  "n8",   "n9",  "n10",  "n10a", "n11",  "n12", "n13",  "n14",  "n14a", "n15",
    "n15a", "n15b", "n15c", "n16", "n16a", "n16b", "n16c", "n17", "n17a", "n17b", "n17c", "n18",
    "n18a", "n18b", "n18c", "n19", "n19a", "n19b", "n19c", "n20", "n20a", "n20b", "n21",  "n22",
    "n23",  "n24",  "n25",  "n26", "n27",  "n28",  "n29",  "n30", "n31",  "n32",  "n33",  "n33e",
    "n33a", "n33b", "n34",  "n35", "n36",  "n37",  "n38",  "n39"};

// The king's policies and pieces of equipment.
inline const Names policyIds = {"cnCiv",    "egyptCiv",  "arabicCiv",    "usCiv",     "greeceCiv",
                                "romaCiv",  "ukCiv",     "byzantineCiv", "franceCiv", "germanyCiv",
                                "japanCiv", "russiaCiv", "spainCiv",     "indiaCiv",  "mongoliaCiv"};
inline const Names equipmentIds = {"ancientDagger", "fireTotem",     "billowTomahawk", "evilSickle",
                                   "holySword",     "mithrilHammer", "knightCloak",    "fanaticsArmor",
                                   "icyRing",       "elfShield",     "marsBelt",       "goddessNecklace"};
// The bonuses that policies and equipment can give.
inline const Names policyBuffs = {"moneyBuff",
                                  "materialBuff",
                                  "civResBuff",
                                  "trainTSBuff",
                                  "trainSpyTSBuff",
                                  "trainMoneyBuff",
                                  "trainSpyMaterialBuff",
                                  "evolveTimeBuff",
                                  "civBuildingTimeBuff",
                                  "militaryBuildingTimeBuff",
                                  "resourceBuildingTimeBuff",
                                  "alchemyTimeBuff",
                                  "spyMarchTimeBuff",
                                  "civBuildingResBuff",
                                  "militaryBuildingResBuff",
                                  "resourceBuildingResBuff"};
inline const Names equipmentBuffs =
    together(joined(Names(unitTypeNames.begin(), unitTypeNames.end()), {"Atk"}),
             joined(Names(unitTypeNames.begin(), unitTypeNames.end()), {"HP"}));
// The goods that raise the levels of policies and equipment.
inline const Names policyItems = {"wood", "cotton", "stone", "cereals", "leather", "spices"};
inline const Names equipmentItems = {"iron", "copper", "silver", "sulfur", "niter", "meteorite"};

}  // namespace game
