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

void CtlBackLayer::PointerBuild(Vec3 place) {
  if (u->popups->hasButtons()) return u->popups->closeButtons();
  if (!u->popups->isFree() || temp->isOn() || !i->cityStands()) return;
  clickPosition_ = {std::floor(place.x), std::floor(place.y), std::floor(place.z)};
  u->open("popupShopBuilding");
  i->guide->did("chooseGround");
}

}  // namespace game
