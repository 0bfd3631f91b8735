#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/unit_types.h"
#include "data/xson_object.h"

namespace game {

// Lists of names as they stand in saves and travel to the server. Many are made of two shorter ones.
using Names = std::vector<std::string>;

// Every name of the first list followed by every one of the second.
Names joined(const Names& first, const Names& second);
// "lv1", "lv2", ... with what follows the number.
Names numbered(std::string_view prefix, int from, int to, std::string_view ending = "");
Names together(Names first, const Names& second);

// The same value under each name, a copy for each.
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
inline const Names mapItems =
    joined({"accelerate", "bomb", "bigBomb", "nuke", "bio"}, {"1", "2", "3", "4", "5"});

// The king's advantages, and what they are raised with.
inline const Names policyIds = {"cnCiv",    "egyptCiv",  "arabicCiv",    "usCiv",     "greeceCiv",
                                "romaCiv",  "ukCiv",     "byzantineCiv", "franceCiv", "germanyCiv",
                                "japanCiv", "russiaCiv", "spainCiv",     "indiaCiv",  "mongoliaCiv"};
inline const Names equipmentIds = {"ancientDagger", "fireTotem",     "billowTomahawk", "evilSickle",
                                   "holySword",     "mithrilHammer", "knightCloak",    "fanaticsArmor",
                                   "icyRing",       "elfShield",     "marsBelt",       "goddessNecklace"};
inline const Names policyItems = {"wood", "cotton", "stone", "cereals", "leather", "spices"};
inline const Names equipmentItems = {"iron", "copper", "silver", "sulfur", "niter", "meteorite"};

}  // namespace game
