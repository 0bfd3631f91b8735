#include "rules/training.h"

#include "data/analysis.h"
#include "data/database.h"
#include "data/numbers.h"
#include "net/remote_database_x.h"
#include "rules/buff_manager.h"
#include "rules/guide.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "rules/units.h"

namespace game {
namespace {

int64_t amountOf(const Training::Amounts& amounts, UnitType type) {
  return std::max(0, limited<int32_t>(amounts[type]));
}

}  // namespace

int64_t Training::getFreePopulation(Army army) const {
  const auto playerInfo = i->d->db["playerInfo"];
  const auto camp = army == Army::worldMap ? playerInfo["rts"] : playerInfo;
  return camp["maxPopulation"].n() - camp["currentPopulation"].n();
}

XSONObject Training::unitsOf(Army army) const {
  return army == Army::worldMap ? i->d->db["playerInfo"]["rts"]["units"] : i->d->db["units"];
}

int64_t Training::getOwned(UnitType type, Army army) const { return unitsOf(army)[nameOf(type)]["own"].n(); }

Training::Cost Training::getTrainCost(const Amounts& amounts, Army army) const {
  Cost cost;
  const float moneyFactor = i->bm->getTrainMoneyFactor();
  for (UnitType type : unitTypes) {
    const auto amount = amountOf(amounts, type);
    const auto price =
        rounded(float(multiplied(i->units->getCurrentUnitPriceByType(type), amount)) * moneyFactor);
    cost.money = added(cost.money, price);
    cost.fullTimeSand =
        added(cost.fullTimeSand, multiplied(i->units->getCurrentUnitTimeSandByType(type), amount));
    cost.population =
        added(cost.population, multiplied(i->units->getCurrentUnitPopulationByType(type), amount));
  }
  cost.timeSand = i->bm->getReducedTrainTime(cost.fullTimeSand);
  cost.freePopulation = getFreePopulation(army);

  const auto playerInfo = i->d->db["playerInfo"];
  cost.moneyCheck = playerInfo["money"]["curPoints"].n() >= cost.money;
  cost.timeSandCheck = playerInfo["timeSand"]["curPoints"].n() >= cost.timeSand;
  cost.populationCheck = cost.freePopulation >= cost.population;
  return cost;
}

bool Training::train(const Amounts& amounts) {
  const auto cost = getTrainCost(amounts);
  if (!cost.isPossible()) return false;
  pay(cost, "TrainCost");
  add(amounts, Army::city);
  int64_t trained = 0;
  for (UnitType type : unitTypes) trained += amountOf(amounts, type);
  i->tasks->incDailyTaskNumber("task1", trained);
  i->guide->finishAndStartNotice("n7", "n8");
  i->sync->setBuilding();
  i->sync->setUnits();
  // The heartbeat brings the price and the units together; alone, the units would be there for nothing.
  i->sync->sendAfterwards([this] { i->r->trainUnits(unitsOf(Army::city)); });
  return true;
}

bool Training::rtsTrain(const Amounts& amounts) {
  const auto cost = getTrainCost(amounts, Army::worldMap);
  if (!cost.isPossible()) return false;
  pay(cost, "RTSTrainCost");
  add(amounts, Army::worldMap);
  return true;
}

// The world map's units count in the city's camp too.
void Training::pay(const Cost& cost, std::string_view event) {
  auto playerInfo = i->d->db["playerInfo"];
  playerInfo["money"]["curPoints"].IncNumber(-cost.money);
  playerInfo["timeSand"]["curPoints"].IncNumber(-cost.timeSand);
  playerInfo["currentPopulation"].IncNumber(cost.population);
  i->analysis->analysisEvent(event, "Train", "Money", cost.money);
  i->analysis->analysisEvent(event, "Train", "TimeSand", cost.timeSand);
}

void Training::add(const Amounts& amounts, Army army) {
  auto units = unitsOf(army);
  for (UnitType type : unitTypes) units[nameOf(type)]["own"].IncNumber(amountOf(amounts, type));
}

}  // namespace game
