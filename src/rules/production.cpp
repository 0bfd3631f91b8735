#include "rules/production.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/building_kinds.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/random.h"
#include "rules/buff_manager.h"
#include "rules/buildings.h"
#include "rules/resources.h"
#include "rules/stamina.h"
#include "rules/sync.h"
#include "rules/tasks.h"

namespace game {

// The income from buildings of one kind.
struct Production::Income {
  std::string_view building;
  int64_t period;  // seconds between two payments
  float (BuffManager::*bonus)() const;
  int64_t (BuffManager::*whileAway)(int64_t from, int64_t to) const;
  std::string_view event;

  const Yield& yield() const { return buildingKind(building)->yield; }
  // The number of payments that the amount in the level table is divided into.
  int64_t parts() const { return hourSeconds / (period * yield().timesAnHour); }
};

const Production::Income Production::incomes[] = {
    {"Bank", 3, &BuffManager::getBankBuffTotal, &BuffManager::getMoneyProduced, "Money"},
    {"Factory", 3, &BuffManager::getFactoryBuffTotal, &BuffManager::getMaterialProduced, "Material"},
    {"Palace", 1, &BuffManager::getPalaceBuffTotal, &BuffManager::getTimeSandProduced, "Timesand"},
    {"EvolutionLab", 60, &BuffManager::getEvolutionLabBuffTotal, &BuffManager::getCivilizationResProduced,
     "CivRes"},
};

namespace {

// Returns how many periods (seconds) are over since the last call; the remainder stays in `timer`.
int64_t due(double& timer, double period) {
  timer += engine::gameClock().frameTime();
  const auto times = truncated(timer / period);
  timer -= double(times) * period;
  return times;
}

// Five to ten seconds from now.
int64_t soon(int64_t now) { return now + engine::chance().whole(5000, 10'000); }

bool isReady(const XSONObject& building, int64_t now) {
  const auto ready = building["harvestTime"].n(0);
  return ready != 0 && ready <= now;
}

}  // namespace

Production::Production() {
  // Banks and factories do not pay in the same frame.
  for (size_t k = 0; k < timers_.size(); ++k)
    if (incomes[k].period == 3) timers_[k] = engine::chance().between(0.0, 3.0);
}

void Production::collectOfflineProduction() {
  auto db = i->d->db;
  const auto to = i->d->serverTime;
  const auto from = std::min(db["playerInfo"]["lastServerTime"].n(), to);

  std::array<int64_t, std::size(incomes)> totals{}, factors;
  for (size_t k = 0; k < totals.size(); ++k) factors[k] = ((*i->bm).*incomes[k].whileAway)(from, to);
  std::vector<XSONObject> printed;  // banks whose money is ready
  for (const auto& [id, building] : i->buildings->all()) {
    const auto type = building["type"].str();
    const auto income = std::ranges::find(incomes, type, &Income::building) - std::begin(incomes);
    if (income == std::ssize(incomes) || building["lv"].n() <= 0) continue;
    totals[income] += i->buildings->row(type, building["lv"].n())["auto"].n(0) * factors[income];
    if (type == "Bank" && isReady(building, to)) {
      totals[income] += building["harvestMoney"].n(0);
      printed.push_back(building);
    }
  }
  const auto stamina =
      (to - from) / minuteMs / std::max<int64_t>(1, db["gameSettings"]["pvpControl"]["staminaRecMin"].n());

  // The absence ends before it is paid, so that an exception below can't cause a second payment.
  offlineFinished_ = true;
  update();
  for (auto& bank : printed) {
    bank.SetField("printing", false);
    bank.SetField("harvestMoney", 0);
    bank.SetField("harvestTime", 0);
  }
  if (!printed.empty()) i->sync->setBuilding();
  engine::guarded("what was built meanwhile", [&] { i->buildings->frame(); });  // it may add room
  for (size_t k = 0; k < totals.size(); ++k) {
    i->resources->inc(incomes[k].yield().resource, totals[k]);
    i->analysis->analysisEvent("OfflineResource", incomes[k].event, incomes[k].event, totals[k]);
  }
  i->stamina->incStamina(stamina);
}

void Production::update() {
  if (!offlineFinished_) return;
  // The server's answer may set the clock back a little. `lastServerTime` stays, or that span would be paid
  // twice.
  auto last = i->d->db["playerInfo"]["lastServerTime"];
  const bool isAhead = last.n() > i->d->serverTime && last.n() - i->d->serverTime < minuteMs;
  if (!isAhead) last.SetNumber(i->d->serverTime);
}

void Production::frame() {
  for (size_t k = 0; k < timers_.size(); ++k)
    if (const auto times = due(timers_[k], double(incomes[k].period))) checkAutoProduce(incomes[k], times);
  if (due(harvestTimer_, 1)) checkHarvest();

  const auto minutes = i->d->db["gameSettings"]["pvpControl"]["staminaRecMin"].n();
  if (i->d->db["buildings"]["palaceNr"].n() > 0)
    if (const auto points = due(staminaTimer_, 60.0 * double(std::max<int64_t>(1, minutes))))
      i->stamina->incStamina(points);
}

void Production::checkAutoProduce(const Income& income, int64_t times) {
  const float factor = 1 + ((*i->bm).*income.bonus)();
  int64_t total = 0;
  for (const auto& [id, building] : i->buildings->all()) {
    if (building["type"].str() != income.building || building["lv"].n() < 1) continue;
    const auto each = i->buildings->row(income.building, building["lv"].n())["auto"].n() / income.parts();
    total += rounded(float(each) * factor) * times;
  }
  if (total != 0) i->resources->inc(income.yield().resource, total);
}

const Production::Income* Production::incomeOf(std::string_view resName) {
  return std::ranges::find(incomes, resName, [](const Income& income) { return income.yield().resource; });
}

float Production::getBonus(std::string_view resName) const {
  const auto income = incomeOf(resName);
  return income == std::end(incomes) ? 0 : ((*i->bm).*income->bonus)();
}

int64_t Production::getProduction(std::string_view resName) const {
  const auto income = incomeOf(resName);
  if (income == std::end(incomes)) return 0;
  const auto each = i->buildings->total(income->building, "auto");
  return rounded(float(each * income->yield().timesAnHour) * (1 + getBonus(resName)));
}

bool Production::print(std::string_view buildingID) {
  auto bank = (*i->buildings)[buildingID];
  if (bank["printing"].b() || bank["lv"].n() < 1) return false;
  const auto seconds = rounded(i->bm->getAlchemyTimeFactor() * float(printSeconds));
  const auto money = rounded(float(i->buildings->row("Bank", bank["lv"].n())["print"].n()) *
                             (1 + i->bm->getAlchemyBroBonus()));
  bank.SetField("printing", true);
  bank.SetField("harvestTime", i->d->serverTime + seconds * 1000);
  bank.SetField("harvestMoney", money);
  i->tasks->setDailyTaskNumber(daily::printMoney, 1);
  i->sync->setBuilding();
  return true;
}

bool Production::summon(std::string_view buildingID) {
  auto cemetery = (*i->buildings)[buildingID];
  const auto now = i->d->serverTime;
  if (cemetery["summoning"].b() || now <= cemetery["summonUntil"].n()) return false;
  cemetery.SetField("summoning", true);
  cemetery.SetField("summonUntil", soon(now));
  cemetery.SetField("harvestTime", soon(now));
  i->sync->setBuilding();
  return true;
}

bool Production::printMoney() {
  auto brotherhood = i->d->db["brotherhood"];
  const auto money = brotherhood["money"].n();
  if (brotherhood["printing"].b(false) || money < brotherhood["reserve"].n()) return false;
  brotherhood.SetField("printing", true);
  brotherhood.SetField("harvestTime", soon(i->d->serverTime));
  brotherhood.SetField("harvestMoney", truncated(float(money) * 0.1f));
  i->d->syncLocalDB();
  return true;
}

bool Production::harvestPrintedMoney() {
  auto brotherhood = i->d->db["brotherhood"];
  if (!isReady(brotherhood, i->d->serverTime)) return false;
  const auto printed = brotherhood["harvestMoney"].n();
  brotherhood.SetField("printing", false);
  brotherhood.SetField("harvestTime", 0);
  brotherhood.SetField("harvestMoney", 0);
  brotherhood["money"].IncNumber(printed);
  i->d->syncLocalDB();
  return true;
}

void Production::checkHarvest() {
  for (auto& [id, building] : i->buildings->all()) {
    if (!isReady(building, i->d->serverTime)) continue;
    const auto type = building["type"].str();
    if (type == "Bank") {
      const auto money = building["harvestMoney"].n();
      building.SetField("printing", false);
      building.SetField("harvestTime", 0);
      building.SetField("harvestMoney", 0);
      i->resources->incMoney(money);
    } else if (type == "Cemetery") {
      const auto undead = truncated(float(building["lv"].n()) * 0.5f * float(building["totalLoot"].n()));
      building.SetField("summoning", false);
      building.SetField("harvestTime", 0);
      i->d->db["units"]["undead"].IncNumber(undead);
      i->sync->setUnits();
    } else {
      continue;
    }
    i->sync->setBuilding();
  }
}

}  // namespace game
