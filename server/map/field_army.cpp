#include "server/map/field_army.h"

#include "server/base/refused.h"
#include "server/sample/tables.h"
#include "server/world.h"

namespace game::server {

std::string unitTypeOf(const std::string& unit) {
  for (const auto& known : units())
    if (known.name == unit) return known.type;
  if (unitTypeNamed(unit)) return unit;
  throw Refused("invalidData");
}

XSONObject cleanedArmy(const XSONObject& told, const XSONObject& units) {
  auto army = obj();
  for (const auto& [name, unit] : told) {
    const auto type = unitTypeOf(name);
    auto plain = obj({{"unitType", type}});
    for (const auto& [member, value] : units[type])
      if (unit[member].IsNumber()) plain.SetField(member, unit[member].n());
    army.SetField(name, plain);  // a name that comes twice counts once
  }
  return army;
}

void checkArmySize(const XSONObject& army, int64_t maxPopulation) {
  auto places = 10 * maxPopulation;
  for (const auto& [name, unit] : army) {
    const auto own = unit["own"].n();
    if (own < 0 || own > places) throw Refused("notEnough");
    places -= own;
  }
}

int64_t menIn(const XSONObject& army) {
  int64_t men = 0;
  if (army.exists())
    for (const auto& [name, unit] : army) men += unit["own"].n();
  return men;
}

void mergeArmy(XSONObject deployed, const XSONObject& army, int sign) {
  deployed.AddField("units", obj());
  auto there = deployed["units"];
  for (const auto& [name, unit] : army) {
    if (!there.HasField(name)) {
      auto none = unit.clone();
      none.SetField("own", 0);
      there.SetField(name, none);
    }
    there[name]["own"].IncNumber(sign * unit["own"].n());
    if (there[name]["own"].n() == 0) there.RemoveField(name);
  }
  if (there.Count() == 0) deployed.RemoveField("units");
}

XSONObject fighterWith(World& world, const std::string& uuid, const XSONObject& army) {
  auto record = world.opponents.record(uuid);
  if (!record.exists()) record = computerPlayer(uuid, "", "", 1, 0, 0);  // the account is lost, its army not
  auto section = record["units"];
  for (const auto& type : unitTypes) section[type]["own"].SetNumber(0);
  section.SetField("broArmy", obj());
  if (army.exists())
    for (const auto& [name, unit] : army) section[unitTypeOf(name)]["own"].IncNumber(unit["own"].n());
  return record;
}

XSONObject spearmen(int64_t count) {
  return obj(
      {{"Spearman", obj({{"own", count}, {"unitPhase", 2}, {"unitType", "heavyInfantry"}, {"star", 1}})}});
}

XSONObject survivors(const XSONObject& army, const XSONObject& losses, XSONObject lost) {
  auto left = army.exists() ? army.clone() : obj();
  auto open = losses.clone();
  for (const auto& name : left.keys()) {
    auto dead = open[unitTypeOf(name)], own = left[name]["own"];
    const auto count = std::min(dead.n(), own.n());
    dead.IncNumber(-count);
    own.IncNumber(-count);
    lost.SetField(name, count);
    if (own.n() == 0) left.RemoveField(name);
  }
  return left;
}

}  // namespace game::server
