#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// An array that is indexed by an enum.
template <class Place, class T, size_t count>
struct NamedArray : std::array<T, count> {
  constexpr T& operator[](Place place) { return std::array<T, count>::operator[](size_t(place)); }
  constexpr const T& operator[](Place place) const { return std::array<T, count>::operator[](size_t(place)); }
};

// The six kinds of units. Everything that names them one after the other does so in this order.
enum class UnitType : uint8_t { lightInfantry, heavyInfantry, cavalry, longRange, airForce, navy };

template <class T>
using PerUnitType = NamedArray<UnitType, T, 6>;

inline constexpr PerUnitType<std::string_view> unitTypeNames{"lightInfantry", "heavyInfantry", "cavalry",
                                                             "longRange",     "airForce",      "navy"};
inline constexpr std::array unitTypes{UnitType::lightInfantry, UnitType::heavyInfantry, UnitType::cavalry,
                                      UnitType::longRange,     UnitType::airForce,      UnitType::navy};

constexpr std::string_view nameOf(UnitType type) { return unitTypeNames[type]; }

constexpr std::optional<UnitType> unitTypeNamed(std::string_view name) {
  for (UnitType type : unitTypes)
    if (nameOf(type) == name) return type;
  return std::nullopt;
}

// The attributes of a unit in battle; scrolls and barracks raise them.
enum class UnitAttribute : uint8_t {
  health,
  atk,
  atkSpeed,
  atkAccuracy,
  atkSplash,
  atkCriticalOdd,
  atkCriticalTimes,
  miss,
  armor,
  morale,
  rage,
  united
};

template <class T>
using PerUnitAttribute = NamedArray<UnitAttribute, T, 12>;

inline constexpr PerUnitAttribute<std::string_view> unitAttributeNames{
    "health",           "atk",  "atkSpeed", "atkAccuracy", "atkSplash", "atkCriticalOdd",
    "atkCriticalTimes", "miss", "armor",    "morale",      "rage",      "united"};

constexpr std::string_view nameOf(UnitAttribute attribute) { return unitAttributeNames[attribute]; }

// The name, in the "Units" table, of a kind of unit in one of its phases; empty when there is none.
std::string unitName(const XSONObject& unitsTable, std::string_view unitType, int64_t unitPhase);

// The row of the "Units" table that describes a kind of unit in one of its phases; no node when there is
// none.
XSONObject unitRow(const XSONObject& unitsTable, std::string_view unitType, int64_t unitPhase);

// How much of the camp one such unit takes; 0 when there is none.
int64_t unitPopulation(const XSONObject& unitsTable, std::string_view unitType, int64_t unitPhase);

}  // namespace game
