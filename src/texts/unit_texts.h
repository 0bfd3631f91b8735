#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/unit_types.h"
#include "game/hubs.h"

namespace game {

// Names, pictures, stars, prices and abilities of units, as shown to the player.
class UnitTexts : public GameModule {
 public:
  std::string getUnitTypeShowName(UnitType type) const;
  std::string getUnitShowNameByTypePhase(UnitType type, int64_t phase) const;
  std::string getCurrentUnitShowNameByType(UnitType type) const;
  std::string getUnitShowNameByName(std::string_view unitName) const;
  std::string getFullName(UnitType type, int64_t phase) const;  // Cavalry - Horseman
  std::string getCurrentFullName(UnitType type) const;

  std::string getUnitNameByTypePhase(UnitType type, int64_t phase) const;  // its name in the tables
  // The name of a unit's picture, which is the unit's name in the tables. An unknown phase counts as phase 1.
  std::string getUnitImageByTypePhase(UnitType type, int64_t phase) const;
  std::string getCurrentUnitImageByType(UnitType type) const;
  // Returns the type of a unit; also accepts a type's name, as armies of the world map may have either. Empty
  // for an unknown name.
  std::string getUnitTypeByUnitName(std::string_view unitName) const;

  std::string getUnitSpeedByTypePhase(UnitType type, int64_t phase) const;  // "--" for none
  std::string getUnitSpeedByUnitKey(std::string_view unitName) const;

  int64_t getUnitTypeStar(UnitType type) const;
  std::string getUnitAttribute(UnitType type, UnitAttribute attribute) const;
  static std::string getAttributeText(int64_t value);  // empty for 0
  // The player's bonus on `rawValue`: a coloured "+150"; empty below 1.
  std::string getUnitBuff(UnitType type, UnitAttribute attribute, int64_t rawValue) const;
  // The bonus of active items on `what`, "Atk" or "Health"; and the time left of one, a 7-day item first.
  std::string getUnitItemBuff(UnitType type, std::string_view what) const;  // + 20%
  std::string getUnitItemBuffCountdown(UnitType type, std::string_view what) const;
  std::string getUnitOwnedByType(UnitType type) const;
  std::string getCurrentUnitPriceByType(UnitType type) const;
  std::string getCurrentUnitTimeSandByType(UnitType type) const;
  std::string getCurrentUnitPopulationByType(UnitType type) const;
  std::string getCurrentPopulationDesc() const;  // 1,250/3,000

  // Texts about spies: their skill at a level, their number, and their march.
  std::string getSpyImage() const;
  std::string getSpySkillNameByLv(int64_t lv) const;
  std::string getSpySkillImageByLv(int64_t lv) const;
  std::string getSpySkillDescByLv(int64_t lv) const;
  std::string getCurrentSpyPopulationDesc() const;  // 3/10
  float getCurrentSpyPopulationPercent() const;
  std::string getSpyMarchCountdown() const;
  float getSpyMarchPercent() const;  // 0 begun .. 1 done

  std::string getUnlockNotice(UnitType type) const;  // names the barrack level that unlocks this type
};

}  // namespace game
