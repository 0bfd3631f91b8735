#include "engine/camera.h"
#include "engine/image.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "ui/popups.h"
#include "worldmap/battlefields.h"
#include "worldmap/rts_location.h"

namespace game {
namespace {

// The ring of buttons around the chosen place: information, sending an army, and weapons.
class RTSLocationMenus : public GameComponent {
 public:
  SCENE(Object, cityMenusUI, deployBtn, bombBtn, rallyDeployBtn);
  SCENE(Image, deploySign);
  SCENE(Text, deployTitle);
  SCENE(engine::Camera, mapCamera);

  void eachFrame() override;

 private:
  Vec3 keepOnScreen(Vec3 place) const;

  bool wasScreenOpen_ = false;
};
COMPONENT(RTSLocationMenus);

void RTSLocationMenus::eachFrame() {
  // When a screen over the map closes, no place is chosen any more.
  const bool isScreen = u->popups->isOpen();
  if (std::exchange(wasScreenOpen_, isScreen) && !isScreen) i->battlefields->chosen.place.clear();
  const auto& key = i->battlefields->chosen.place;
  cityMenusUI->show(!key.empty() && !isScreen);
  if (!cityMenusUI->isOn()) return;
  const bool isRally = Battlefields::isRally(key), isOurs = i->battlefields->isOurs(key);
  rallyDeployBtn->show(isRally);
  deployBtn->show(!isRally);
  bombBtn->show(!isRally);
  deployTitle->setText(text(isOurs ? "Defense" : "Attack"));
  deploySign->setSprite(isOurs ? "defend" : "battle");
  deployBtn->find("button")->get<Image>()->setTint(engine::colourNamed(isOurs ? "blue" : "red"));

  // The ring keeps its size on the screen at any zoom.
  constexpr float viewAtScale1 = 333;
  const Vec2 at = RTSLocation::positionOnMap(i->battlefields->land(key));
  cityMenusUI->setPosition(keepOnScreen({at.x, at.y, 0}));
  cityMenusUI->setScale(mapCamera->halfHeight() / viewAtScale1);
}

// At the edge of the land the camera can't move on, so the ring moves aside to stay on the screen. If the
// place itself is off the screen, so is the ring.
Vec3 RTSLocationMenus::keepOnScreen(Vec3 place) const {
  constexpr float aside = 180, above = 286, below = 20;  // leaves room for the top bar and news
  const Vec3 seen = mapCamera->toScreen(place);
  const Vec2 screen = engine::screenSize();
  if (seen.x < 0 || seen.y < 0 || seen.x > screen.x || seen.y > screen.y) return place;
  return mapCamera->toWorld(
      {std::clamp(seen.x, aside, screen.x - aside), std::clamp(seen.y, below, screen.y - above), seen.z});
}

}  // namespace
}  // namespace game
