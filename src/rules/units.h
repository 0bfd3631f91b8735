#pragma once

#include <cstdint>
#include <string_view>

#include "data/unit_types.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The player's army: six kinds of units, each with its present phase, and the room that they take in the
// camp.
class Units : public GameModule {
 public:
  int64_t getUnitAttribute(UnitType type, std::string_view attrName) const;
  int64_t getCurrentUnitPhaseByType(UnitType type) const { return getUnitAttribute(type, "unitPhase"); }
  int64_t getUnitOwnedByType(UnitType type) const { return getUnitAttribute(type, "own"); }
  int64_t getCurrentUnitPriceByType(UnitType type) const { return getUnitAttribute(type, "price"); }
  int64_t getCurrentUnitTimeSandByType(UnitType type) const { return getUnitAttribute(type, "trainTime"); }
  bool isUnitTypeUnlocked(UnitType type) const { return getCurrentUnitPhaseByType(type) > 0; }

  bool hasSoldiers() const;     // his own, or lent ones
  bool hasOwnSoldiers() const;  // what the battle button asks for

  // Of a unit that the table names: the player's kind stands at its phase, or has reached it.
  bool isUnitActive(std::string_view unitName) const;
  bool isUnitUnlocked(std::string_view unitName) const;
  bool isBrotherhoodUnitTypeActive(std::string_view unitName) const;  // the same of his brotherhood's kind

  UnitType getRandomUnlockedUnitType() const;  // heavy infantry when there is none

  // The barrack has the level for this unit: the player's kind takes its phase and grows by its strength.
  // False when it has come so far before.
  bool unlockUnit(std::string_view unitName);

  int64_t getUnitPopulationByTypePhase(std::string_view unitType, int64_t unitPhase) const;
  int64_t getCurrentUnitPopulationByType(UnitType type) const;

  int64_t updateCurrentPopulation();  // from the units that stand in the city
  int64_t getMaxPopulation() const;
  int64_t getCurrentPopulation() const;
  float getCurrentPopulationPercent() const;

  // The army lent by the brotherhood.
  int64_t getBroBorrowedPopulation() const;
  int64_t getBroArmyRoom() const;          // for all of it
  int64_t getMaxBorrowPopulation() const;  // that may still be borrowed

  int64_t getUnitSpeedByUnitKey(std::string_view unitName) const;  // on the march; 0 for one without

  // What the largest army that fits into the camp is worth.
  int64_t calcMilitaryPower() const;

 private:
  bool isActive(const XSONObject& units, std::string_view unitName) const;
};

}  // namespace game
