#include "rules/spies.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/database.h"
#include "data/debug_log.h"
#include "data/numbers.h"
#include "data/strategies.h"
#include "data/unit_types.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/buff_manager.h"
#include "rules/buildings.h"
#include "rules/reports.h"
#include "rules/research.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "ui/badges.h"

namespace game {
namespace {

// The strategies and the magic that the intelligence report lists.
constexpr Strategy reportedStrategies[] = {
    Strategy::waterBait,    Strategy::waterFlank,     Strategy::fireHumanwave, Strategy::fireStorm,
    Strategy::airDeception, Strategy::airDistraction, Strategy::earthAmbush,   Strategy::earthCover};
constexpr Skill reportedSkills[] = {Skill::agileRage,     Skill::winterComing, Skill::battleTrance,
                                    Skill::fogofWar,      Skill::warofGod,     Skill::primalRoar,
                                    Skill::fanaticsArmor, Skill::shadowofFear};

constexpr std::string_view mode = "spyMarch";  // in the spies' reports

float between(float from, float to) { return float(engine::chance().between(from, to)); }

int64_t floored(float value) { return truncated(std::floor(value)); }

}  // namespace

XSONObject Spies::suite() const {
  if (i->d->db["buildings"]["blackSuiteLv"].n() < 1) return {};
  for (const auto& [id, record] : i->buildings->all())
    if (record["type"].str() == "BlackSuite") return record;
  return {};
}

XSONObject Spies::row() const {
  return i->buildings->row("BlackSuite", i->d->db["buildings"]["blackSuiteLv"].n());
}

int64_t Spies::getMaxSpyNumber() const { return suite().exists() ? row()["maxSpies"].n() : 0; }

int64_t Spies::getCurrentSpyNumber() const {
  const auto own = suite();
  return own.exists() ? own["currentAmount"].n() : 0;
}

Spies::Cost Spies::getTrainCost(int64_t spies) const {
  if (!suite().exists()) return {};
  const auto playerInfo = i->d->db["playerInfo"];
  const auto each = [&](std::string_view price, float factor) {
    return rounded(float(row()[price].n()) * factor) * spies;
  };
  Cost cost{.material = each("trainMaterial", i->bm->getSpyTrainMaterialFactor()),
            .timeSand = each("trainTime", i->bm->getSpyTrainTimeFactor()),
            .freePlaces = getMaxSpyNumber() - getCurrentSpyNumber()};
  cost.materialCheck = playerInfo["material"]["curPoints"].n() >= cost.material;
  cost.timeSandCheck = playerInfo["timeSand"]["curPoints"].n() >= cost.timeSand;
  cost.placesCheck = cost.freePlaces >= spies;
  return cost;
}

bool Spies::train(int64_t spies) {
  const auto cost = getTrainCost(spies);
  auto own = suite();
  if (spies < 1 || !cost.isPossible() || own["training"].b(false)) return false;
  i->resources->decMaterial(cost.material);
  i->resources->decTimeSand(cost.timeSand);
  own["currentAmount"].IncNumber(spies);
  i->tasks->incDailyTaskNumber(daily::trainSpies, spies);
  i->sync->setBuilding();
  return true;
}

bool Spies::isMarching() const {
  const auto own = suite();
  return own.exists() && own["marching"].b();
}

bool Spies::canMarch() const { return !isMarching() && getCurrentSpyNumber() > 0; }

int64_t Spies::getMarchCountdownTime() const {
  return isMarching() ? std::max<int64_t>(0, suite()["marchUntil"].n() - i->d->serverTime) : 0;
}

bool Spies::march() {
  if (!canMarch()) return false;
  auto own = suite();
  const auto spies = own["currentAmount"].n(), value = spies * row()["trainMaterial"].n();
  const auto seconds = xDebug::allowDebug ? 1 : rounded(i->bm->getSpyMarchTimeFactor() * float(marchSeconds));
  own.SetField("marching", true);
  own.SetField("marchUntil", i->d->serverTime + seconds * 1000);
  own.SetField("marchValue", value);
  own.SetField("marchSpy", spies);
  own.SetField("currentAmount", 0);
  i->sync->setBuilding();
  return true;
}

void Spies::frame() {
  if (auto own = suite(); own.exists() && own["marching"].b() && own["marchUntil"].n() <= i->d->serverTime)
    bringLoot(own);
}

void Spies::bringLoot(XSONObject suite) {
  const auto settings = i->d->db["gameSettings"];
  const auto value = float(suite["marchValue"].n());
  const float a1 = between(0, 0.3f), a2 = between(0, 0.3f), a3 = between(0, 0.3f), m1 = between(0.9f, 3),
              m2 = between(0.9f, 3);
  const float ratio = between(0.6f, std::max(0.6f, float(settings["spyTSRatio"].n()) / 100));
  const float rest = (1 - a1 - a2 - a3) / 3;
  const auto money = floored(value * ((a1 + rest) * m1));
  const auto civRes = floored(value * ((a2 + rest) * m2) / 10);
  const auto timeSand = std::min(floored(value * ((a3 + rest) * ratio) / 3.3f), settings["spyTSMax"].n());
  const auto gems = floored(between(1, 10));
  const auto report = XSONObject::obj({{"mode", mode},
                                       {"oppLootMoney", money},
                                       {"oppLootMoneyWithReward", money},
                                       {"oppLootMaterial", 0},
                                       {"oppLootMaterialWithReward", 0},
                                       {"oppLootCivRes", civRes},
                                       {"oppLootTimeSand", timeSand},
                                       {"oppLootGem", gems},
                                       {"lostSpy", suite["marchSpy"].n()},
                                       {"validTimestamp", i->d->serverTime},
                                       {"urid", std::to_string(i->d->serverTime)},
                                       {"stars", 3},
                                       {"expGained", 0},
                                       {"handled", true},
                                       {"defenderPlayerInfo", XSONObject::obj()},
                                       {"msg", "Your spy march has finished!"}});
  suite.SetField("marching", false);
  suite.SetField("marchUntil", 0);
  i->reports->addAttackReport(report);
  u->badges->newAttackReport = true;
  i->resources->award("money", money);
  i->resources->award("timeSand", timeSand);
  i->resources->award("civilizationRes", civRes);
  i->resources->incGem(gems);
  i->analysis->analysisEvent("gemFromSpy", "", "", gems);
  i->sync->setBuilding();
}

XSONObject Spies::reports() const {
  auto own = XSONObject::arr();
  for (const auto& [none, report] : i->reports->all(Reports::attacks))
    if (report["mode"].str("") == mode) own.Add(report.clone());
  return own;
}

void Spies::updateLocalInfo() {
  const auto db = i->d->db;
  if (db["buildings"]["intelligenceLv"].n() < 1) return;
  int64_t atk = 0;
  float defence = 0;
  for (UnitType type : unitTypes) {
    const auto unit = db["units"][nameOf(type)];
    const auto own = unit["own"].n();
    const auto armor = float(unit["armor"].n());
    atk += own * unit["atk"].n();
    defence += float(own * unit["health"].n()) * (armor / (armor + 100) + 1);
  }
  const auto location = db["playerInfo"]["location"], battles = db["battles"];
  const auto money = battles["lootMoney"].n(), material = battles["lootMaterial"].n();
  auto report = XSONObject::obj({{"time", i->research->dayOrNight()},
                                 {"intelligenceLv", db["buildings"]["intelligenceLv"].n()},
                                 {"blackSuiteLv", db["buildings"]["blackSuiteLv"].n()},
                                 {"latitude", location["latitude"].n()},
                                 {"longitude", location["longitude"].n()},
                                 {"maxAtkTimes", battles["maxAtkTimes"].n()},
                                 {"realAtk", atk},
                                 {"realDef", truncated(defence)},
                                 {"realMoneyLoot", money},
                                 {"realMaterialLoot", material},
                                 {"fakeAtk", floored(float(atk) * 1.3f)},
                                 {"fakeDef", floored(float(truncated(defence)) * 1.3f)},
                                 {"fakeMoneyLoot", floored(float(money) * 0.7f)},
                                 {"fakeMaterialLoot", floored(float(material) * 0.7f)}});
  for (auto strategy : reportedStrategies)
    report.SetField("is" + std::string(strategyNames[strategy]),
                    db["strategies"][strategyNames[strategy]]["valid"].n());
  for (auto skill : reportedSkills)
    report.SetField("is" + std::string(skillNames[skill]), db["buff"][skillNames[skill]]["valid"].n());

  bool changed = false;
  auto intel = db["intel"];
  for (const auto& [name, value] : report) {
    if (const auto old = intel[name]; old.exists() && old.Equals(value)) continue;
    intel.SetField(name, value);
    changed = true;
  }
  if (changed) i->sync->setIntel();
}

}  // namespace game
