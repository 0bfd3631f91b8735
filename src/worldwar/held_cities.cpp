#include "engine/markup.h"
#include "engine/text.h"
#include "rules/cities.h"
#include "rules/city_war.h"
#include "ui/rows.h"
#include "worldwar/city_row.h"

namespace game {
namespace {

// The cities that a ranked brotherhood holds.
class CtlWWBroOccupied : public GameComponent {
 public:
  SCENE(Text, holders);
  SCENE(Object, heldCities, noHeldCities);
  void eachFrame() override;
};
COMPONENT(CtlWWBroOccupied);

void CtlWWBroOccupied::eachFrame() {
  const auto& name = i->cityWar->chosen.brotherhood;
  holders->setText(engine::literal(name));
  std::vector<std::string> cities;
  for (const auto& [none, row] : i->cities->wwBrotherhoodRankArray())
    if (row["brotherhoodName"].str() == name && row["occupied"].exists())
      for (const auto& [unused, ucid] : row["occupied"])
        if (i->cities->live(ucid.str()).exists()) cities.push_back(ucid.str());
  noHeldCities->show(cities.empty());
  showRows<CtlWorldWarCityItem>(heldCities, "WorldWar/City", cities);
}

}  // namespace
}  // namespace game
