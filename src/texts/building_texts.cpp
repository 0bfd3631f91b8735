#include "texts/building_texts.h"

#include "data/building_kinds.h"
#include "data/database.h"
#include "data/lng_manager.h"
#include "data/times.h"
#include "rules/buildings.h"

namespace game {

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
  return "Lv. " + std::to_string(getBuildingLvNumberByBID(buildingID));
}

std::string BuildingTexts::getBuildingUpgradeLvByBID(std::string_view buildingID) const {
  return "Lv. " + std::to_string(getBuildingLvNumberByBID(buildingID) + 1);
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
  const auto total =
      i->buildings->row(building["type"].str(), building["lv"].n() + 1)["buildTime"].n() * 1000;
  return total == 0 ? 0 : 1 - float(left) / float(total);
}

}  // namespace game
