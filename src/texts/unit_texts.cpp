#include "texts/unit_texts.h"

#include "data/database.h"
#include "data/durations.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "data/typed_text.h"
#include "rules/buff_manager.h"
#include "rules/buildings.h"
#include "rules/player_items.h"
#include "rules/spies.h"
#include "rules/units.h"

namespace game {
namespace {

// The level of the barrack that brings the first unit of each kind.
constexpr PerUnitType<int> unlockLevels{2, 1, 3, 4, 19, 5};

// Heavy infantry is the only type with a name for phases that the table lacks.
const std::string firstSoldier = "Swordsman";

}  // namespace

std::string UnitTexts::getUnitTypeShowName(UnitType type) const { return text(nameOf(type)); }

std::string UnitTexts::getUnitShowNameByTypePhase(UnitType type, int64_t phase) const {
  return text(std::string(nameOf(type)) + std::to_string(std::max<int64_t>(1, phase)));
}

std::string UnitTexts::getCurrentUnitShowNameByType(UnitType type) const {
  return getUnitShowNameByTypePhase(type, i->units->getCurrentUnitPhaseByType(type));
}

std::string UnitTexts::getUnitShowNameByName(std::string_view unitName) const { return text(unitName); }

std::string UnitTexts::getFullName(UnitType type, int64_t phase) const {
  return getUnitTypeShowName(type) + " - " + getUnitShowNameByTypePhase(type, phase);
}

std::string UnitTexts::getCurrentFullName(UnitType type) const {
  return getFullName(type, i->units->getCurrentUnitPhaseByType(type));
}

std::string UnitTexts::getUnitNameByTypePhase(UnitType type, int64_t phase) const {
  auto name = unitName(i->d->db["Units"], nameOf(type), phase);
  return name.empty() && type == UnitType::heavyInfantry ? firstSoldier : name;
}

std::string UnitTexts::getUnitImageByTypePhase(UnitType type, int64_t phase) const {
  const auto name = getUnitNameByTypePhase(type, phase);
  return name.empty() ? getUnitNameByTypePhase(type, 1) : name;
}

std::string UnitTexts::getCurrentUnitImageByType(UnitType type) const {
  return getUnitImageByTypePhase(type, i->units->getCurrentUnitPhaseByType(type));
}

std::string UnitTexts::getUnitTypeByUnitName(std::string_view name) const {
  if (unitTypeNamed(name)) return std::string(name);
  std::string key(name);
  std::erase(key, ' ');
  const auto unit = i->d->db["Units"][key];
  return unit.exists() ? unit["unitType"].str() : "";
}

std::string UnitTexts::getUnitSpeedByTypePhase(UnitType type, int64_t phase) const {
  return getUnitSpeedByUnitKey(getUnitNameByTypePhase(type, phase));
}

std::string UnitTexts::getUnitSpeedByUnitKey(std::string_view unitName) const {
  const auto speed = i->units->getUnitSpeedByUnitKey(unitName);
  return speed > 0 ? std::to_string(speed) : "--";
}

int64_t UnitTexts::getUnitTypeStar(UnitType type) const { return i->units->getUnitAttribute(type, "star"); }

std::string UnitTexts::getUnitAttribute(UnitType type, UnitAttribute attribute) const {
  const auto value = i->units->getUnitAttribute(type, nameOf(attribute));
  return getAttributeText(value) + getUnitBuff(type, attribute, value);
}

std::string UnitTexts::getUnitBuff(UnitType type, UnitAttribute attribute, int64_t rawValue) const {
  const auto bonus = i->bm->getUnitBuff(type, attribute, rawValue);
  return bonus < 1 ? "" : getLightRedText("+" + getNumberText(bonus));
}

std::string UnitTexts::getAttributeText(int64_t value) { return value == 0 ? "" : getNumberText(value); }

std::string UnitTexts::getUnitItemBuff(UnitType type, std::string_view what) const {
  return "+ " + std::to_string(i->playerItems->getUnitItemBuff(type, what)) + "%";
}

std::string UnitTexts::getUnitItemBuffCountdown(UnitType type, std::string_view what) const {
  return getCountdownText(i->playerItems->getUnitItemBuffCountdown(type, what));
}

std::string UnitTexts::getUnitOwnedByType(UnitType type) const {
  return getNumberText(i->units->getUnitOwnedByType(type));
}
std::string UnitTexts::getCurrentUnitPriceByType(UnitType type) const {
  return getNumberText(i->units->getCurrentUnitPriceByType(type));
}
std::string UnitTexts::getCurrentUnitTimeSandByType(UnitType type) const {
  return getNumberText(i->units->getCurrentUnitTimeSandByType(type));
}
std::string UnitTexts::getCurrentUnitPopulationByType(UnitType type) const {
  return getNumberText(i->units->getCurrentUnitPopulationByType(type));
}

std::string UnitTexts::getCurrentPopulationDesc() const {
  return getNumberText(i->units->getCurrentPopulation()) + "/" + getNumberText(i->units->getMaxPopulation());
}

std::string UnitTexts::getSpyImage() const {
  const auto lv = i->d->db["buildings"]["blackSuiteLv"].n();
  return lv < 4 ? "MedievalSpy" : lv < 8 ? "Spy" : "ModernSpy";
}

std::string UnitTexts::getSpySkillNameByLv(int64_t lv) const {
  return text("BlackSuiteName" + std::to_string(lv));
}

std::string UnitTexts::getSpySkillImageByLv(int64_t lv) const {
  const auto row = i->buildings->row("BlackSuite", lv);
  return row.exists() ? row["name"].str() : "none";
}

std::string UnitTexts::getSpySkillDescByLv(int64_t lv) const {
  return text("BlackSuiteDesc" + std::to_string(lv));
}

std::string UnitTexts::getCurrentSpyPopulationDesc() const {
  return getNumberText(i->spies->getCurrentSpyNumber()) + "/" + getNumberText(i->spies->getMaxSpyNumber());
}

float UnitTexts::getCurrentSpyPopulationPercent() const {
  const auto most = i->spies->getMaxSpyNumber();
  return most == 0 ? 0 : float(i->spies->getCurrentSpyNumber()) / float(most);
}

std::string UnitTexts::getSpyMarchCountdown() const {
  const auto left = i->spies->getMarchCountdownTime();
  return left <= 0 ? text("SpyInactive") : text("SpyMarching", {getCountdownText(left)});
}

float UnitTexts::getSpyMarchPercent() const {
  return 1 - float(i->spies->getMarchCountdownTime()) / float(Spies::marchSeconds * secondMs);
}

std::string UnitTexts::getUnlockNotice(UnitType type) const {
  return text("UnlockBarrackNotice", {std::to_string(unlockLevels[type])});
}

}  // namespace game
