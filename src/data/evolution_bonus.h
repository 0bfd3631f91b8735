#pragma once

#include <span>

#include "data/unit_types.h"

namespace game {

// Some civilizations raise an attribute of some kinds of units for good, once they are evolved.
struct EvolutionBonus {
  int64_t civilization;
  UnitAttribute attribute;
  int64_t added;
  std::string_view unitsText;  // the key of the words for these kinds
  std::span<const UnitType> types;
};
const EvolutionBonus* evolutionBonus(int64_t civilization);  // none for most

// False for a civilization that raises nothing.
bool addEvolutionBonus(const XSONObject& units, int64_t civilization);

}  // namespace game
