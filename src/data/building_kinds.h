#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// Something that each level of a kind of building gives its player.
struct LevelGift {
  std::string_view column = {};  // of the kind's rows in the table "Buildings"
  std::string_view member = {};  // of the player: playerInfo.money.maxPoints
  bool addsUp = false;           // over all that stand; else the level reached last counts
  int64_t without = 0;           // what a player has who built none
};

// What buildings of a kind bring by themselves, or keep.
struct Yield {
  std::string_view resource = {};
  int64_t timesAnHour = 0;      // how often the column "auto" of the kind's rows comes
  std::string_view keeps = {};  // the column that tells how much of it may be there
};

// What one kind of building is called, how many may stand, what its levels give, and how it looks and sounds.
struct BuildingKind {
  std::string_view name;            // in records, tables and scenes
  std::string_view counter;         // palaceNr and palaceLv of the buildings; also its pictures: palace1
  std::string_view most = {};       // where the palace's row says how many may stand; empty: only one
  std::string_view extra = {};      // members of a new record before those of its upgrade, as JSON
  std::string_view extraLast = {};  // and after them
  bool keepsHighest = false;        // its level counter: the highest ever reached, else the one reached last
  std::array<LevelGift, 2> gifts = {};
  Yield yield = {};
  std::string_view sound;    // when it is pressed: Audio/Effects/sel_cheer
  std::array<int, 5> looks;  // the levels from which its second, third ... picture shows; 0: no such picture

  std::string number() const { return std::string(counter) + "Nr"; }  // how many stand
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
                 .extraLast = R"("summoning":false,"harvestTime":0,"summonUntil":0,"totalLoot":0,)",
                 .sound = "fortress",
                 .looks = {5, 10, 14, 18}},
    BuildingKind{.name = "ForeignMinistry", .counter = "foreignMinistry", .sound = "cheer", .looks = {7, 15}},
    BuildingKind{
        .name = "Intelligence", .counter = "intelligence", .sound = "drum", .looks = {2, 4, 6, 8, 10}}};

// Null for a name that is none of them.
constexpr const BuildingKind* buildingKind(std::string_view name) {
  const auto kind = std::ranges::find(buildingKinds, name, &BuildingKind::name);
  return kind == buildingKinds.end() ? nullptr : &*kind;
}

// The record of a new one, whose first level is under way.
XSONObject newBuilding(const BuildingKind& kind, int64_t upgradeUntil, int64_t x, int64_t y);

// It joins the section "buildings" and is counted there; gives its number.
std::string addBuilding(XSONObject buildings, const BuildingKind& kind, const XSONObject& record);

// What a level of a kind costs and gives, from the table "Buildings"; no node beyond the highest.
XSONObject buildingRow(const XSONObject& table, std::string_view kind, int64_t lv);

// How many of a kind a palace of this level allows.
int64_t mostBuildings(const XSONObject& table, const BuildingKind& kind, int64_t palaceLv);

// One of the player's buildings has reached the level that its record says: its kind's counter follows, and
// he gets the gifts. The barrack's unit and the experience of the level are not among them.
void takeLevel(const XSONObject& player, const XSONObject& table, XSONObject record);

// What the player has of a gift by all his buildings that stand.
int64_t giftOf(const XSONObject& player, const XSONObject& table, const BuildingKind& kind,
               const LevelGift& gift);

// One of the kind has been begun, or is no more: the player has just what those that stand give.
void renewGifts(const XSONObject& player, const XSONObject& table, const BuildingKind& kind);

}  // namespace game
