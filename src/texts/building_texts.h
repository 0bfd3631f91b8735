#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Names, pictures, levels and upgrades of buildings, as shown to the player.
class BuildingTexts : public GameModule {
 public:
  // Returns the name of a sprite; "none" for an unknown kind.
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

  // About the active building, whose buttons or screen are open: what it produces and stores, also as a share
  // of what the highest level would; 0 for a kind that does neither.
  std::string getActiveBuildingResource() const;  // that it produces or stores; empty for none
  std::string getActiveBuildingProduction() const;
  float getActiveBuildingProductionProcess() const;
  std::string getActiveBuildingStorage() const;
  float getActiveBuildingStorageProcess() const;

  // Requirements of the active building's next level.
  std::string getActiveBarrackUnitStar() const;  // 2★ Spearman
  std::string getActiveBuildingUpgradePrestige() const;
  std::string getActiveBuildingUpgradePalace() const;
  std::string getActiveBuildingUpgradeCiv() const;

 private:
  XSONObject active() const;  // record of the active building; no node when there is none
  int64_t ofActive(std::string_view column) const;
  float shareOfHighest(std::string_view column) const;
};

}  // namespace game
