#include "data/evolution_bonus.h"

#include <algorithm>
#include <span>

#include "data/unit_types.h"

namespace game {
namespace {

using enum UnitType;
constexpr UnitType heavy[] = {heavyInfantry}, onLand[] = {lightInfantry, heavyInfantry, cavalry, longRange},
                   onGround[] = {lightInfantry, heavyInfantry, cavalry, longRange, navy};
struct Bonus {
  int64_t civilization;
  UnitAttribute attribute;
  int64_t added;
  std::span<const UnitType> types;
};
constexpr Bonus bonuses[] = {
    {2, UnitAttribute::atk, 5, heavy},         {6, UnitAttribute::atk, 10, onLand},
    {9, UnitAttribute::morale, 10, onGround},  {12, UnitAttribute::armor, 5, onGround},
    {13, UnitAttribute::united, 10, onGround}, {31, UnitAttribute::atk, 100, unitTypes},
    {36, UnitAttribute::miss, 20, unitTypes},  {37, UnitAttribute::atk, 300, unitTypes}};

}  // namespace

bool addEvolutionBonus(const XSONObject& units, int64_t civilization) {
  const auto* bonus = std::ranges::find(bonuses, civilization, &Bonus::civilization);
  if (bonus == std::end(bonuses)) return false;
  const auto attribute = nameOf(bonus->attribute);
  for (UnitType type : bonus->types) {
    auto unit = units[nameOf(type)];
    unit.SetField(attribute, unit[attribute].n(0) + bonus->added);
  }
  return true;
}

}  // namespace game
