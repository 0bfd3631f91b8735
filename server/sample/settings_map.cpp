#include "server/sample/cities.h"
#include "server/sample/places.h"
#include "server/sample/settings.h"
#include "server/sample/tables.h"

namespace game::server {
namespace {

// The garrison of a city that nobody holds: armies of rising strength.
XSONObject garrison(int star) {
  auto army = unitsOfBarrack(4 * star);
  fillCamp(army, 200 * star * star);
  auto units = obj();
  for (const auto& type : unitTypes) {
    auto unit = obj({{"own", army[type]["own"].n()},
                     {"unitPhase", army[type]["unitPhase"].n()},
                     {"star", army[type]["star"].n()}});
    for (const auto& name : attributes) unit.SetField(name, army[type][name].n());
    units.SetField(type, unit);
  }
  return obj({{"units", units}});
}

XSONObject worldWar(Pace pace) {
  auto all = obj({{"worldWarVersion", 1},
                  {"specialCityList", obj({{cityById(capitalOf("EG").id)->id, 1}})},
                  {"specialCityScore", 50},
                  {"specialCityAttackWindow", pace(3600)},
                  {"specialMaxOwner", 10}});
  for (int star = 1; star <= 5; ++star) {
    const auto name = "cityStar" + std::to_string(star);
    add(all, {{name + "AttackWindow", pace(3600)},
              {name + "MaxOwner", 2 * star},
              {name + "Defense", garrison(star)}});
  }
  fill(all, numbered("nationWarBonus", 1, 10), 5);
  add(all,
      {{"moneyValueRatio", 50}, {"materialValueRatio", 50}, {"tsValueRatio", 10}, {"civResValueRatio", 1}});
  for (int p = 1; p <= palaceLevels; ++p) {
    const auto name = "th" + std::to_string(p);
    add(all, {{name + "BoxValue", 10000 * p}, {name + "MaxValue", 50000 * p}, {name + "MaxTS", 5000 * p}});
  }
  return all;
}

XSONObject locations() {
  auto all = obj();
  for (const auto& place : places())
    all.SetField(place.key,
                 obj({{"x", place.x}, {"y", place.y}, {"co", place.nation}, {"icon", place.icon}}));
  return all;
}

XSONObject mapRules(Pace pace) {
  auto all = obj({{"resBuffBase", 100}, {"honorBuffBase", 100}, {"cdSecToGem", 5}, {"arenaRematchGem", 100}});
  for (int l = 0; l <= barrackLevels; ++l) {
    const auto name = "barrack" + std::to_string(l);
    add(all, {{name + "Honor", 5 * l}, {name + "Req", 1000 * l}});
  }
  for (const char* type : {"World", "Nation", "NationWar", "Match", "BroWar"})
    add(all, {{std::string(type) + "NeedHonor", std::string_view(type) != "BroWar"},
              {std::string(type) + "NeedResource", true}});
  constexpr int levels = 5;
  for (int n = 1; n <= levels; ++n) {
    const auto level = std::to_string(n);
    const auto unlocked = obj({{"unlockVIP", n}, {"unlockPrice", 50 * n}});
    auto accelerator = unlocked.clone();
    add(accelerator, {{"price", 5 * n}, {"gem", 5 * n}, {"minute", 5 * n}, {"cd", 0}});
    all.SetField("accelerate" + level, accelerator);
    int grade = n;  // among all weapons
    for (const auto kind : mapWeapons) {
      auto weapon = unlocked.clone();
      add(weapon, {{"price", 5 * grade}, {"damage", 500 * grade}, {"cd", pace(600 * n)}});
      all.SetField(std::string(kind) + level, weapon);
      grade += levels;
    }
  }
  return all;
}

}  // namespace

XSONObject mapSettings(Pace pace) {
  auto domination = obj({{"lvFactor", 20}});
  for (int star = 1; star <= 5; ++star) {
    const auto name = "st" + std::to_string(star);
    add(domination, {{name, 2 * star}, {name + "v2", 2 * star}});
  }
  return obj({{"worldDominationControl", domination},
              {"worldWarSettings", worldWar(pace)},
              {"RTSLocations", locations()},
              {"RTSPositions", obj({{"king", obj({{"money", 20}, {"material", 20}, {"atk", 10}, {"hp", 10}})},
                                    {"general", obj({{"atk", 10}})},
                                    {"guardian", obj({{"hp", 10}})},
                                    {"treasurer", obj({{"money", 15}})},
                                    {"traitor", obj({{"atk", 110}})}})},
              {"RTSControl", mapRules(pace)}});
}

}  // namespace game::server
