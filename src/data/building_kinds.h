#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// Something that a level of a building gives the player, such as room for money.
struct LevelGift {
  std::string_view column = {};  // where the amount stands in the table "Buildings"
  std::string_view member = {};  // the number of the player that it sets: playerInfo.money.maxPoints
  bool addsUp = false;           // summed over all buildings of the kind; else the level reached last counts
  int64_t without = 0;           // the player's amount without such a building
};

// What buildings of a kind produce by themselves, or store.
struct Yield {
  std::string_view resource = {};
  int64_t timesAnHour = 0;      // how often an hour the amount in the table's column "auto" is produced
  std::string_view keeps = {};  // the table's column with the storage capacity
};

// What one kind of building is called, how many may stand, what its levels give, and how it looks and sounds.
struct BuildingKind {
  std::string_view name;            // in records, tables and scenes
  std::string_view counter;         // prefix of its counters, palaceNr and palaceLv, and sprites: palace1
  std::string_view most = {};       // column of the palace's row that limits their number; empty: one
  bool isSingle = false;            // never more than one, even where that column allows more
  std::string_view extra = {};      // JSON members of a new building's record, before those of its upgrade
  std::string_view extraLast = {};  // JSON members after those of its upgrade
  bool keepsHighest = false;        // `level()` counts the highest level ever reached, else the last
  std::array<LevelGift, 2> gifts = {};
  Yield yield = {};
  std::string_view sound;    // played when the building is tapped: Audio/Effects/sel_cheer
  std::array<int, 5> looks;  // levels from which the second, third ... picture is shown; 0: no such picture

  std::string number() const { return std::string(counter) + "Nr"; }  // counts the buildings of this kind
  std::string level() const { return std::string(counter) + "Lv"; }
};

