#include "rules/training.h"

#include "data/analysis.h"
#include "data/database.h"
#include "data/numbers.h"
#include "net/remote_database_x.h"
#include "rules/buff_manager.h"
#include "rules/guide.h"
#include "rules/resources.h"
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
  constexpr int64_t camps = 5;
  const auto playerInfo = i->d->db["playerInfo"];
  if (army == Army::expedition) return playerInfo["maxPopulation"].n() * camps;
  const auto camp = army == Army::worldMap ? playerInfo["rts"] : playerInfo;
  return camp["maxPopulation"].n() - camp["currentPopulation"].n();
}

XSONObject Training::unitsOf(Army army) const {
  const auto& db = i->d->db;
  if (army == Army::expedition) return db["playerInfo"]["expedition"]["units"];
  return army == Army::worldMap ? db["playerInfo"]["rts"]["units"] : db["units"];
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
  cost.populationCheck = army == Army::expedition || cost.freePopulation >= cost.population;
  return cost;
}

bool Training::train(const Amounts& amounts) {
  if (!recruit(amounts, Army::city, "TrainCost")) return false;
  int64_t trained = 0;
  for (UnitType type : unitTypes) trained += amountOf(amounts, type);
  i->tasks->incDailyTaskNumber(daily::train, trained);
  i->guide->did("train");
  i->sync->setBuilding();
  i->sync->setUnits();
  // Sent after the heartbeat, which brings both the price and the units. If only this arrived, the units
  // would have cost nothing.
  i->sync->sendAfterHeartbeat([this] { i->r->trainUnits(unitsOf(Army::city)); });
  return true;
}

bool Training::rtsTrain(const Amounts& amounts) { return recruit(amounts, Army::worldMap, "RTSTrainCost"); }

bool Training::expeditionTrain(const Amounts& amounts) {
  if (!recruit(amounts, Army::expedition, "ExpeditionTrainCost")) return false;
  i->sync->setExpedition();
  return true;
}

// The world map's units count in the city's camp too.
bool Training::recruit(const Amounts& amounts, Army army, std::string_view event) {
  const auto cost = getTrainCost(amounts, army);
  if (!cost.isPossible()) return false;
  i->resources->decMoney(cost.money);
  i->resources->decTimeSand(cost.timeSand);
  if (army != Army::expedition) i->d->db["playerInfo"]["currentPopulation"].IncNumber(cost.population);
  i->analysis->analysisEvent(event, "Train", "Money", cost.money);
  i->analysis->analysisEvent(event, "Train", "TimeSand", cost.timeSand);
  auto units = unitsOf(army);
  for (UnitType type : unitTypes) units[nameOf(type)]["own"].IncNumber(amountOf(amounts, type));
  return true;
}

}  // namespace game
