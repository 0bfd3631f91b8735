#include "server/map_battles.h"

#include "server/battles.h"
#include "server/field_army.h"

namespace game::server {
namespace {

XSONObject fighter(World& world, const MapArmy& army) {
  auto record = fighterWith(world, army.leader, army.units);
  if (army.section.exists())
    for (const auto& type : unitTypes)
      for (const auto& [attribute, buff] : {std::pair{"atk", "atkBuff"}, {"health", "hpBuff"}}) {
        auto value = record["units"][type][attribute];
        value.SetNumber(value.n() * (100 + army.section[buff].n()) / 100);
      }
  return record;
}

}  // namespace

MapBattle fightOnMap(World& world, const MapArmy& attacker, const MapArmy& defender, engine::Random& chance) {
  auto report = fight(world,
                      {.mode = "arena",
                       .attacker = fighter(world, attacker),
                       .defender = fighter(world, defender),
                       .stakes = {.oppID = defender.leader}},
                      chance);
  if (defender.units.Count() == 0) report.SetField("stars", 3);  // nobody was there
  auto attackersLost = obj(), defendersLost = obj();
  const auto attackers = survivors(attacker.units, report["unitsLost"], attackersLost),
             defenders = survivors(defender.units, report["defenderUnitsLost"], defendersLost);
  add(report, {{"attackerUnits", attacker.units.clone()},
               {"defenderUnits", defender.units.clone()},
               {"unitsLost", attackersLost},
               {"defenderUnitsLost", defendersLost},
               {"handled", true}});
  return {report, attackers, defenders, report["stars"].n() > 0 && attackers.Count() > 0};
}

void keepMapReport(World& world, const std::string& uuid, const XSONObject& report) {
  constexpr int most = 20;
  auto* account = world.accounts.byId(uuid);
  if (!account) return;
  auto reports = arr({report.clone()});
  for (const auto& [none, older] : account->battles()["arenaReports"])
    if (reports.Count() < most) reports.Add(older.clone());
  account->battles().SetField("arenaReports", reports);
  world.accounts.changed(*account);
}

}  // namespace game::server
