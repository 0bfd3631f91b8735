#include "city/placement.h"

#include "city/ctl_building_animation.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/image.h"
#include "engine/scene.h"
#include "rules/buildings.h"
#include "rules/guide.h"
#include "ui/popups.h"

namespace game {

COMPONENT(Placement);

void Placement::relocate(CtlBuildingAnimation& building) {
  if (isOn()) return;  // another one is being placed
  u->popups->closeButtons();
  begin(building);
}

bool Placement::build(std::string_view buildType, Vec3 at) {
  if (isOn() || !i->buildings->buy(buildType)) return false;
  const auto building =
      make("Art/Buildings/" + std::string(buildType), *buildingUIRoot)->get<CtlBuildingAnimation>();
  building->setKind(buildType);
  building->object().setPosition(background->nearest(at));
  begin(*building);
  building->show();
  i->guide->did("buyBuilding");
  return true;
}

void Placement::begin(CtlBuildingAnimation& building) {
  target_ = building;
  building.setMoving(true);
  eachFrame();
  show();
}

void Placement::eachFrame() {
  if (!target_) return hide();  // the city was left, and the building with it
  if (target_->id.empty() && !i->buildings->hasOpenPurchase()) return end();
  const Vec3 at = target_->object().position();
  inHand->setPosition({at.x, at.y, 0});
  placeButtons();
  TempYes->get<Image>()->setAvailable(hasRoom());
}

bool Placement::hasRoom() const { return !target_->checkCollision(); }

// Puts the buttons at the building's foot, but never where the HUD would cover them.
void Placement::placeButtons() {
  constexpr float left = 100, right = 8, top = 190, bottom = 8;
  const auto& eye = *background->groundCamera;
  const Vec3 middle = eye.object().position(), at = target_->object().position();
  const Vec2 seen = eye.seen(), half = object().size() * 0.5f;
  const float unit = seen.y / engine::screenSize().y;
  const auto inside = [&](float place, float from, float to, float size) {
    return std::clamp(place, from + size, std::max(from + size, to - size));
  };
  object().setPosition(
      {inside(at.x, middle.x - seen.x / 2 + left * unit, middle.x + seen.x / 2 - right * unit, half.x),
       inside(at.y - 1.2f * target_->reach(), middle.y - seen.y / 2 + bottom * unit,
              middle.y + seen.y / 2 - top * unit, half.y),
       0});
}

void Placement::confirm() {
  if (!hasRoom()) return u->say("RelocateCant", Tone::bad);
  const Vec3 at = target_->object().position();
  if (!target_->id.empty()) {
    i->buildings->savePosition(target_->id, at);
  } else if (!i->buildings->build(at).empty()) {
    i->guide->did("place");
    i->guide->did("place" + target_->buildType());
  }
  end();
}

void Placement::cancel() {
  if (target_->id.empty()) i->buildings->giveBack();
  end();
}

// From now on the city shows the building as its record says.
void Placement::end() {
  if (target_->id.empty())
    target_->object().remove();
  else
    target_->setMoving(false);
  hide();
}

}  // namespace game
