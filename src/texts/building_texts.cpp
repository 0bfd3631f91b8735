#include "texts/building_texts.h"

#include <algorithm>

#include "data/building_kinds.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "rules/buff_manager.h"
#include "rules/buildings.h"
#include "texts/research_texts.h"
#include "texts/resource_texts.h"
#include "ui/popups.h"

namespace game {
namespace {

Yield yieldOf(const XSONObject& building) {
  const auto* kind = building.exists() ? buildingKind(building["type"].str()) : nullptr;
  return kind ? kind->yield : Yield{};
}

}  // namespace

std::string BuildingTexts::getBuildingSprite(std::string_view buildType, int64_t targetLv) const {
  const auto kind = buildingKind(buildType);
  if (!kind) return "none";
  const auto look =
      1 + std::ranges::count_if(kind->looks, [&](int from) { return from && targetLv >= from; });
  return std::string(kind->counter) + std::to_string(look);
}

std::string BuildingTexts::getBuildingSpriteByBID(std::string_view buildingID) const {
  return getBuildingSprite((*i->buildings)[buildingID]["type"].str(), getBuildingLvNumberByBID(buildingID));
}

std::string BuildingTexts::getBuildingUpgradeSpriteByBID(std::string_view buildingID) const {
  return getBuildingSprite((*i->buildings)[buildingID]["type"].str(),
                           getBuildingLvNumberByBID(buildingID) + 1);
}

std::string BuildingTexts::getBuildingNameByType(std::string_view buildingType) const {
  return text(buildingType);
}

std::string BuildingTexts::getBuildingNameByBID(std::string_view buildingID) const {
  return getBuildingNameByType((*i->buildings)[buildingID]["type"].str());
}

std::string BuildingTexts::getBuildingDescByType(std::string_view buildingType) const {
  return text(std::string(buildingType) + "Desc");
}

std::string BuildingTexts::getBuildingDescByBID(std::string_view buildingID) const {
  return getBuildingDescByType((*i->buildings)[buildingID]["type"].str());
}

int64_t BuildingTexts::getBuildingLvNumberByBID(std::string_view buildingID) const {
  return (*i->buildings)[buildingID]["lv"].n();
}

std::string BuildingTexts::getBuildingLvByBID(std::string_view buildingID) const {
  return text("Lv", {std::to_string(getBuildingLvNumberByBID(buildingID))});
}

std::string BuildingTexts::getBuildingTitleByBID(std::string_view buildingID) const {
  return text("LvOf",
              {getBuildingNameByBID(buildingID), std::to_string(getBuildingLvNumberByBID(buildingID))});
}

std::string BuildingTexts::getBuildingUpgradeLvByBID(std::string_view buildingID) const {
  return text("Lv", {std::to_string(getBuildingLvNumberByBID(buildingID) + 1)});
}

std::string BuildingTexts::getBuildingUpgradeTimeByBID(std::string_view buildingID) const {
  const auto building = (*i->buildings)[buildingID];
  const auto next = i->buildings->row(building["type"].str(), building["lv"].n() + 1);
  const auto seconds = next.exists() ? next["buildTime"].n() : 0;
  return seconds == 0 ? "-:-:-" : getReadableCountdownText(*i->lng, seconds * 1000);
}

std::string BuildingTexts::getBuildingUpgradeNoticeByType(std::string_view buildingType) const {
  return text(std::string(buildingType) + "Upgrade");
}

std::string BuildingTexts::getBuildingUpgradeNoticeByBID(std::string_view buildingID) const {
  const auto building = (*i->buildings)[buildingID];
  const auto kind = building["type"].str();
  if (kind != "Barrack") return getBuildingUpgradeNoticeByType(kind);
  const auto unit = i->buildings->row(kind, building["lv"].n() + 1)["unlockUnit"].str();
  const auto type = i->d->db["Units"][unit]["unitType"].str();
  return text("UnlockUnitNotice", {text(type), text(unit)});
}

float BuildingTexts::getBuildingUpgradeProcessByBID(std::string_view buildingID) const {
  const auto building = (*i->buildings)[buildingID];
  if (!building["upgrading"].b()) return 1;
  const auto left = building["upgradeUntil"].n() - i->d->serverTime;
  const auto next = i->buildings->row(building["type"].str(), building["lv"].n() + 1);
  const auto total = next.exists() ? next["buildTime"].n() * secondMs : 0;
  return total == 0 ? 0 : 1 - float(left) / float(total);
}

XSONObject BuildingTexts::active() const {
  const auto& id = u->popups->building();
  return id.empty() ? XSONObject() : (*i->buildings)[id];
}

int64_t BuildingTexts::ofActive(std::string_view column) const {
  const auto building = active();
  if (!building.exists() || building["lv"].n() < 1 || column.empty()) return 0;
  return i->buildings->row(building["type"].str(), building["lv"].n())[column].n();
}

float BuildingTexts::shareOfHighest(std::string_view column) const {
  const auto now = ofActive(column);
  if (now == 0) return 0;
  const auto type = active()["type"].str();
  int64_t lv = active()["lv"].n();
  while (i->buildings->row(type, lv + 1).exists()) ++lv;
  return float(now) / float(i->buildings->row(type, lv)[column].n());
}

std::string BuildingTexts::getActiveBuildingResource() const {
  return std::string(yieldOf(active()).resource);
}

// Includes only a doubling that the player bought: the screen lists the other bonuses separately.
std::string BuildingTexts::getActiveBuildingProduction() const {
  const auto yield = yieldOf(active());
  const auto anHour = yield.timesAnHour == 0 ? 0 : ofActive("auto") * yield.timesAnHour;
  const auto times = anHour == 0 ? 1 : 1 + rounded(i->bm->getDoubling(yield.resource));
  return u->resourceTexts->getProductionText(anHour * times);
}

float BuildingTexts::getActiveBuildingProductionProcess() const {
  return yieldOf(active()).timesAnHour == 0 ? 0 : shareOfHighest("auto");
}

std::string BuildingTexts::getActiveBuildingStorage() const {
  return getNumberText(ofActive(yieldOf(active()).keeps));
}

float BuildingTexts::getActiveBuildingStorageProcess() const {
  return shareOfHighest(yieldOf(active()).keeps);
}

std::string BuildingTexts::getActiveBarrackUnitStar() const {
  const auto next = i->buildings->getUpgrade(u->popups->building());
  if (!next || next->unit.empty()) return {};
  return text("StarsOf", {std::to_string(next->stars), text(next->unit)});
}

std::string BuildingTexts::getActiveBuildingUpgradePrestige() const {
  const auto next = i->buildings->getUpgrade(u->popups->building());
  return text("PlayerLvNr", {std::to_string(next ? next->level : 0)});
}

std::string BuildingTexts::getActiveBuildingUpgradePalace() const {
  const auto next = i->buildings->getUpgrade(u->popups->building());
  return text("LvOf", {getBuildingNameByType("Palace"), std::to_string(next ? next->level : 0)});
}

std::string BuildingTexts::getActiveBuildingUpgradeCiv() const {
  const auto next = i->buildings->getUpgrade(u->popups->building());
  if (!next || next->civilization == 0) return {};
  return text("CivilizationOf", {u->researchTexts->getCivilizationNameByID(next->civilization)});
}

}  // namespace game
