#include "city/placement.h"

#include "city/ctl_building_animation.h"
#include "data/lng_manager.h"
#include "engine/scene.h"
#include "rules/buildings.h"
#include "rules/resources.h"
#include "ui/popups.h"

namespace game {

COMPONENT(Placement);

void Placement::relocate(CtlBuildingAnimation& building) {
  if (isOn()) return;
  u->popups->closeButtons();
  begin(building, 0);
}

void Placement::build(std::string_view buildType, int64_t buildPrice, Vec3 at) {
  if (isOn()) cancel();
  const auto building =
      make("Art/Buildings/" + std::string(buildType), *buildingUIRoot)->get<CtlBuildingAnimation>();
  building->setVaribles(buildType, "");
  building->object().setPosition(at);
  begin(*building, buildPrice);
  building->show();
}

void Placement::begin(CtlBuildingAnimation& building, int64_t buildPrice) {
  target_ = building;
  buildPrice_ = buildPrice;
  building.setMoving(true);
  eachFrame();
  show();
}

void Placement::eachFrame() {
  if (!target_) return hide();  // the city was left
  const Vec3 at = target_->object().position();
  object().setPosition({at.x, at.y - 1.2f * target_->reach(), 0});
}

void Placement::confirm() {
  if (target_->checkCollision()) return u->say("RelocateCant", Tone::bad);
  const Vec3 at = target_->object().position();
  if (!target_->buildingID().empty())
    i->buildings->savePosition(target_->buildingID(), at);
  else if (i->buildings->initSetting(target_->buildType(), at).empty())
    return cancel();  // no more of its kind may stand
  end();
}

void Placement::cancel() {
  i->resources->incMaterial(buildPrice_);
  end();
}

// From here on the city shows what its records say.
void Placement::end() {
  if (target_->buildingID().empty())
    target_->object().remove();
  else
    target_->setMoving(false);
  hide();
}

}  // namespace game
