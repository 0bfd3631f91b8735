#include "rules/bro_army.h"

#include <algorithm>

#include "battle/army.h"
#include "data/database.h"
#include "data/numbers.h"
#include "net/remote_database_x.h"
#include "rules/brotherhood.h"
#include "rules/ledger.h"
#include "rules/tasks.h"
#include "rules/units.h"

namespace game {
namespace {

std::string ownOf(UnitType type) { return "brotherhood.units." + std::string(nameOf(type)) + ".own"; }
std::string levelKey(int64_t lv) { return "lv" + std::to_string(lv); }
constexpr std::string_view upgradeCommand = "brotherhoodBarrackUpgrade";
constexpr const char* population = "brotherhood.barrack.currentPopulation";

}  // namespace

BroArmy::BroArmy() {
  auto& answers = i->r->answers;
  answers.onSuccess("brotherhoodTrainCallback", this, &BroArmy::trained);
  answers.onSuccess("brotherhoodBarrackUpgradeCallback", this, &BroArmy::upgraded);
  answers.onSuccess("brotherhoodBorrowUnitsCallback", this, &BroArmy::borrowed);
}

XSONObject BroArmy::section() const { return i->d->db["brotherhood"]; }

int64_t BroArmy::getBroUnitAttribute(UnitType type, std::string_view attrName) const {
  const auto unit = section()["units"][nameOf(type)];
  return unit.exists() ? unit[attrName].n(0) : 0;
}

int64_t BroArmy::getBroCurrentUnitPopulationByType(UnitType type) const {
  return i->units->getUnitPopulationByTypePhase(nameOf(type), getBroUnitAttribute(type, "unitPhase"));
}

bool BroArmy::isBroUnitUnlocked(std::string_view unitName) const {
  const auto unit = i->d->db["Units"][unitName];
  const auto type = unitTypeNamed(unit["unitType"].str());
  return type && getBroUnitAttribute(*type, "unitPhase") >= unit["unitPhase"].n();
}

int64_t BroArmy::getBroMaxPopulation() const { return section()["barrack"]["maxPopulation"].n(0); }
int64_t BroArmy::getBroCurrentPopulation() const { return section()["barrack"]["currentPopulation"].n(0); }
int64_t BroArmy::getBroBarrackLv() const { return section()["barrackLv"].n(0); }

// Counts up to the first level that the table lacks.
int64_t BroArmy::getBroMaxLvPopulation() const {
  constexpr int last = 30;
  const auto levels = section()["Barrack"];
  int64_t most = 0;
  for (int lv = 1; lv <= last && levels.HasField(levelKey(lv)); ++lv)
    most = levels[levelKey(lv)]["maxPopulation"].n();
  return most;
}

Training::Cost BroArmy::getBroTrainCost(const Training::Amounts& amounts) const {
  Training::Cost cost;
  for (UnitType type : unitTypes) {
    const auto add = [&](int64_t& sum, int64_t ofOne) { sum = added(sum, multiplied(ofOne, amounts[type])); };
    add(cost.money, getBroUnitAttribute(type, "price"));
    add(cost.timeSand, getBroUnitAttribute(type, "trainTime"));
    add(cost.population, getBroCurrentUnitPopulationByType(type));
  }
  cost.fullTimeSand = cost.timeSand;
  cost.freePopulation = getBroPopulationLeft();
  cost.moneyCheck = i->brotherhood->getStock("money") >= cost.money;
  cost.timeSandCheck = i->brotherhood->getStock("timeSand") >= cost.timeSand;
  cost.populationCheck = cost.freePopulation >= cost.population;
  return cost;
}

bool BroArmy::broTrain(const Training::Amounts& amounts) {
  const auto cost = getBroTrainCost(amounts);
  if (!cost.isPossible() || !i->brotherhood->isPresident()) return false;
  auto order = BSONObject::obj(
      {{"totalResourceCost", cost.money},
       {"totalResourceCostStr", getNumberText(cost.money)},
       {"resourceCheck", cost.moneyCheck},
       {"totalTimeSandCost", cost.timeSand},
       {"totalTimeSandCostStr", getNumberText(cost.timeSand)},
       {"timeSandCheck", cost.timeSandCheck},
       {"totalPopulationCost", cost.population},
       {"totalPopulationCostStr", getNumberText(cost.population) + "/" + getNumberText(cost.freePopulation)},
       {"populationCheck", cost.populationCheck}});
  Entries entries{{"brotherhood.money", -cost.money},
                  {"brotherhood.timeSand", -cost.timeSand},
                  {population, cost.population}};
  for (UnitType type : unitTypes) {
    const std::string name(nameOf(type));
    order.SetField(name + "Amount", amounts[type]);
    order.SetField(name + "ResourceCost", getBroUnitAttribute(type, "price") * amounts[type]);
    order.SetField(name + "TimeSandCost", getBroUnitAttribute(type, "trainTime") * amounts[type]);
    order.SetField(name + "PopulationCost", getBroCurrentUnitPopulationByType(type) * amounts[type]);
    if (amounts[type] > 0) entries.emplace_back(ownOf(type), amounts[type]);
  }
  return i->ledger->order({"brotherhoodTrain", order, entries, "BroFaster"});
}

void BroArmy::trained(BSONObject answer) { i->brotherhood->takeAnswer(answer); }

std::optional<BroArmy::Upgrade> BroArmy::getUpgrade() const {
  const auto lv = getBroBarrackLv() + 1;
  const auto row = section()["Barrack"][levelKey(lv)];
  if (!row.exists()) return std::nullopt;
  const auto material = row["buildMaterial"].n(), timeSand = row["buildTime"].n(),
             brotherhoodLv = row["unlockBrotherhoodLv"].n();
  return Upgrade{lv,
                 material,
                 timeSand,
                 brotherhoodLv,
                 i->brotherhood->getStock("material") >= material,
                 i->brotherhood->getStock("timeSand") >= timeSand,
                 i->brotherhood->getBrotherhoodLv() >= brotherhoodLv};
}

// The strength of the unlocked unit is added to that of the brotherhood's units of its type.
bool BroArmy::upgradeBroBarrack() {
  const auto upgrade = getUpgrade();
  if (!upgrade || !upgrade->isPossible() || !i->brotherhood->isPresident() || i->r->isAwaited(upgradeCommand))
    return false;
  auto own = section();
  const auto row = own["Barrack"][levelKey(upgrade->lv)];
  const auto& unlocked = row["unlockUnit"].str();
  const auto& type = own["Units"][unlocked]["unitType"].str();
  const auto units = own["units"].clone();
  auto unit = units[type];
  unit.SetField("unitPhase", own["Units"][unlocked]["unitPhase"].n());
  for (const char* attribute : {"atk", "health"})
    unit[attribute].IncNumber(i->d->db["Units"][unlocked][attribute].n());
  updateUnitPrice(units);
  updateUnitTrainTime(units);

  auto parameter = BSONObject::obj({{"material", upgrade->material},
                                    {"timeSand", upgrade->timeSand},
                                    {"newLv", upgrade->lv},
                                    {"maxPopulation", row["maxPopulation"].n()},
                                    {"currentPopulation", countPopulation()},
                                    {"unitType", type}});
  for (const char* name : {"unitPhase", "atk", "health", "price", "trainTime"})
    parameter.SetField(name, unit[name].n());
  if (!i->ledger->order(
          {upgradeCommand,
           parameter,
           {{"brotherhood.material", -upgrade->material}, {"brotherhood.timeSand", -upgrade->timeSand}},
           "BroFaster"}))
    return false;
  own["barrackLv"].SetNumber(upgrade->lv);
  own["barrack"].SetField("currentLv", upgrade->lv);
  own["barrack"].SetField("maxPopulation", row["maxPopulation"].n());
  own["barrack"].SetField("currentPopulation", parameter["currentPopulation"].n());
  own.SetField("units", units);
  return true;
}

void BroArmy::upgraded() { u->say("BroBarrackUpgraded", Tone::good); }

bool BroArmy::hasBorrowedUnits() const { return i->units->getBroBorrowedPopulation() > 0; }

int64_t BroArmy::getMaxBorrowAmount(UnitType type) const {
  const auto each = getBroCurrentUnitPopulationByType(type);
  return each == 0 ? 0
                   : std::clamp<int64_t>(i->units->getMaxBorrowPopulation() / each, 0,
                                         getBroUnitAttribute(type, "own"));
}

// Borrowed units have the brotherhood's strength at the time of borrowing, and keep it.
bool BroArmy::borrow(UnitType type, int64_t amount) {
  if (amount < 1 || amount > getMaxBorrowAmount(type) || hasBorrowedUnits()) return false;
  const auto room = amount * getBroCurrentUnitPopulationByType(type);
  auto units = i->d->db["units"];
  const auto before = units["broArmy"];
  auto lent = section()["units"][nameOf(type)].clone();
  lent.SetField("unitType", nameOf(type));
  lent.SetField("own", 0);
  units.SetField("broArmy", lent);
  if (i->ledger->order({"brotherhoodBorrowUnits",
                        BSONObject::obj({{"mode", "borrowUnits"},
                                         {"username", i->d->username},
                                         {"unitType", nameOf(type)},
                                         {"amount", amount},
                                         {"borrowPopulation", room}}),
                        {{ownOf(type), -amount}, {population, -room}, {"units.broArmy.own", amount}},
                        "BroFaster"}))
    return true;
  units.SetField("broArmy", before);
  return false;
}

void BroArmy::borrowed() { i->tasks->setDailyTaskNumber(daily::borrow, 1); }

int64_t BroArmy::countPopulation() const {
  int64_t sum = 0;
  for (UnitType type : unitTypes)
    sum += getBroUnitAttribute(type, "own") * getBroCurrentUnitPopulationByType(type);
  return sum;
}

void BroArmy::updateBroUnitPrice() { updateUnitPrice(section()["units"]); }

}  // namespace game
