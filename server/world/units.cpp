#include "battle/army.h"
#include "server/world/tables.h"

namespace game::server {
namespace {

// How a type differs from the others, and how many of it stand in one place of the camp.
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
  add(record, {{"atkSpeed", 100}, {"atkAccuracy", 50}});
  auto section = filled(unitTypes, record);
  add(section, {{"broArmy", obj()}, {"undead", 0}});
  for (const auto& unit : units().first(size_t(level))) unlockUnit(section[unit.type], rowOf(unit));
  return section;
}

int64_t campPopulation(int palaceLevel) { return std::min(6, palaceLevel) * grown(100, 1.5, palaceLevel); }

void fillCamp(const XSONObject& unitsSection, int64_t population) {
  std::vector<const Type*> unlocked;
  for (const auto& type : types)
    if (unitsSection[type.name]["unitPhase"].n() > 0) unlocked.push_back(&type);
  for (const auto* type : unlocked)
    unitsSection[type->name].SetField("own", population / int64_t(unlocked.size()) / type->population);
}

namespace {

// Three battles for each age; players read their names and stories in their own language.
constexpr std::string_view campaigns[][3] = {
    {"The stolen herd", "The ford of reeds", "The first wall"},
    {"Sparks in the forge", "The copper road", "Chariots at dawn"},
    {"The quarrel over the well", "Olive harvest", "The sea gate"},
    {"A forest of spears", "The narrow pass", "The king's companions"},
    {"Grey giants", "Snow on the pass", "The salted field"},
    {"The eagle of the Third", "Ditch and rampart", "Slaves in arms"},
    {"The quiet frontier", "Governor without leave", "The mountain fortress"},
    {"The long wall", "Gold for peace", "Three crowns"},
    {"The riders of the east", "Plague year", "The bridge in the fog"},
    {"Wagons on the horizon", "The open gate", "The horse archers"},
    {"The broken vase", "The general's last march", "Stirrups"},
    {"The well of the caravans", "Fire on the water", "The column on the coast"},
    {"The long march north", "Ambush in the gorge", "Three brothers"},
    {"Sails up the river", "The price of a shore", "The horse people"},
    {"The wooden keep", "A claim to the throne", "The walls of the holy city"},
    {"The toll of the robber knight", "The sea of tents", "Oath on the meadow"},
    {"Thunder from the steppe", "Pikes in the mud", "Ten arrows a minute"},
    {"The bombard", "The last charge", "Beyond the map"},
    {"The silver fleet", "The castle above the bay", "The white hill"},
    {"The besieged capital", "Drums in the snow", "The oblique order"},
    {"The sun over the hill", "Opium and iron", "The telegraph line"},
};

}  // namespace

XSONObject campaignsTable() {
  auto table = obj();
  int number = 0;
  for (int level = 0; level <= 20; ++level) {
    const auto army = unitsOfBarrack(std::max(1, level));
    const auto camp = campPopulation(std::clamp(level / 2, 1, palaceLevels));
    for (int k = 0; k < 3; ++k) {
      constexpr int percent[] = {40, 70, 100};
      fillCamp(army, camp * percent[k] / 100);
      const auto year = -800 + 130 * level + 40 * k;
      auto battle = obj({{"unlockBarrackLv", level},
                         {"battleName", campaigns[level][k]},
                         {"battleTime", std::to_string(std::abs(year)) + (year < 0 ? "BC" : "AD")},
                         {"battleDes", "Their scouts count " + std::to_string(percent[k]) +
                                           " of every hundred beds in the camp taken."}});
      for (const auto& type : unitTypes)
        add(battle, {{type + "Phase", army[type]["unitPhase"].n()},
                     {type + "Own", army[type]["own"].n()},
                     {type + "Atk", army[type]["atk"].n()},
                     {type + "Health", army[type]["health"].n()},
                     {type + "Armor", army[type]["armor"].n()}});
      table.SetField("battle" + std::to_string(number++), battle);
    }
  }
  return table;
}

}  // namespace game::server
