#include "server/sample/tables.h"

namespace game::server {

XSONObject civilizationsTable(Pace pace) {
  constexpr std::string_view pictures[] = {
      "Fire",       "Pottery",     "Farming",   "Writing",  "Masonry",    "Bronze",      "Wheel",
      "Sailing",    "Mathematics", "Iron",      "Coinage",  "Philosophy", "Roads",       "Medicine",
      "Compass",    "Paper",       "Gunpowder", "Printing", "Astronomy",  "Banking",     "Navigation",
      "Optics",     "Metallurgy",  "Economics", "Steam",    "Railway",    "Steel",       "Electricity",
      "Telegraph",  "Combustion",  "Flight",    "Radio",    "Plastics",   "Electronics", "Computers",
      "Satellites", "Robotics"};
  return each(numbered("civilization", 1, std::size(pictures)), [&](int n) {
    return obj({{"civName", pictures[n - 1]},
                {"civilizationRes", grown(200, 1.2, n)},
                {"time", pace(grown(60, 1.2, n))},
                {"evolutionLabLv", 1 + (n - 1) / 4},
                {"preID", n == 1 ? std::string() : std::to_string(n - 1)},
                {"expGained", 100 * n}});
  });
}

XSONObject strategiesTable(Pace pace) {
  auto table = filled(strategyNames, obj({{"maxStrength", 500}, {"upgradeStep", 10}}));
  for (int strength = 10; strength <= 500; strength += 10)
    table.SetField(std::to_string(strength), obj({{"upgradeMaterial", 50 * strength},
                                                  {"upgradeCivRes", 5 * strength},
                                                  {"upgradeTime", pace(6 * strength)}}));
  return table;
}

}  // namespace game::server
