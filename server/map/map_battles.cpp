#include "server/map/map_battles.h"

#include "server/battles.h"
#include "server/map/field_army.h"

namespace game::server {
namespace {

// An attribute of units, and where its bonus in percent stands: in the section of the army's leader, and in
// the report.
struct Strength {
  const char *attribute, *buff, *reportName;
};
constexpr Strength strengths[] = {{"atk", "atkBuff", "AtkBuff"}, {"health", "hpBuff", "HealthBuff"}};

XSONObject fighter(World& world, const MapArmy& army) {
  auto record = fighterWith(world, army.leader, army.units);
  if (army.section.exists())
    for (const auto& type : unitTypes)
      for (const auto& [attribute, buff, reportName] : strengths) {
        auto value = record["units"][type][attribute];
        value.SetNumber(value.n() * (100 + army.section[buff].n()) / 100);
      }
  return record;
}

void reportStrength(const MapArmy& army, const XSONObject& list) {
  if (army.section.exists())
    for (const auto& type : unitTypes)
      for (const auto& [attribute, buff, reportName] : strengths) {
        auto all = list[std::string(type) + reportName];
        all.SetNumber((100 + all.n()) * (100 + army.section[buff].n()) / 100 - 100);
      }
}

}  // namespace

MapBattle fightOnMap(World& world, const MapArmy& attacker, const MapArmy& defender, engine::Random& chance) {
  auto report = fight(world,
                      {.mode = "arena",
                       .attacker = fighter(world, attacker),
                       .defender = fighter(world, defender),
                       .stakes = {.oppID = defender.leader}},
                      chance);
  reportStrength(attacker, report["attackerBuffList"]);
  reportStrength(defender, report["defenderBuffList"]);
  if (defender.units.Count() == 0) report.SetField("stars", 3);  // there was no defender
  auto attackersLost = obj(), defendersLost = obj();
  const auto attackers = survivors(attacker.units, report["unitsLost"], attackersLost),
             defenders = survivors(defender.units, report["defenderUnitsLost"], defendersLost);
  add(report, {{"attackerUnits", attacker.units.clone()},
               {"defenderUnits", defender.units.clone()},
               {"unitsLost", attackersLost},
               {"defenderUnitsLost", defendersLost},
               {"handled", true}});
  // A defeated attacker has not taken the place, however many soldiers they destroyed, so the report must not
  // say so.
  if (attackers.Count() == 0) report.SetField("stars", 0);
  return {report, attackers, defenders, report["stars"].n() > 0};
}

void keepMapReport(World& world, const std::string& uuid, const XSONObject& report) {
  constexpr int most = 20;
  auto* account = world.accounts.byId(uuid);
  if (!account) return;
  auto reports = arr({report.clone()});
  for (const auto& [none, older] : account->battles()["arenaReports"])
    if (reports.Count() < most) reports.Add(older.clone());
  account->battles().SetField("arenaReports", reports);
}

}  // namespace game::server
