#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/unit_types.h"
#include "game/hubs.h"

namespace game {

// How units read: names, pictures, stars, what one of them costs and can do.
class UnitTexts : public GameModule {
 public:
  std::string getUnitTypeShowName(UnitType type) const;
  std::string getUnitShowNameByTypePhase(UnitType type, int64_t phase) const;
  std::string getCurrentUnitShowNameByType(UnitType type) const;
  std::string getUnitShowNameByName(std::string_view unitName) const;
  std::string getFullName(UnitType type, int64_t phase) const;  // Cavalry - Horseman
  std::string getCurrentFullName(UnitType type) const;

  // The unit's own name in the tables, which is also that of its picture.
  std::string getUnitNameByTypePhase(UnitType type, int64_t phase) const;
  // Of the first phase for one that is not there.
  std::string getUnitImageByTypePhase(UnitType type, int64_t phase) const;
  std::string getCurrentUnitImageByType(UnitType type) const;
  // Armies of the world map may also name a kind; empty for a name that no unit has.
  std::string getUnitTypeByUnitName(std::string_view unitName) const;

  std::string getUnitSpeedByTypePhase(UnitType type, int64_t phase) const;  // "--" for none
  std::string getUnitSpeedByUnitKey(std::string_view unitName) const;

  int64_t getUnitTypeStar(UnitType type) const;
  std::string getUnitAttribute(UnitType type, UnitAttribute attribute) const;
  static std::string getAttributeText(int64_t value);  // empty for 0
  // What the player's bonuses add to it: a coloured +150; empty for less than 1.
  std::string getUnitBuff(UnitType type, UnitAttribute attribute, int64_t rawValue) const;
  // What running items add, in percent: "Atk" or "Health"; and how long the first of them goes on.
  std::string getUnitItemBuff(UnitType type, std::string_view what) const;  // + 20%
  std::string getUnitItemBuffCountdown(UnitType type, std::string_view what) const;
  std::string getUnitOwnedByType(UnitType type) const;
  std::string getCurrentUnitPriceByType(UnitType type) const;
  std::string getCurrentUnitTimeSandByType(UnitType type) const;
  std::string getCurrentUnitPopulationByType(UnitType type) const;
  std::string getCurrentPopulationDesc() const;  // 1,250/3,000

  // Spies: what those of a level can do, how many there are, and their march.
  std::string getSpyImage() const;
  std::string getSpySkillNameByLv(int64_t lv) const;
  std::string getSpySkillImageByLv(int64_t lv) const;
  std::string getSpySkillDescByLv(int64_t lv) const;
  std::string getCurrentSpyPopulationDesc() const;  // 3/10
  float getCurrentSpyPopulationPercent() const;
  std::string getSpyMarchCountdown() const;
  float getSpyMarchPercent() const;  // 0 begun .. 1 done

  std::string getUnlockNotice(UnitType type) const;  // the barrack that it waits for
};

}  // namespace game
