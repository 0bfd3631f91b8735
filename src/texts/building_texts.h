#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// How buildings read: pictures, names, levels and upgrades.
class BuildingTexts : public GameModule {
 public:
  // The name of a sprite; "none" for an unknown kind.
  std::string getBuildingSprite(std::string_view buildType, int64_t targetLv) const;
  std::string getBuildingSpriteByType(std::string_view buildType) const {
    return getBuildingSprite(buildType, 1);
  }
  std::string getBuildingSpriteByBID(std::string_view buildingID) const;
  std::string getBuildingUpgradeSpriteByBID(std::string_view buildingID) const;

  std::string getBuildingNameByType(std::string_view buildingType) const;
  std::string getBuildingNameByBID(std::string_view buildingID) const;
  std::string getBuildingDescByType(std::string_view buildingType) const;
  std::string getBuildingDescByBID(std::string_view buildingID) const;

  int64_t getBuildingLvNumberByBID(std::string_view buildingID) const;
  std::string getBuildingLvByBID(std::string_view buildingID) const;
  std::string getBuildingTitleByBID(std::string_view buildingID) const;  // Camp Lv. 5
  std::string getBuildingUpgradeLvByBID(std::string_view buildingID) const;

  std::string getBuildingUpgradeTimeByBID(std::string_view buildingID) const;
  std::string getBuildingUpgradeNoticeByType(std::string_view buildingType) const;
  std::string getBuildingUpgradeNoticeByBID(std::string_view buildingID) const;  // what the next level brings
  float getBuildingUpgradeProcessByBID(std::string_view buildingID) const;       // 0 begun .. 1 done

  // Of the building whose buttons or screen are open. What it yields and keeps, also against the highest
  // level; nothing of both for a kind that does neither.
  std::string getActiveBuildingResource() const;  // that it yields or keeps; empty for none
  std::string getActiveBuildingProduction() const;
  float getActiveBuildingProductionProcess() const;
  std::string getActiveBuildingStorage() const;
  float getActiveBuildingStorageProcess() const;

  // What its next level needs, in words.
  std::string getActiveBarrackUnitStar() const;  // 2★ Spearman
  std::string getActiveBuildingUpgradePrestige() const;
  std::string getActiveBuildingUpgradePalace() const;
  std::string getActiveBuildingUpgradeCiv() const;

 private:
  XSONObject active() const;  // its record; no node when none is chosen
  int64_t ofActive(std::string_view column) const;
  float shareOfHighest(std::string_view column) const;
};

}  // namespace game
