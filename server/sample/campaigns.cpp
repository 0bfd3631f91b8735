#include "server/sample/tables.h"

namespace game::server {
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
    {"The railway station", "The winter trench", "The taxis of the capital"},
    {"Wings over the strait", "The iron harbour", "The last message"},
};

// All campaigns of later ages are unlocked by a barrack of this level.
constexpr int lastLevel = 20;

int yearOf(int age, int battle) {
  return age <= lastLevel ? -800 + 130 * age + 40 * battle : 1890 + 30 * (age - lastLevel - 1) + 10 * battle;
}

}  // namespace

XSONObject campaignsTable() {
  auto table = obj();
  int number = 0;
  for (int age = 0; age < int(std::size(campaigns)); ++age) {
    const auto army = unitsOfBarrack(std::max(1, age));
    const auto camp = campPopulation(std::clamp(age / 2, 1, palaceLevels));
    for (int k = 0; k < 3; ++k) {
      constexpr int percent[] = {40, 70, 100};
      fillCamp(army, camp * percent[k] / 100);
      const auto year = yearOf(age, k);
      auto battle = obj({{"unlockBarrackLv", std::min(age, lastLevel)},
                         {"battleName", campaigns[age][k]},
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