inline constexpr std::array buildingKinds{
    BuildingKind{.name = "Palace",
                 .counter = "palace",
                 .gifts = {{{"maxTimeSand", "playerInfo.timeSand.maxPoints", false, 10'000},
                            {"maxAtkTimes", "battles.maxAtkTimes", false, 5}}},
                 .yield = {"timeSand", 3600, "maxTimeSand"},
                 .sound = "cheer",
                 .looks = {3, 4, 5, 7, 9}},
    BuildingKind{.name = "EvolutionLab",
                 .counter = "evolutionLab",
                 .most = "maxEvolutionLab",
                 .gifts = {{{"maxCivRes", "playerInfo.civilizationRes.maxPoints", false, 5000}}},
                 .yield = {"civilizationRes", 60, "maxCivRes"},
                 .sound = "cheer",
                 .looks = {6, 10, 16}},
    BuildingKind{.name = "Bank",
                 .counter = "bank",
                 .most = "maxBank",
                 .extra = R"("printing":false,"harvestTime":0,"harvestMoney":0,)",
                 .extraLast = R"("auto":100,)",
                 .keepsHighest = true,
                 .yield = {"money", 60},
                 .sound = "gate",
                 .looks = {6, 12, 16}},
    BuildingKind{.name = "Treasury",
                 .counter = "treasury",
                 .most = "maxTreasury",
                 .keepsHighest = true,
                 .gifts = {{{"maxMoney", "playerInfo.money.maxPoints", true, 50'000}}},
                 .yield = {"money", 0, "maxMoney"},
                 .sound = "gate",
                 .looks = {5, 11, 15, 19}},
    BuildingKind{.name = "Factory",
                 .counter = "factory",
                 .most = "maxFactory",
                 .extra = R"("auto":100,)",
                 .keepsHighest = true,
                 .yield = {"material", 60},
                 .sound = "gate",
                 .looks = {3, 6, 10, 14, 18}},
    BuildingKind{.name = "Warehouse",
                 .counter = "warehouse",
                 .most = "maxWarehouse",
                 .keepsHighest = true,
                 .gifts = {{{"maxMaterial", "playerInfo.material.maxPoints", true, 50'000}}},
                 .yield = {"material", 0, "maxMaterial"},
                 .sound = "gate",
                 .looks = {4, 7, 11, 15, 19}},
    BuildingKind{.name = "Barrack",
                 .counter = "barrack",
                 .most = "maxBarrack",
                 .extra = R"("training":false,"trainingType":"","trainingAmount":0,"harvestTime":0,)",
                 .extraLast = R"("maxUnitQuene":20,)",
                 .keepsHighest = true,
                 .sound = "barracks",
                 .looks = {4, 7, 11, 15, 19}},
    BuildingKind{.name = "Camp",
                 .counter = "camp",
                 .most = "maxCamp",
                 .keepsHighest = true,
                 .gifts = {{{"maxPopulation", "playerInfo.maxPopulation", true},
                            {"maxPopulation", "playerInfo.rts.maxPopulation", true}}},
                 .yield = {"population", 0, "maxPopulation"},
                 .sound = "barracks",
                 .looks = {5, 11, 15, 19}},
    BuildingKind{.name = "BlackSuite",
                 .counter = "blackSuite",
                 .most = "maxBlackSuite",
                 .extra = R"("training":false,"trainingAmount":0,"harvestTime":0,"currentAmount":0,)"
                          R"("marching":false,"marchUntil":0,"marchValue":0,"marchSpy":0,)",
                 .extraLast = R"("maxUnitQuene":20,)",
                 .yield = {"population", 0, "maxSpies"},
                 .sound = "fortress",
                 .looks = {4, 7, 9}},
    BuildingKind{.name = "Cemetery",
                 .counter = "cemetery",
                 .most = "maxCemetery",
                 .isSingle = true,
                 .extraLast = R"("summoning":false,"harvestTime":0,"summonUntil":0,"totalLoot":0,)",
                 .sound = "fortress",
                 .looks = {5, 10, 14, 18}},
    BuildingKind{.name = "ForeignMinistry",
                 .counter = "foreignMinistry",
                 .most = "maxForeignMinistry",
                 .isSingle = true,
                 .sound = "cheer",
                 .looks = {7, 15}},
    BuildingKind{.name = "Intelligence",
                 .counter = "intelligence",
                 .most = "maxIntelligence",
                 .isSingle = true,
                 .sound = "drum",
                 .looks = {2, 4, 6, 8, 10}}};

// Null when no kind has this name.
constexpr const BuildingKind* buildingKind(std::string_view name) {
  const auto kind = std::ranges::find(buildingKinds, name, &BuildingKind::name);
  return kind == buildingKinds.end() ? nullptr : &*kind;
}

// The record of a new building, whose first level is under construction.
XSONObject newBuilding(const BuildingKind& kind, int64_t upgradeUntil, int64_t x, int64_t y);

// Adds a building's record to the section "buildings" and counts it there. Returns the building's id.
std::string addBuilding(XSONObject buildings, const BuildingKind& kind, const XSONObject& record);

// What a building of a kind costs and gives at a level, from the table "Buildings"; no node beyond the
// highest.
XSONObject buildingRow(const XSONObject& table, std::string_view kind, int64_t lv);

// How many buildings of a kind a palace of this level allows.
int64_t mostBuildings(const XSONObject& table, const BuildingKind& kind, int64_t palaceLv);

// Call when a building has reached the level in its `record`: updates the counter of its kind and gives the
// player what the level brings. The unit that a barrack unlocks and the experience are the caller's part.
void applyLevel(const XSONObject& player, const XSONObject& table, XSONObject record);

// The value of a gift that follows from the player's present buildings.
int64_t giftAmount(const XSONObject& player, const XSONObject& table, const BuildingKind& kind,
                   const LevelGift& gift);

// Call when a building of this kind was begun or removed: sets its gifts anew from the present buildings.
void renewGifts(const XSONObject& player, const XSONObject& table, const BuildingKind& kind);

}  // namespace game
