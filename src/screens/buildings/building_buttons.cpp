#include "city/ctl_building_animation.h"
#include "city/placement.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/bro_war.h"
#include "rules/brotherhood.h"
#include "rules/buildings.h"
#include "rules/production.h"
#include "texts/building_texts.h"
#include "ui/popups.h"
#include "ui/rows.h"

namespace game {
namespace {

// One of a building's buttons, with its title below.
class BuildingButton : public GameComponent {
 public:
  SCENE(Button, button);
  SCENE(Image, symbol);
  SCENE(Text, title);
  SCENE(std::string, kinds);  // building types that have this button, in one text; empty for all

  bool serves(std::string_view kind) const { return kinds.empty() || kinds.find(kind) != kinds.npos; }
  // Shows the button in grey or not. Unlike an unusable button, a grey one still reacts, and can say why.
  void setAvailable(bool yes) {
    for (const auto& image : {button->get<Image>(), symbol}) image->setAvailable(yes);
  }
  void setUsable(bool yes) {
    button->setUsable(yes);
    setAvailable(yes);
  }
};
COMPONENT(BuildingButton);

// The buttons of the building that was tapped: what can be done with it, and which screens are reached from
// it.
class CtlBuildingPopupButtons : public GameComponent {
 public:
  SCENE(Text, buildingName);
  SCENE(List<BuildingButton>, buttons);
  SCENE(BuildingButton, buttonInfo, buttonMove, buttonUpgrade, buttonFinishNow, buttonAlchemy);
  SCENE(BuildingButton, buttonBrotherhood, buttonBroWar);
  SCENE(Colour, warColour);
  SCENE(List<BuildingButton>, broButtons);  // only for members of a brotherhood
  SCENE(Object, buildingUIRoot);
  SCENE(Placement, temp);
  SCENE(CtlBackLayer, background);
  ACTIONS(move, open, upgrade, finishNow, print, openBrotherhood);

  void shown() override { bringInSight(); }
  void eachFrame() override;

  void move();
  void open(std::string_view screen) { u->popups->open(screen, u->popups->building()); }
  void upgrade();
  void finishNow() {
    i->buildings->gemRequestFinishBuilding(u->popups->building());
    u->popups->closeButtons();
  }
  void openBrotherhood() { open(i->brotherhood->isPlayerInBrotherhood() ? "broInfoUI" : "broInitUI"); }
  void print() { i->production->print(u->popups->building()); }

 private:
  void bringInSight();
};

COMPONENT(CtlBuildingPopupButtons);

void CtlBuildingPopupButtons::eachFrame() {
  const auto& id = u->popups->building();
  const auto building = (*i->buildings)[id];
  if (!building.exists()) return u->popups->closeButtons();
  buildingName->setText(u->buildingTexts->getBuildingTitleByBID(id));

  const auto type = building["type"].str();
  for (const auto& button : buttons) button->show(button->serves(type));
  if (!i->brotherhood->isPlayerInBrotherhood())
    for (const auto& button : broButtons) button->hide();
  buttonBrotherhood->setUsable(building["lv"].n() > 0);
  buttonBroWar->setUsable(i->brotherhood->isPlayerInBrotherhood());
  buttonBroWar->title->setColour(i->broWar->isBrotherhoodInWar() ? warColour : Colour{1, 1, 1, 1});
  buttonInfo->show(type != "Intelligence");  // Intelligence has an info button of its own
  buttonMove->setUsable(!temp->isOn());      // only one building can be placed at a time
  const bool canUpgrade = i->buildings->getUpgrade(id).has_value(), grows = building["upgrading"].b();
  buttonUpgrade->show(canUpgrade && !grows);
  buttonUpgrade->setAvailable(i->buildings->getBuildingUpgradeQuota() > 0);
  buttonFinishNow->show(canUpgrade && grows);
  buttonAlchemy->setUsable(!building["printing"].b(false));
}

// Pans the city so that the bar of buttons does not hide a building at the bottom of the screen.
void CtlBuildingPopupButtons::bringInSight() {
  const auto building = thingOf<CtlBuildingAnimation>(buildingUIRoot, u->popups->building());
  const auto place = building ? engine::placeOnScreen(building->object()) : std::nullopt;
  if (!place) return;
  constexpr float highest = 160, apart = 10;  // height of the bar's top; gap above it
  const float hidden = highest + apart - (place->middle.y - place->size.y / 2);
  const auto& eye = *background->groundCamera;
  if (hidden > 0)
    background->lookAt(eye.object().position() - Vec3{0, hidden * eye.seen().y / engine::screenSize().y, 0});
}

void CtlBuildingPopupButtons::move() {
  if (const auto building = thingOf<CtlBuildingAnimation>(buildingUIRoot, u->popups->building()))
    temp->relocate(*building);
}

void CtlBuildingPopupButtons::upgrade() {
  if (i->buildings->getBuildingUpgradeQuota() > 0) return open("buildingUpgradeUI");
  u->say("UpgradeBuildingLimit", {std::to_string(i->buildings->getBuildingMaxUpgrade())}, Tone::bad);
}

}  // namespace
}  // namespace game
