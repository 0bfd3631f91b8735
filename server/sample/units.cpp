#include "battle/army.h"
#include "server/sample/tables.h"

namespace game::server {
namespace {

// The values in which unit types differ; `population` is the room that one soldier takes in the camp.
struct Type {
  std::string_view name;
  double atk, health;
  int64_t population, marchSpeed;
};
constexpr Type types[] = {{"lightInfantry", 1.0, 0.8, 1, 40}, {"heavyInfantry", 0.8, 1.6, 1, 30},
                          {"cavalry", 1.6, 2.0, 2, 70},       {"longRange", 2.2, 1.0, 3, 25},
                          {"airForce", 3.0, 2.2, 5, 120},     {"navy", 2.4, 3.0, 4, 50}};

struct Place {
  std::string_view name, type;
};
constexpr Place barrack[barrackLevels] = {{"Swordsman", "heavyInfantry"},
                                          {"Archer", "lightInfantry"},
                                          {"Chariot", "cavalry"},
                                          {"Catapult", "longRange"},
                                          {"Galley", "navy"},
                                          {"Crossbowman", "lightInfantry"},
                                          {"Spearman", "heavyInfantry"},
                                          {"Horseman", "cavalry"},
                                          {"Longbowman", "lightInfantry"},
                                          {"Pikeman", "heavyInfantry"},
                                          {"Warship", "navy"},
                                          {"Arquebusier", "lightInfantry"},
                                          {"Artillery", "longRange"},
                                          {"Grenadier", "heavyInfantry"},
                                          {"Musketman", "lightInfantry"},
                                          {"MachineGunner", "heavyInfantry"},
                                          {"Rifleman", "lightInfantry"},
                                          {"Tank", "cavalry"},
                                          {"AirForce", "airForce"},
                                          {"Battleship", "navy"},
                                          {"ModernLight", "lightInfantry"},
                                          {"ModernHeavy", "heavyInfantry"}};

std::vector<Unit> makeUnits() {
  std::vector<Unit> all;
  for (int level = 1; level <= barrackLevels; ++level) {
    const auto& place = barrack[level - 1];
    const auto& type = *std::find_if(std::begin(types), std::end(types),
                                     [&](const Type& t) { return t.name == place.type; });
    const auto phase =
        1 + std::count_if(all.begin(), all.end(), [&](const Unit& u) { return u.type == place.type; });
    all.push_back({std::string(place.name), std::string(place.type), int(phase), type.population,
                   grown(10 * type.atk, 1.25, level), grown(30 * type.health, 1.25, level), type.marchSpeed});
  }
  return all;
}

XSONObject rowOf(const Unit& unit) {
  return obj({{"unitType", unit.type},
              {"unitPhase", unit.phase},
              {"population", unit.population},
              {"atk", unit.atk},
              {"health", unit.health},
              {"unlock", false}});
}

// Initial attributes. Strategies and magic change them by a percentage, so none may be 0.
constexpr std::pair<std::string_view, int> plain[] = {
    {"atkSpeed", 100}, {"atkAccuracy", 50}, {"atkSplash", 40}, {"atkCriticalOdd", 40},
    {"miss", 10},      {"armor", 30},       {"morale", 60},    {"united", 60}};

}  // namespace

std::span<const Unit> units() {
  static const auto all = makeUnits();
  return all;
}

XSONObject unitsTable() {
  auto table = obj();
  for (const auto& unit : units()) table.SetField(unit.name, rowOf(unit));
  return table;
}

XSONObject unitsOfBarrack(int level) {
  auto record = filled({"unitPhase", "own", "price", "trainTime", "def", "power", "star", "currentPower",
                        "currentPowerMax", "currentPowerPercent"},
                       0);
  fill(record, attributes, 0);
  for (const auto& [name, least] : plain) record.SetField(name, least);
  auto section = filled(unitTypes, record);
  add(section, {{"broArmy", obj()}, {"undead", 0}});
  for (const auto& unit : units().first(size_t(level))) unlockUnit(section[unit.type], rowOf(unit));
  return section;
}

void updateOldUnits(const XSONObject& unitsSection) {
  constexpr auto later = std::span(plain).subspan(2);  // older worlds had none of these
  for (const auto& [type, unit] : unitsSection) {
    const auto lacks = [&](const auto& attribute) {
      return unit.HasField(attribute.first) && unit[attribute.first].n() < attribute.second;
    };
    if (!unit.IsObject() || std::ranges::none_of(later, lacks)) continue;
    for (const auto& [name, least] : later)  // added to what the player has gained
      if (unit.HasField(name)) unit[name].IncNumber(least);
  }
}

int64_t campPopulation(int palaceLevel) { return std::min(6, palaceLevel) * grown(100, 1.5, palaceLevel); }

void fillCamp(const XSONObject& unitsSection, int64_t population) {
  std::vector<const Type*> unlocked;
  for (const auto& type : types)
    if (unitsSection[type.name]["unitPhase"].n() > 0) unlocked.push_back(&type);
  for (const auto* type : unlocked)
    unitsSection[type->name].SetField("own", population / int64_t(unlocked.size()) / type->population);
}

}  // namespace game::server
