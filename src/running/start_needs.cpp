#include "running/start_needs.h"

#include <span>

#include "data/member_at.h"
#include "data/unit_types.h"

namespace game {
namespace {

constexpr std::string_view ofPlayer[] = {"playerInfo.serverTime",
                                         "playerInfo.lastServerTime",
                                         "playerInfo.prestige",
                                         "playerInfo.gem",
                                         "playerInfo.money.curPoints",
                                         "playerInfo.money.maxPoints",
                                         "playerInfo.material.curPoints",
                                         "playerInfo.material.maxPoints",
                                         "playerInfo.timeSand.curPoints",
                                         "playerInfo.timeSand.maxPoints",
                                         "playerInfo.civilizationRes.curPoints",
                                         "playerInfo.civilizationRes.maxPoints",
                                         "playerInfo.maxPopulation",
                                         "playerInfo.currentPopulation",
                                         "buildings.buildingCount",
                                         "buildings.palaceLv"};
constexpr std::string_view ofSettings[] = {"pvpControl.maxStamina", "pvpControl.staminaRecMin"};

std::string lack(const XSONObject& tree, std::span<const std::string_view> numbers) {
  for (const auto path : numbers)
    if (!tree.exists() || !memberIfThere(tree, path).IsNumber()) return std::string(path);
  return {};
}

}  // namespace

std::string missingInSettings(const XSONObject& gameSettings) { return lack(gameSettings, ofSettings); }

std::string missingInPlayer(const XSONObject& player) {
  if (auto missing = lack(player, ofPlayer); !missing.empty()) return missing;
  for (const auto type : unitTypes) {
    auto path = std::string("units.") + std::string(nameOf(type)) + ".own";
    if (!memberIfThere(player, path).IsNumber()) return path;
  }
  for (const auto& [id, building] : player["buildings"])
    if (building.IsObject() && !(building["lv"].IsNumber() && building["type"].IsString()))
      return "buildings." + id;
  return missingInSettings(player["gameSettings"]);
}

}  // namespace game
