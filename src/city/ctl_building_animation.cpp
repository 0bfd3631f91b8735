#include "city/ctl_building_animation.h"

#include "data/building_kinds.h"
#include "engine/animation.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/footprint.h"
#include "engine/image.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "rules/buildings.h"
#include "texts/building_texts.h"
#include "ui/popups.h"

namespace game {
namespace {

constexpr double longPress = 1;  // seconds

}  // namespace

COMPONENT(CtlBuildingAnimation);

void CtlBuildingAnimation::created() {
  pulseColour_ = {float(engine::chance().between(0.1, 1)), float(engine::chance().between(0.1, 1)),
                  float(engine::chance().between(0.1, 1))};
  for (auto& seed : pulsePhases_) seed = engine::chance().between(0, 100);
  panels_ = make("BuildingPanels", *plates)->get<BuildingPanels>();
}

void CtlBuildingAnimation::removed() {
  if (panels_) panels_->object().remove();
}

void CtlBuildingAnimation::fill(const XSONObject& record) {
  // The id now belongs to another building.
  if (!buildType_.empty() && buildType_ != record["type"].str()) return object().remove();
  setKind(record["type"].str());
  if (!background->holds({float(record["x"].n()), float(record["y"].n())}))
    i->buildings->savePosition(id, {});
}

float CtlBuildingAnimation::reach() const {
  const Vec2 half = get<engine::Footprint>()->half();
  return std::max(half.x, half.y);
}

void CtlBuildingAnimation::eachFrame() {
  const auto building = (*i->buildings)[id];
  const bool isNew = id.empty();
  if (!isNew && !building.exists()) return;  // the city removes this object
  const bool busy = isNew || building["upgrading"].b();

  if (!isMoving_) object().setPosition({float(building["x"].n()), float(building["y"].n())});
  const Vec3 at = object().position();
  constexpr float inFront = -10'000;
  object().setZ(isMoving_ ? inFront : at.y);  // buildings farther down cover those behind them

  showSprite(
      u->buildingTexts->getBuildingSprite(buildType_, isNew ? 1 : building["lv"].n() + (busy ? 1 : 0)));
  showWork(busy);
  chosen->show(!isNew && u->popups->building() == id);
  panels_->show(!isMoving_);
  panels_->object().setPosition({at.x, at.y - middleToFoot_, 0});
  if (!isMoving_) panels_->updatePanelInfo(id);
  checkMove();
}

void CtlBuildingAnimation::showSprite(const std::string& name) {
  if (activeChild->sprite().name() == name) return;
  activeChild->setSprite(name);
  // The pictures end below with a square of ground, seen from a corner; the building stands at its middle.
  const Vec2 size = activeChild->sprite().size();
  middleToFoot_ = size.x * 0.28f;
  activeChild->object().setPlace({0, size.y / 2 - middleToFoot_});
  chosen->object().setSize(Vec2{1.3f, 0.73f} * size.x);
}

void CtlBuildingAnimation::showWork(bool busy) {
  buildingAnimation->show(busy);
  falldownAnimation->show(busy);
  Colour tint = busy ? pulse() : Colour{};
  if (checkCollision()) {  // it has no room, or a building in the player's hand overlaps it
    const Colour red = engine::colourNamed("noRoom");
    tint = {red.r, red.g, red.b, tint.a};
  }
  activeChild->setTint(tint);
}

Colour CtlBuildingAnimation::pulse() const {
  const double t = engine::gameClock().seconds();
  const double t1 = 0.5 * std::sin(t + pulsePhases_[0]) + 0.7,
               t2 = std::sin(0.5 * t + pulsePhases_[1]) / 3 + 1,
               t3 = 0.5 * std::sin(2 * t + pulsePhases_[2]) + 0.7,
               ta = std::sin(pulsePhases_[3] + t / 3) / 5 + 0.7;
  const Colour colour{float(pulseColour_.x * t1 * std::abs(std::sin(t)) + 0.01),
                      float(pulseColour_.y * t2 * std::abs(std::cos(t))),
                      float(pulseColour_.z * t3 * std::abs(std::sin(t))), float(ta)};
  return lerp({1, 1, 1, colour.a}, colour, 0.5);  // the picture stays recognisable
}

void CtlBuildingAnimation::pressed(Pointer pointer) {
  isKeptdown_ = true;
  keptdowntime_ = 0;
  dragOffset_ = background->groundCamera->toWorld(pointer.at) - object().position();
  background->pressed(pointer);
  get<engine::Animation>()->restart("Pressed");
  object().call("sound", "Audio/Effects/sel_" + std::string(buildingKind(buildType_)->sound));
}

void CtlBuildingAnimation::clicked(Pointer) {
  if (!background->isPanning() && !isMoving_ && !u->popups->isOpen()) u->popups->openButtons(id);
}

void CtlBuildingAnimation::dragged(Pointer pointer) {
  if (!isMoving_ || background->isPanning()) return background->dragged(pointer);
  const Vec3 at = background->nearest(background->groundCamera->toWorld(pointer.at) - dragOffset_);
  object().setPosition({std::floor(at.x), std::floor(at.y), at.z});
}

void CtlBuildingAnimation::checkMove() {
  if (!isKeptdown_ || isMoving_ || background->isPanning()) return;
  keptdowntime_ += engine::gameClock().frameTime();
  if (keptdowntime_ >= longPress) temp->relocate(*this);
}

}  // namespace game
