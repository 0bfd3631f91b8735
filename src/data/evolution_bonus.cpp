#include "data/evolution_bonus.h"

#include <algorithm>

namespace game {
namespace {

using enum UnitType;
constexpr UnitType heavy[] = {heavyInfantry}, onLand[] = {lightInfantry, heavyInfantry, cavalry, longRange},
                   onGround[] = {lightInfantry, heavyInfantry, cavalry, longRange, navy};
constexpr EvolutionBonus bonuses[] = {{2, UnitAttribute::atk, 5, "heavyInfantry", heavy},
                                      {6, UnitAttribute::atk, 10, "UnitsOnLand", onLand},
                                      {9, UnitAttribute::morale, 10, "UnitsOnGround", onGround},
                                      {12, UnitAttribute::armor, 5, "UnitsOnGround", onGround},
                                      {13, UnitAttribute::united, 10, "UnitsOnGround", onGround},
                                      {31, UnitAttribute::atk, 100, "AllUnits", unitTypes},
                                      {36, UnitAttribute::miss, 20, "AllUnits", unitTypes},
                                      {37, UnitAttribute::atk, 300, "AllUnits", unitTypes}};

}  // namespace

const EvolutionBonus* evolutionBonus(int64_t civilization) {
  const auto* bonus = std::ranges::find(bonuses, civilization, &EvolutionBonus::civilization);
  return bonus == std::end(bonuses) ? nullptr : bonus;
}

bool addEvolutionBonus(const XSONObject& units, int64_t civilization) {
  const auto* bonus = evolutionBonus(civilization);
  if (!bonus) return false;
  const auto attribute = nameOf(bonus->attribute);
  for (UnitType type : bonus->types) {
    auto unit = units[nameOf(type)];
    unit.SetField(attribute, unit[attribute].n(0) + bonus->added);
  }
  return true;
}

}  // namespace game
