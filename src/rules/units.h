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

  bool hasSoldiers() const;     // the player's own or borrowed ones
  bool hasOwnSoldiers() const;  // needed for the battle button

  // For a unit of the table "Units": the player's units of its type are at its phase, or have reached it.
  bool isUnitActive(std::string_view unitName) const;
  bool isUnitUnlocked(std::string_view unitName) const;
  bool isBrotherhoodUnitTypeActive(std::string_view unitName) const;  // for the brotherhood's units

  UnitType getRandomUnlockedUnitType() const;  // heavy infantry when there is none

  // Call when the barrack has the level for this unit: the player's units of its type take its phase and gain
  // its strength. False when they had reached it before.
  bool unlockUnit(std::string_view unitName);

  // Call before a battle: it rounds the price that a unit has had since it was unlocked.
  void updatePrices();

  int64_t getUnitPopulationByTypePhase(std::string_view unitType, int64_t unitPhase) const;
  int64_t getCurrentUnitPopulationByType(UnitType type) const;

  int64_t updateCurrentPopulation();  // from the units that stand in the city
  int64_t getMaxPopulation() const;
  int64_t getCurrentPopulation() const;
  float getCurrentPopulationPercent() const;

  // The army lent by the brotherhood.
  int64_t getBroBorrowedPopulation() const;
  int64_t getBroArmyRoom() const;          // for all borrowed units
  int64_t getMaxBorrowPopulation() const;  // room for further ones

  int64_t getUnitSpeedByUnitKey(std::string_view unitName) const;  // on the march; 0 if it has none

  // The worth of a full camp with equally many units of each type.
  int64_t calcMilitaryPower() const;

 private:
  bool isActive(const XSONObject& units, std::string_view unitName) const;
};

}  // namespace game
