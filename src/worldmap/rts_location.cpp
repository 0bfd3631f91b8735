#include "worldmap/rts_location.h"

#include <algorithm>

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/row_of.h"
#include "data/times.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/scene.h"
#include "engine/sprites.h"
#include "engine/text.h"
#include "ui/pictures.h"
#include "worldmap/map_texts.h"

namespace game {
namespace {

// The width of each kind of place; the template is made for the first one.
struct Size {
  std::string_view icon;
  float width;
};
constexpr Size sizes[] = {{"castle", 330}, {"base", 250}, {"tower", 235}, {"mine", 220}};
constexpr float usualWidth = 230;

// Zoom limits, as half the height of the view: up to `near` a place has all its texts and signs, up to
// `middle` all but the bonus, beyond it a flag instead.
constexpr float near = 600, middle = 850;
constexpr float viewAtScale1 = 333;  // half the height of the view at which texts and buttons have scale 1

// Changing texts is slow: only some places change their zoom step in this frame, the others in the next ones.
bool mayChange() {
  constexpr int perFrame = 12;
  static int frame = 0, left = 0;
  if (std::exchange(frame, engine::gameClock().frames()) != engine::gameClock().frames()) left = perFrame;
  return left-- > 0;
}

}  // namespace

COMPONENT(RTSLocation);

Vec2 RTSLocation::positionOnMap(const XSONObject& land) {
  constexpr float unitsOfLand = 3;
  return Vec2{float(land["x"].n()), float(land["y"].n())} * unitsOfLand;
}

void RTSLocation::fill(const XSONObject& place) {
  const auto land = i->battlefields->land(id);
  const Vec2 at = positionOnMap(land);
  const bool isChosen = i->battlefields->chosen.place == id;
  constexpr float front = -10'000;
  object().setLocal({at.x, at.y, isChosen ? front : at.y});  // the nearer covers the farther
  showPicture(land);
  showHolder(place, land, isChosen);

  const float view = mapGround->groundCamera->halfHeight();
  const int wanted = view < near ? 0 : view < middle ? 1 : 2;
  if (zoomStep_ != wanted && (zoomStep_ < 0 || mayChange())) zoomStep_ = wanted;
  const bool isFar = zoomStep_ == 2;
  const float grown = isFar ? 1.5f : 1;
  building->setScale(width_ / sizes[0].width * grown);
  // Texts keep their size on the screen at any zoom.
  constexpr float farViewAtScale1 = 400;
  plate->setScale(view / (isFar ? farViewAtScale1 : viewAtScale1));
  plate->setPlace({0, 45 - width_ * grown / 2});
  battlingUI->setScale(plate->scale());
  battlingUI->setPlace({0, width_ * grown * 0.62f});
  const bool isHeld = i->battlefields->holderOf(place) != Holder::nobody;
  // Scaled to 0 instead of hidden: hiding lays out all places anew, which is too slow while the player zooms.
  words->setScale(isFar ? 0 : 1);
  farFlag->setScale(isFar && isHeld ? 1 : 0);
  auto& sign = bonusIcon->object();
  const bool hasSign = zoomStep_ == 0;
  sign.setScale(hasSign ? 1 : 0);
  // The sign keeps its room also at scale 0.
  const float room = sign.size().x + float(sign.parent()->box().spacing);
  bonusInfo->object().setPlace({hasSign ? 0 : -room / 2, 0});
  occupiedTime->show(isChosen && isHeld);
}

void RTSLocation::showPicture(const XSONObject& land) {
  const auto icon = land["icon"].str();
  if (width_ > 0 && cityIcon->sprite().name() == icon) return;
  cityIcon->setSprite(getSprite(icon));
  const auto size = std::ranges::find(sizes, icon, &Size::icon);
  width_ = size == std::end(sizes) ? usualWidth : size->width;
}

// A place that nobody holds has the flag of its nation, or a white one.
void RTSLocation::showHolder(const XSONObject& place, const XSONObject& land, bool isChosen) {
  const auto holder = i->battlefields->holderOf(place);
  const auto battles = place["battleKeys"], owner = place["ownerInfo"];
  const bool isFought = battles.exists() && battles.Count() > 0;
  battlingUI->show(isFought);
  shieldedUI->show(!isFought && place["cityType"].str("normal") == "rally");

  dome->setTint(ring(place, holder));
  bonusInfo->setText(getPlaceName(id));
  bonusIcon->setSprite(getBonusPicture(place["buffType"].str("")));
  const auto nation = holder == Holder::nobody ? land["co"].str("") : owner["nation"].str();
  for (const auto& flag : {nationIcon, farNationIcon})
    flag->setSprite(getSprite(nation.empty() ? "zev" : nation));
  constexpr std::pair<Holder, const char*> plates[] = {{Holder::nobody, "plateOther"},
                                                       {Holder::player, "plateOwn"},
                                                       {Holder::fellow, "plateFellow"},
                                                       {Holder::other, "plateOther"}};
  const auto colour = engine::colourNamed(rowOf(plates, holder));
  banner->get<Image>()->setTint(colour);
  farFlag->get<Image>()->setTint(colour);
  if (holder == Holder::nobody) return occuName->setText(text("NotOccupied"));
  occuName->setText(engine::literal(owner["username"].str()));
  if (isChosen)
    occupiedTime->setText(
        text("OccupiedFor", {getCountdownText(i->d->serverTime - owner["occupiedSince"].n())}));
}

// The colour of the holder takes precedence over that of a battle.
Colour RTSLocation::ring(const XSONObject& place, Holder holder) const {
  constexpr std::pair<Holder, const char*> colours[] = {
      {Holder::player, "domeOwn"}, {Holder::fellow, "domeFellow"}, {Holder::other, "domeOther"}};
  if (holder != Holder::nobody) return engine::colourNamed(rowOf(colours, holder));
  const auto battles = place["battleKeys"];
  if (!battles.exists() || battles.Count() == 0) return {1, 1, 1, 0};
  if (isFighting(battles, i->d->uuid)) return engine::colourNamed("domeBattle");
  if (i->battlefields->broSection(id).exists())
    for (const auto& member : i->d->db["brotherhood"]["members"].keys())
      if (isFighting(battles, member)) return engine::colourNamed("domeFellow");
  return engine::colourNamed("domeOther");
}

// The key of a battle names both sides: "attacker:defender".
bool RTSLocation::isFighting(const XSONObject& battles, std::string_view uuid) const {
  return std::ranges::any_of(battles.keys(), [&](const auto& key) { return key.find(uuid) != key.npos; });
}

void RTSLocation::clicked(Pointer) {
  if (mapGround->isPanning()) return;
  i->battlefields->chosen.place = id;
  i->battlefields->chosen.channel = "normal";  // a channel leads to one place only
  // Moves the map until the ring of buttons around the place fits on the screen.
  constexpr Vec2 ring{200, 290};
  mapGround->bringInSight(object().position(), ring * (mapGround->groundCamera->halfHeight() / viewAtScale1));
}

}  // namespace game
