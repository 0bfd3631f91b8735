#include "data/unit_types.h"

namespace game {

std::string unitName(const XSONObject& unitsTable, std::string_view unitType, int64_t unitPhase) {
  for (const auto& [name, row] : unitsTable)
    if (row["unitPhase"].n() == unitPhase && row["unitType"].str() == unitType) return name;
  return {};
}

XSONObject unitRow(const XSONObject& unitsTable, std::string_view unitType, int64_t unitPhase) {
  return unitsTable[unitName(unitsTable, unitType, unitPhase)];
}

int64_t unitPopulation(const XSONObject& unitsTable, std::string_view unitType, int64_t unitPhase) {
  const auto row = unitRow(unitsTable, unitType, unitPhase);
  return row.exists() ? row["population"].n() : 0;
}

}  // namespace game
