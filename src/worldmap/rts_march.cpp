#include "worldmap/rts_march.h"

#include "data/database.h"
#include "data/row_of.h"
#include "data/unit_types.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "engine/scene.h"
#include "texts/unit_texts.h"
#include "worldmap/battlefields.h"
#include "worldmap/rts_location.h"

namespace game {
namespace {

constexpr float apart = 38;  // distance between the dots at scale 1
constexpr float viewAtScale1 = 440, nearestView = 375;
constexpr int dotsBehindUnit = 2, dotsAheadOfUnit = 3;

// Ways lie to the right of their direction, so that two armies that meet don't hide each other.
Vec2 aside(Vec2 way) {
  constexpr float gap = 36;
  return Vec2{way.y, -way.x} * (way.x == 0 ? gap / 2 : gap);
}

}  // namespace

COMPONENT(RTSMarch);

void RTSMarch::fill(const Marches::March& march) {
  // A member may leave the brotherhood during the march.
  if (length_ == 0 || whose_ != march.whose) begin(march);
  const auto lasts = std::max<int64_t>(1, march.end - march.start);
  done_ = float(std::clamp(double(i->d->serverTime - march.start) / double(lasts), 0.0, 1.0)) * length_;
  const float scale = mapCamera->halfHeight() / viewAtScale1;
  unit->setPlace(from_ + way_ * done_);
  unit->setScale(scale);
  placeSteps(scale, march.whose != Marches::Whose::other);
}

void RTSMarch::begin(const Marches::March& march) {
  whose_ = march.whose;
  const Vec2 from = RTSLocation::positionOnMap(i->battlefields->land(march.from)),
             to = RTSLocation::positionOnMap(i->battlefields->land(march.to));
  length_ = std::max(1.0f, (to - from).length());
  way_ = (to - from) * (1 / length_);
  from_ = from + aside(way_);

  constexpr std::pair<Marches::Whose, const char*> colours[] = {{Marches::Whose::player, "marchOwn"},
                                                                {Marches::Whose::fellow, "marchFellow"},
                                                                {Marches::Whose::other, "marchOther"}};
  const auto colour = engine::colourNamed(rowOf(colours, march.whose));
  foot->setTint(colour);
  const auto leader = i->marches->leaderOf(march.record);
  if (const auto type = unitTypeNamed(leader.unitType))
    unitIcon->setSprite(u->unitTexts->getUnitImageByTypePhase(*type, leader.unitPhase));
  if (way_.x < 0) unitIcon->object().setTurn({0, 180, 0});  // the unit faces its target

  constexpr float closest = apart * nearestView / viewAtScale1;
  const int count =
      march.whose == Marches::Whose::other ? dotsBehindUnit + dotsAheadOfUnit : int(length_ / closest) + 1;
  for (const auto& dot : steps->children()) dot->remove();
  for (int k = 0; k < count; ++k) engine::make("RTS/MarchStep", *steps)->get<Image>()->setTint(colour);
}

// The dots are large ahead of the unit, and shrink behind it.
void RTSMarch::placeSteps(float scale, bool isWhole) {
  constexpr double pace = 22;  // units a second at scale 1
  const float step = apart * scale;
  const float run = float(std::fmod(engine::gameClock().seconds() * pace, apart)) * scale;
  const float first = isWhole ? run : done_ - float(dotsBehindUnit) * step + run;
  int k = 0;
  for (const auto& dot : steps->below()) {
    const float at = first + float(k++) * step, ahead = (at - done_) / step;
    constexpr float besideUnit = 1.1f, smallest = 0.35f, nextBehind = 0.75f, shrinks = 0.06f;
    const bool shows = at >= 0 && at <= length_ && std::abs(ahead) > besideUnit;
    const float size = ahead > 0 ? 1 : std::max(smallest, nextBehind + ahead * shrinks);
    dot->setScale(shows ? size * scale : 0);
    dot->setPlace(from_ + way_ * at);
  }
}

}  // namespace game
