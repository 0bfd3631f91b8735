#pragma once

#include <span>

#include "data/unit_types.h"

namespace game {

// Some civilizations raise an attribute of some kinds of units for good, once they are evolved.
struct EvolutionBonus {
  int64_t civilization;
  UnitAttribute attribute;
  int64_t added;
  std::string_view unitsText;  // text key that names these kinds of units
  std::span<const UnitType> types;
};
const EvolutionBonus* evolutionBonus(int64_t civilization);  // null for most civilizations

// Adds the civilization's bonus to a section "units"; false when it has none.
bool addEvolutionBonus(const XSONObject& units, int64_t civilization);

}  // namespace game
