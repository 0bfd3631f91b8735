#include "server/brotherhoods/presidents.h"

#include <algorithm>

#include "battle/army.h"
#include "data/blessing_price.h"
#include "data/durations.h"
#include "server/base/refused.h"
#include "server/brotherhoods/brotherhood_wars.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/sample/tables.h"
#include "server/world.h"

namespace game::server {
namespace {

constexpr int64_t answeredAfter = 5 * secondMs;
constexpr int64_t restBetweenWars = 2 * dayMs;

// Whether a purchase was not refused. Computer players just try what they would like to buy.
template <class Purchase>
bool succeeds(Purchase purchase) {
  try {
    purchase();
    return true;
  } catch (const Refused&) {
    return false;
  }
}

}  // namespace

Presidents::Presidents(World& world) : world_(world) {
  for (const auto& ubid : world.brotherhoods->all().keys()) scheduleAnswer(ubid);
  world.schedule.every("presidents", hourMs, [this] { hour(); });
}

void Presidents::enlargeBarrack(const XSONObject& brotherhood) const {
  const auto level = brotherhood["barrackLv"].n() + 1;
  const auto row = world_.brotherhoods->tables()["Barrack"]["lv" + std::to_string(level)];
  if (!row.exists() || brotherhood["lv"].n() < row["unlockBrotherhoodLv"].n()) throw Refused("notAllowed");
  pay({{brotherhood["material"], row["buildMaterial"].n()}, {brotherhood["timeSand"], row["buildTime"].n()}});
  brotherhood["barrackLv"].SetNumber(level);
  add(brotherhood["barrack"], {{"currentLv", level}, {"maxPopulation", row["maxPopulation"].n()}});
  const auto& unit = units()[size_t(level - 1)];
  const auto type = brotherhood["units"][unit.type];
  type["unitPhase"].SetNumber(unit.phase);
  type["atk"].IncNumber(unit.atk);
  type["health"].IncNumber(unit.health);
  updateUnitPrice(brotherhood["units"]);
  updateUnitTrainTime(brotherhood["units"]);
  Brotherhoods::countPopulation(brotherhood);
}

void Presidents::train(const XSONObject& brotherhood, const XSONObject& amounts) const {
  int64_t money = 0, timeSand = 0, population = 0;
  for (const auto& type : unitTypes) {
    const auto unit = brotherhood["units"][type];
    const auto amount = amounts[type].n();
    if (amount < 0 || amount > 1'000'000 || (amount > 0 && unit["unitPhase"].n() == 0))
      throw Refused("invalidData");
    money += amount * unit["price"].n();
    timeSand += amount * unit["trainTime"].n();
    population += amount * unitPopulation(world_.tables["Units"], type, unit["unitPhase"].n());
  }
  if (Brotherhoods::countPopulation(brotherhood) + population > brotherhood["barrack"]["maxPopulation"].n())
    throw Refused("notEnough");
  pay({{brotherhood["money"], money}, {brotherhood["timeSand"], timeSand}});
  for (const auto& type : unitTypes) brotherhood["units"][type]["own"].IncNumber(amounts[type].n());
  Brotherhoods::countPopulation(brotherhood);
}

void Presidents::bless(const XSONObject& brotherhood, const std::string& blessing) const {
  const auto buff = brotherhood["memberBuff"][blessing];
  const auto next = buff["curLv"].n() + 1;
  if (next > buff["maxLv"].n() || brotherhood["lv"].n() < buff["unlockLv"].n()) throw Refused("notAllowed");
  const auto [goods, timeSand] = blessingPrice(next);
  pay({{brotherhood[buff["resType"].n() == 0 ? "money" : "material"], goods},
       {brotherhood["timeSand"], timeSand}});
  buff["curLv"].SetNumber(next);
}

void Presidents::scheduleAnswer(const std::string& ubid) {
  world_.schedule.in(answeredAfter, [this, ubid] {
    if (const auto brotherhood = world_.brotherhoods->of(ubid); brotherhood.exists()) answer(brotherhood);
  });
}

// Computer players accept all human applicants: as president, or as officer while a human president is away.
void Presidents::answer(const XSONObject& brotherhood) const {
  const bool mayAnswer = std::ranges::any_of(brotherhood["members"].keys(), [&](const auto& uuid) {
    return brotherhood["members"][uuid]["officer"].n() == 1 && world_.opponents.isComputer(uuid);
  });
  if (!mayAnswer || world_.isPlaying(Brotherhoods::presidentOf(brotherhood))) return;
  for (const auto& uuid : brotherhood["applicants"].keys())
    if (!world_.opponents.isComputer(uuid)) succeeds([&] { world_.brotherhoods->accept(brotherhood, uuid); });
}

void Presidents::hour() {
  for (const auto& ubid : world_.brotherhoods->all().keys()) {
    const auto brotherhood = world_.brotherhoods->of(ubid);
    answer(brotherhood);
    if (world_.brotherhoods->people(brotherhood).empty()) continue;
    collect(brotherhood);
    if (!world_.opponents.isComputer(Brotherhoods::presidentOf(brotherhood))) continue;
    spend(brotherhood);
    if (brotherhood["warUntil"].n() + restBetweenWars < world_.now())
      succeeds([&] { world_.wars->declare(ubid); });
  }
}

// The computer players among the members fill the stores.
void Presidents::collect(const XSONObject& brotherhood) const {
  constexpr int64_t gift = 1000;  // of each stock
  const auto rates = world_.settings["broControl"];
  for (const auto& uuid : brotherhood["members"].keys()) {
    if (!world_.opponents.isComputer(uuid)) continue;
    int64_t points = 0;
    for (const std::string stock : {"money", "material", "timeSand"}) {
      brotherhood[stock].IncNumber(gift);
      points += gift * rates[stock + "Multi"].n();
    }
    world_.brotherhoods->contribute(brotherhood, uuid, points);
  }
}

// Buys the next barrack level, the lowest blessing that the brotherhood's level allows, and as many soldiers
// as it can pay after that.
void Presidents::spend(const XSONObject& brotherhood) const {
  succeeds([&] { enlargeBarrack(brotherhood); });
  auto blessings = brotherhood["memberBuff"].keys();
  std::ranges::stable_sort(
      blessings, {}, [&](const auto& blessing) { return brotherhood["memberBuff"][blessing]["curLv"].n(); });
  std::ranges::any_of(blessings,
                      [&](const auto& blessing) { return succeeds([&] { bless(brotherhood, blessing); }); });

  auto full = brotherhood["units"].clone();
  fillCamp(full, brotherhood["barrack"]["maxPopulation"].n());
  const auto missing = [&](int part) {
    return each(unitTypes, [&](int n) {
      const auto& type = unitTypes[size_t(n - 1)];
      return XSONObject(std::max<int64_t>(0, full[type]["own"].n() - brotherhood["units"][type]["own"].n()) /
                        part);
    });
  };
  constexpr int smallest = 1 << 10;
  for (int part = 1; part < smallest && !succeeds([&] { train(brotherhood, missing(part)); });) part *= 2;
}

}  // namespace game::server
