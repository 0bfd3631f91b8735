#include "server/ready/complete_player.h"

#include <algorithm>
#include <map>

#include "battle/battle_result.h"
#include "data/building_kinds.h"
#include "server/sample/tables.h"

namespace game::server {

bool areBuildingsAllowed(const XSONObject& buildings, const XSONObject& before, const XSONObject& table) {
  const auto isLevel = [&](const BuildingKind& kind, int64_t lv) {
    return lv == 0 || buildingRow(table, kind.name, lv).exists();
  };
  for (const auto& kind : buildingKinds)
    if (!isLevel(kind, buildings[kind.level()].n(0))) return false;
  std::map<std::string_view, int64_t> stood, standing;
  for (const auto& [id, building] : before)
    if (const auto* kind = building.IsObject() ? buildingKind(building["type"].str("")) : nullptr)
      ++stood[kind->name];
  for (const auto& [id, building] : buildings) {
    if (!building.IsObject()) continue;
    const auto* kind = buildingKind(building["type"].str(""));
    if (!kind || !isLevel(*kind, building["lv"].n(0)) ||
        ++standing[kind->name] > std::max(stood[kind->name], mostBuildings(table, *kind, palaceLevels)))
      return false;
  }
  return true;
}

void completePlayer(const XSONObject& player, const XSONObject& buildings) {
  enforceStrategies(player);
  updateOldUnits(player["units"]);
  player["playerInfo"].SetField("palaceLv", player["buildings"]["palaceLv"].n());
  for (const auto& kind : buildingKinds) renewGifts(player, buildings, kind);
}

void addFirstBattleHonour(const XSONObject& player, int64_t battlesBefore) {
  const auto battles = player["battles"];
  if (battlesBefore == 0 && battles["battleCount"].n() > 0)
    battles["gloryMedals"].IncNumber(firstBattleHonor);
}

void enforceStrategies(const XSONObject& player) {
  for (const auto& [name, strategy] : player["strategies"]) strategy["valid"].SetNumber(1);
}

}  // namespace game::server
