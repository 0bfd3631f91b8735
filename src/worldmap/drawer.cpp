#include "engine/image.h"
#include "ui/popups.h"
#include "worldmap/battlefields.h"
#include "worldmap/thrones.h"

namespace game {
namespace {

// The drawer with the map's buttons. It closes when a place is chosen or a screen opens, and can't be opened
// while a screen is open.
class RTSDrawerButton : public GameComponent {
 public:
  SCENE(Object, buttons, drawerShade, throneBtn);
  SCENE(Image, arrowIcon);
  ACTIONS(switchStatus, closeDrawer, openRankUI);

  void shown() override { closeDrawer(); }
  void eachFrame() override;
  void switchStatus();
  void closeDrawer() { open(false); }
  void openRankUI() {  // `RTSMap` requests the ranks once a minute
    i->battlefields->ranks().exists() ? u->open("rtsRankUI") : u->say("DownloadingData", Tone::bad);
  }

 private:
  void open(bool yes);
};
COMPONENT(RTSDrawerButton);

void RTSDrawerButton::open(bool yes) {
  buttons->show(yes);
  drawerShade->show(yes);
  arrowIcon->setSprite(yes ? "next" : "back");
}

void RTSDrawerButton::switchStatus() {
  if (buttons->isOn()) return closeDrawer();
  if (u->popups->isOpen()) return;
  i->battlefields->chosen.place.clear();
  open(true);
}

void RTSDrawerButton::eachFrame() {
  if (!i->battlefields->chosen.place.empty() || u->popups->isOpen()) closeDrawer();
  throneBtn->show(i->thrones->throne(i->thrones->activeKey()).exists());
}

}  // namespace
}  // namespace game
