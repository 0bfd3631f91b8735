#include "city/ctl_building_animation.h"
#include "data/building_kinds.h"
#include "engine/clock.h"
#include "rules/buildings.h"
#include "ui/rows.h"

namespace game {
namespace {

// Shows the buildings of the player's city.
class City : public GameComponent {
 public:
  void eachFrame() override;
};
COMPONENT(City);

void City::eachFrame() {
  if (i->phase == Phase::leaving) return;  // the city stays as it is while the game ends
  std::vector<Buildings::Standing> standing;
  if (i->isCityReady()) standing = i->buildings->all();
  std::erase_if(standing, [](const auto& building) { return !buildingKind(building.record["type"].str()); });
  const auto art = [](const XSONObject& record) { return "Art/Buildings/" + record["type"].str(); };
  if (!showEach<CtlBuildingAnimation>(object(), art, standing)) engine::gameClock().hurry();
}

}  // namespace
}  // namespace game
