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
  if (isOn()) return;  // one after the other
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
  if (!target_) return hide();  // the city was left
  if (target_->id.empty() && !i->buildings->hasOpenPurchase()) return end();
  const Vec3 at = target_->object().position();
  inHand->setPosition({at.x, at.y, 0});
  placeButtons();
  TempYes->get<Image>()->setAvailable(hasRoom());
}

bool Placement::hasRoom() const { return !target_->checkCollision(); }

// Below the building, and always where they can be touched: the player's values and the way to his chests lie
// over the city.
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

// From here on the city shows what its records say.
void Placement::end() {
  if (target_->id.empty())
    target_->object().remove();
  else
    target_->setMoving(false);
  hide();
}

}  // namespace game
