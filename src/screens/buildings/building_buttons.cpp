#include "city/city.h"
#include "city/ctl_building_animation.h"
#include "city/placement.h"
#include "engine/button.h"
#include "engine/text.h"
#include "rules/buildings.h"
#include "rules/production.h"
#include "texts/building_texts.h"
#include "ui/marks.h"
#include "ui/popups.h"

namespace game {

// The buttons of the building that was tapped: what can be done with it, and which screens are reached from
// it.
class CtlBuildingPopupButtons : public GameComponent {
 public:
  SCENE(Text, buildingName);
  SCENE(Object, buttonTrain);
  SCENE(Button, buttonAlchemy);
  SCENE(City, buildingUIRoot);
  SCENE(Placement, temp);
  ACTIONS(move, open, print);

  void eachFrame() override;

  void move();
  void print() { i->production->print(u->popups->building()); }
  void open(std::string_view screen) { u->popups->open(screen, u->popups->building()); }
};

COMPONENT(CtlBuildingPopupButtons);

void CtlBuildingPopupButtons::eachFrame() {
  const auto building = (*i->buildings)[u->popups->building()];
  if (!building.exists()) return u->popups->closeButtons();
  buildingName->setText(u->buildingTexts->getBuildingNameByBID(u->popups->building()) + " " +
                        u->buildingTexts->getBuildingLvByBID(u->popups->building()));
  const auto type = building["type"].str();
  buttonTrain->show(type == "Barrack");
  buttonAlchemy->show(type == "Bank");
  setUsable(*buttonAlchemy, !building["printing"].b(false));
}

void CtlBuildingPopupButtons::move() {
  if (const auto building = buildingUIRoot->building(u->popups->building())) temp->relocate(*building);
}

}  // namespace game
