#include "city/ctl_back_layer.h"

#include "city/placement.h"
#include "engine/camera.h"
#include "rules/guide.h"
#include "ui/popups.h"

namespace game {

COMPONENT(CtlBackLayer);

void CtlBackLayer::clicked(Pointer pointer) {
  if (!isPanning()) PointerBuild(groundCamera->toWorld(pointer.at));
}

Vec3 CtlBackLayer::nearest(Vec3 place) const {
  const Vec2 half = land();
  return {std::clamp(place.x, -half.x, half.x), std::clamp(place.y, -half.y, half.y), place.z};
}

bool CtlBackLayer::isInView(Vec3 place) const {
  const Vec3 apart =
      groundCamera->toScreen(place) - groundCamera->toScreen(groundCamera->object().position());
  const Vec2 room = engine::screenSize() * 0.5f - edges;
  return std::abs(apart.x) <= room.x && std::abs(apart.y) <= room.y;
}

void CtlBackLayer::PointerBuild(Vec3 place) {
  if (u->popups->hasButtons()) return u->popups->closeButtons();
  if (!u->popups->isNothingOpen() || temp->isOn() || !i->isCityReady()) return;
  clickPosition_ = {std::floor(place.x), std::floor(place.y), std::floor(place.z)};
  u->open("popupShopBuilding");
  i->guide->did("chooseGround");
}

}  // namespace game
