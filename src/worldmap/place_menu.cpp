#include "engine/camera.h"
#include "engine/image.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "ui/popups.h"
#include "worldmap/battlefields.h"
#include "worldmap/rts_location.h"

namespace game {
namespace {

// The ring of buttons around the chosen place: what is known of it, an army for it, and weapons.
class RTSLocationMenus : public GameComponent {
 public:
  SCENE(Object, cityMenusUI, deployBtn, bombBtn, rallyDeployBtn);
  SCENE(Image, deploySign);
  SCENE(Text, deployTitle);
  SCENE(engine::Camera, mapCamera);

  void eachFrame() override;
};
COMPONENT(RTSLocationMenus);

void RTSLocationMenus::eachFrame() {
  const auto& key = i->battlefields->chosen.place;
  cityMenusUI->show(!key.empty() && !u->popups->isOpen());
  if (!cityMenusUI->isOn()) return;
  const bool isRally = Battlefields::isRally(key), isOurs = i->battlefields->isOurs(key);
  rallyDeployBtn->show(isRally);
  deployBtn->show(!isRally);
  bombBtn->show(!isRally);
  deployTitle->setText(text(isOurs ? "Defense" : "Attack"));
  deploySign->setSprite(isOurs ? "defend" : "battle");
  deployBtn->find("button")->get<Image>()->setTint(engine::colourNamed(isOurs ? "blue" : "red"));

  // It keeps its size on the screen.
  constexpr float asDrawn = 333;
  const Vec2 at = RTSLocation::placeOf(i->battlefields->land(key));
  cityMenusUI->setPosition({at.x, at.y, 0});
  cityMenusUI->setScale(mapCamera->halfHeight() / asDrawn);
}

}  // namespace
}  // namespace game
