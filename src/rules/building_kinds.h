#pragma once

#include <algorithm>
#include <array>
#include <string_view>

namespace game {

// What one kind of building is called, how many may stand, and how it looks and sounds.
struct BuildingKind {
  std::string_view name;       // in records, tables and scenes
  std::string_view counter;    // palaceNr and palaceLv of the buildings; also its pictures: palace1
  std::string_view most;       // where the palace's row says how many may stand; empty: only one
  std::string_view extra;      // members of a new record before those of its upgrade, as JSON
  std::string_view extraLast;  // and after them
  std::string_view sound;      // when it is pressed: Audio/Effects/sel_cheer
  std::array<int, 5> looks;  // the levels from which its second, third ... picture shows; 0: no such picture
};

inline constexpr std::array buildingKinds{
    BuildingKind{"Palace", "palace", "", "", "", "cheer", {3, 4, 5, 7, 9}},
    BuildingKind{"EvolutionLab", "evolutionLab", "maxEvolutionLab", "", "", "cheer", {6, 10, 16}},
    BuildingKind{"Bank",
                 "bank",
                 "maxBank",
                 R"("printing":false,"harvestTime":0,"harvestMoney":0,)",
                 R"("auto":100,)",
                 "gate",
                 {6, 12, 16}},
    BuildingKind{"Treasury", "treasury", "maxTreasury", "", "", "gate", {5, 11, 15, 19}},
    BuildingKind{"Factory", "factory", "maxFactory", R"("auto":100,)", "", "gate", {3, 6, 10, 14, 18}},
    BuildingKind{"Warehouse", "warehouse", "maxWarehouse", "", "", "gate", {4, 7, 11, 15, 19}},
    BuildingKind{"Barrack",
                 "barrack",
                 "maxBarrack",
                 R"("training":false,"trainingType":"","trainingAmount":0,"harvestTime":0,)",
                 R"("maxUnitQuene":20,)",
                 "barracks",
                 {4, 7, 11, 15, 19}},
    BuildingKind{"Camp", "camp", "maxCamp", "", "", "barracks", {5, 11, 15, 19}},
    BuildingKind{"BlackSuite",
                 "blackSuite",
                 "maxBlackSuite",
                 R"("training":false,"trainingAmount":0,"harvestTime":0,"currentAmount":0,"marching":false,)"
                 R"("marchUntil":0,"marchValue":0,"marchSpy":0,)",
                 R"("maxUnitQuene":20,)",
                 "fortress",
                 {4, 7, 9}},
    BuildingKind{"Cemetery",
                 "cemetery",
                 "",
                 "",
                 R"("summoning":false,"harvestTime":0,"summonUntil":0,"totalLoot":0,)",
                 "fortress",
                 {5, 10, 14, 18}},
    BuildingKind{"ForeignMinistry", "foreignMinistry", "", "", "", "cheer", {7, 15}},
    BuildingKind{"Intelligence", "intelligence", "", "", "", "drum", {2, 4, 6, 8, 10}}};

// Null for a name that is none of the twelve.
constexpr const BuildingKind* buildingKind(std::string_view name) {
  const auto kind = std::ranges::find(buildingKinds, name, &BuildingKind::name);
  return kind == buildingKinds.end() ? nullptr : &*kind;
}

}  // namespace game
