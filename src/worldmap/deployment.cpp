#include "worldmap/deployment.h"

#include <algorithm>

namespace game {

std::string_view groupOf(const XSONObject& deployed, std::string_view unit) {
  for (const auto group : armyGroups)
    if (deployed[group].exists() && deployed[group].HasField(unit)) return group;
  return armyGroups[0];
}

void addDeployDataToCity(XSONObject deployed, const XSONObject& march) {
  for (const auto& [name, value] : march) {
    if (std::ranges::find(armyGroups, name) == std::end(armyGroups)) {
      deployed.SetField(name, value.clone());
      continue;
    }
    if (value.Count() > 0) deployed.AddField(name, XSONObject::obj());
    for (const auto& [unit, record] : value) {
      const auto there = deployed[name][unit];
      there.exists() ? there["own"].IncNumber(record["own"].n())
                     : deployed[name].SetField(unit, record.clone());
    }
  }
}

void subDeployDataFromCity(XSONObject deployed, const XSONObject& march) {
  for (const auto group : armyGroups) {
    auto there = deployed[group];
    if (!there.exists()) continue;
    if (march[group].exists())
      for (const auto& [unit, record] : march[group]) {
        if (!there.HasField(unit)) continue;
        there[unit]["own"].IncNumber(-record["own"].n());
        if (there[unit]["own"].n() < 1) there.RemoveField(unit);
      }
    if (there.Count() == 0) deployed.RemoveField(group);
  }
}

}  // namespace game
