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

namespace {

// The notices that ask a newcomer for a building: one for the ground, a for the shop, b for its place, and c
// leads on.
struct Lesson {
  std::string_view building;
  const char* notice;
};
constexpr Lesson lessons[] = {{"Camp", "n6"},     {"Bank", "n15"},      {"Treasury", "n16"},
                              {"Factory", "n17"}, {"Warehouse", "n18"}, {"EvolutionLab", "n19"}};

}  // namespace

COMPONENT(Placement);

void Placement::relocate(CtlBuildingAnimation& building) {
  u->popups->closeButtons();
  if (isOn()) return background->lookAt(target_->object().position());  // one after the other
  begin(building);
}

bool Placement::build(std::string_view buildType, Vec3 at) {
  if (isOn() || !i->buildings->buy(buildType)) return false;
  const auto building =
      make("Art/Buildings/" + std::string(buildType), *buildingUIRoot)->get<CtlBuildingAnimation>();
  building->setKind(buildType);
  building->object().setPosition(at);
  begin(*building);
  building->show();
  i->guide->finishAndStartNotice("n2", "n3");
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
  const auto& eye = *background->groundCamera;
  const float edge = eye.object().position().y - eye.seen().y / 2;  // of the picture, below
  object().setPosition({at.x, std::max(at.y - 1.2f * target_->reach(), edge + object().size().y), 0});
  const bool hasRoom = !target_->checkCollision();
  TempYes->get<Image>()->setAvailable(hasRoom);
  if (i->guide->active() == (hasRoom ? "n3a" : "n3")) i->guide->startNotice(hasRoom ? "n3" : "n3a");
  TempNo->show(i->phase != Phase::tutorial);  // the first palace must stand somewhere
}

void Placement::confirm() {
  if (target_->checkCollision()) return u->say("RelocateCant", Tone::bad);
  const Vec3 at = target_->object().position();
  for (const char* notice : {"n3a", "n3"}) i->guide->finishNotice(notice);
  if (!target_->id.empty())
    i->buildings->savePosition(target_->id, at);
  else if (!i->buildings->build(at).empty())
    teach(target_->buildType());
  end();
}

void Placement::teach(std::string_view buildType) {
  if (buildType == "Barrack") i->guide->startNotice("n5");
  for (const auto& [building, notice] : lessons) {
    if (building != buildType) continue;
    const std::string name = notice;
    for (const char* step : {"", "a"}) i->guide->finishNotice(name + step);
    i->guide->finishAndStartNotice(name + "b", name + "c");
  }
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
