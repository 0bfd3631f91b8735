#include "city/city.h"
#include "city/ctl_building_animation.h"
#include "city/placement.h"
#include "rules/buildings.h"
#include "ui/popups.h"

namespace game {

// The buttons of the building that was tapped: what can be done with it, and which screens are reached from
// it.
class CtlBuildingPopupButtons : public GameComponent {
 public:
  SCENE(Object, buttonTrain);
  SCENE(City, buildingUIRoot);
  SCENE(Placement, temp);
  ACTIONS(move, open);

  void eachFrame() override;

  void move();
  void open(std::string_view screen) { u->popups->open(screen, u->popups->building()); }
};

COMPONENT(CtlBuildingPopupButtons);

void CtlBuildingPopupButtons::eachFrame() {
  const auto building = (*i->buildings)[u->popups->building()];
  if (!building.exists()) return u->popups->closeButtons();
  buttonTrain->show(building["type"].str() == "Barrack");
}

void CtlBuildingPopupButtons::move() {
  const auto building = buildingUIRoot->building(u->popups->building());
  u->popups->closeButtons();
  if (building) temp->relocate(*building);
}

}  // namespace game
