#include "rules/units.h"

#include <algorithm>

#include "battle/army.h"
#include "data/database.h"
#include "data/numbers.h"
#include "engine/random.h"
#include "rules/sync.h"

namespace game {

int64_t Units::getUnitAttribute(UnitType type, std::string_view attrName) const {
  const auto unit = i->d->db["units"][nameOf(type)];
  return unit.exists() ? unit[attrName].n(0) : 0;
}

bool Units::hasSoldiers() const { return game::hasSoldiers(i->d->db["units"]); }

bool Units::hasOwnSoldiers() const {
  return std::ranges::any_of(unitTypes, [this](UnitType type) { return getUnitOwnedByType(type) > 0; });
}

bool Units::isActive(const XSONObject& units, std::string_view unitName) const {
  const auto unit = i->d->db["Units"][unitName];
  return units[unit["unitType"].str()]["unitPhase"].n() == unit["unitPhase"].n();
}

bool Units::isUnitActive(std::string_view unitName) const { return isActive(i->d->db["units"], unitName); }
bool Units::isBrotherhoodUnitTypeActive(std::string_view unitName) const {
  return isActive(i->d->db["brotherhood"]["units"], unitName);
}

bool Units::isUnitUnlocked(std::string_view unitName) const {
  const auto unit = i->d->db["Units"][unitName];
  return i->d->db["units"][unit["unitType"].str()]["unitPhase"].n() >= unit["unitPhase"].n();
}

UnitType Units::getRandomUnlockedUnitType() const {
  std::vector<UnitType> unlocked;
  for (UnitType type : unitTypes)
    if (isUnitTypeUnlocked(type)) unlocked.push_back(type);
  return unlocked.empty() ? UnitType::heavyInfantry
                          : unlocked[size_t(engine::chance().whole(0, int64_t(unlocked.size())))];
}

bool Units::unlockUnit(std::string_view unitName) {
  auto unit = i->d->db["Units"][unitName];
  unit.SetField("unlock", true);
  if (isUnitUnlocked(unitName)) return false;
  game::unlockUnit(i->d->db["units"][unit["unitType"].str()], unit);
  return true;
}

void Units::updatePrices() {
  const auto units = i->d->db["units"];
  const auto before = units.ToString();
  updateUnitPrice(units);
  if (units.ToString() != before) i->sync->setUnits();
}

int64_t Units::getUnitPopulationByTypePhase(std::string_view unitType, int64_t unitPhase) const {
  return unitPhase == 0 ? 0 : unitPopulation(i->d->db["Units"], unitType, unitPhase);
}

int64_t Units::getCurrentUnitPopulationByType(UnitType type) const {
  return getUnitPopulationByTypePhase(nameOf(type), getCurrentUnitPhaseByType(type));
}

int64_t Units::updateCurrentPopulation() {
  int64_t population = 0;
  for (UnitType type : unitTypes)
    population += getUnitOwnedByType(type) * getCurrentUnitPopulationByType(type);
  i->d->db["playerInfo"]["currentPopulation"].SetNumber(population);
  return population;
}

int64_t Units::getMaxPopulation() const { return i->d->db["playerInfo"]["maxPopulation"].n(); }
int64_t Units::getCurrentPopulation() const { return i->d->db["playerInfo"]["currentPopulation"].n(); }

float Units::getCurrentPopulationPercent() const {
  const auto most = getMaxPopulation();
  return most == 0 ? 0 : float(getCurrentPopulation()) / float(most);
}

int64_t Units::getBroBorrowedPopulation() const {
  const auto army = i->d->db["units"]["broArmy"];
  if (!army.HasField("own")) return 0;
  return army["own"].n() * getUnitPopulationByTypePhase(army["unitType"].str(), army["unitPhase"].n());
}

int64_t Units::getBroArmyRoom() const {
  const auto ratio = i->d->db["gameSettings"]["broControl"]["borrowRatio"].n();
  return rounded(float(ratio) / 100 * float(getMaxPopulation()));
}

int64_t Units::getMaxBorrowPopulation() const { return getBroArmyRoom() - getBroBorrowedPopulation(); }

int64_t Units::getUnitSpeedByUnitKey(std::string_view unitName) const {
  const auto speeds = i->d->db["gameSettings"]["marchSpeed"];
  return speeds.exists() ? speeds[unitName].n(0) : 0;
}

int64_t Units::calcMilitaryPower() const {
  int64_t squadPopulation = 0, squadValue = 0;
  for (UnitType type : unitTypes) {
    squadPopulation += getCurrentUnitPopulationByType(type);
    squadValue += getCurrentUnitPriceByType(type);
  }
  if (squadPopulation == 0) return 0;
  return rounded(float(getMaxPopulation()) / float(squadPopulation)) * squadValue;
}

}  // namespace game
