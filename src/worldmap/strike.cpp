#include "worldmap/strike.h"

#include <numbers>

#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "engine/particles.h"
#include "engine/random.h"
#include "engine/scene.h"

namespace game {
namespace {

// The first line is in seconds, the second in parts of the curve.
constexpr double curveLasts = 2.5, missileFlies = 1.8, outOfSight = 2;
constexpr double launchAt = 0.55, straightFrom = 0.75;

float degrees(Vec2 way) { return float(std::atan2(way.y, way.x) * 180 / std::numbers::pi); }

// A random bend of the flight, never so small that it looks straight.
float bend() {
  constexpr double least = 0.2;
  const double drawn = engine::chance().between(-1, 1);
  return float(drawn >= 0 ? std::max(drawn, least) : std::min(drawn, -least));
}

}  // namespace

COMPONENT(Strike);

// Several explosions around the place, one after the other.
class AnimExplosion : public GameComponent {
 public:
  SCENE(Object, aoeList);
  SCENE(float, maxRadius) = 90;  // units
  SCENE(float, maxGap) = 0.25;   // seconds

  void eachFrame() override {
    const auto& blasts = aoeList->below();
    if (next_ >= blasts.size() || (gap_ -= engine::gameClock().frameTime()) > 0) return;
    const auto aside = [&] { return float(engine::chance().between(-maxRadius, maxRadius)); };
    const float x = aside(), y = aside() / 2;  // flattened, as the map is seen at an angle
    blasts[next_]->setPlace({x, y});
    blasts[next_++]->show();
    gap_ = engine::chance().between(maxGap / 3, maxGap);
  }

 private:
  size_t next_ = 0;
  double gap_ = 0;
};
COMPONENT(AnimExplosion);

const Strike::Weapon Strike::weapons[] = {{"bomb", "Monoplane", "NormalBomb"},
                                          {"bigBomb", "Helicopter", "BombAOE"},
                                          {"bio", "FighterX", "greenAura", false},
                                          {"nuke", "StealthBomber", "Nuke", true, true}};

void Strike::begin(Vec3 target, std::string_view weaponID) {
  const auto found = std::ranges::find_if(
      weapons, [&](const Weapon& one) { return weaponID.find(one.kind) != weaponID.npos; });
  if (found == std::end(weapons))
    throw std::invalid_argument("no weapon strikes like " + std::string(weaponID));
  weapon_ = found;
  target_ = {target.x, target.y};

  constexpr float beyond = 0.1f;  // of the screen
  const Vec2 screen = engine::screenSize();
  const Vec3 seen = mapCamera->toScreen(target);
  const Vec3 corner{seen.x >= screen.x / 2 ? -beyond * screen.x : (1 + beyond) * screen.x,
                    seen.y >= screen.y / 2 ? -beyond * screen.y : (1 + beyond) * screen.y, 0};
  const Vec3 from = mapCamera->toWorld(corner);
  start_ = {from.x, from.y};
  const Vec2 view = mapCamera->seen();
  const float across = bend(), up = bend();
  bend_ = start_ + (target_ - start_) * 0.5f + Vec2{across * view.x, up * view.y};

  flighterImage->setSprite(weapon_->aircraft);
  missileImage->setSprite("missile" + std::to_string(engine::chance().whole(1, 7)));
  alert->setTint(weapon_->shakes ? Colour{1, 0, 0, 0} : Colour{0, 1, 0, 0});
  object().show();
}

Vec2 Strike::onCurve(double part) const {
  const auto t = float(part), rest = 1 - t;
  return start_ * (rest * rest * rest) + bend_ * (3 * rest * rest * t) +
         target_ * (3 * rest * t * t + t * t * t);
}

void Strike::eachFrame() {
  if (!weapon_) return;
  const double passed = engine::gameClock().frameTime();
  time_ += passed;
  fly(passed);
  flyMissile();
  flashScreen(passed);
  const bool burns = explosion_ && explosion_->get<engine::Particles>()->alive();
  if (!flighter->isOn() && hit_ && !burns && sinceHit_ >= shakeSeconds) object().remove();
}

// The aircraft leans into the curve and out of it again, then flies straight on until it has been out of
// sight for a while.
void Strike::fly(double passed) {
  if (!flighter->isOn()) return;
  constexpr double mostLean = 45;
  const double part = time_ / curveLasts;
  if (part < straightFrom) {
    constexpr double ahead = 0.01;
    const Vec2 at = onCurve(part);
    direction_ = onCurve(part + ahead) - at;
    flighter->setPlace(at);
    const double leans = part <= 0.5 ? part : 1 - part;
    const Vec2 whole = target_ - start_, side = bend_ - start_;
    lean_ = (whole.x * side.y - whole.y * side.x > 0 ? -1 : 1) * mostLean * 2 * leans;
  } else {
    constexpr float pace = 390;  // units of the screen a second
    const float step = pace * mapCamera->halfHeight() / engine::Camera::oneToOne * float(passed);
    flighter->setPlace(flighter->place() + direction_ * (step / std::max(0.001f, direction_.length())));
    lean_ *= std::max(0.0, 1 - 2 * passed);
    constexpr float margin = 0.3f;  // of the screen
    const Vec3 seen = mapCamera->toView(flighter->position());
    const auto isOut = [&](float where) { return where < -margin || where > 1 + margin; };
    unseenFor_ = isOut(seen.x) || isOut(seen.y) ? unseenFor_ + passed : 0;
    if (unseenFor_ >= outOfSight) return flighter->hide();
  }
  flighter->setTurn({float(lean_), 0, degrees(direction_)});
}

void Strike::flyMissile() {
  const double since = time_ - launchAt * curveLasts;
  if (since < 0 || hit_) return;
  if (!std::exchange(launched_, true)) {
    launchedAt_ = flighter->place();
    missile->setTurn({0, 0, degrees(target_ - launchedAt_)});
    missile->show();
  }
  missile->setPlace(launchedAt_ + (target_ - launchedAt_) * float(std::min(1.0, since / missileFlies)));
  if (since >= missileFlies) hit();
}

void Strike::hit() {
  hit_ = true;
  missile->hide();
  explosion_ = make("RTS/Particles/" + std::string(weapon_->explosion), object());
  explosion_->setPlace(target_);
  explosion_->show();
}

// Flashes the screen red or green, and slows down time after a nuke.
void Strike::flashScreen(double passed) {
  if (hit_) sinceHit_ += passed;
  const bool warns = sinceHit_ < shakeSeconds;
  alert->show(warns);
  constexpr float strongest = 0.35f;
  auto colour = alert->tint();
  colour.a = strongest * float(std::abs(std::sin(time_)));
  alert->setTint(colour);
  const Vec2 view = mapCamera->seen();
  alert->object().setPosition(mapCamera->object().position());
  alert->object().setScale({view.x * 1.1f, view.y * 1.1f, 1});

  constexpr double slowFrom = 1, slowUntil = 4, slow = 0.3;
  const bool slows = weapon_->slows && hit_ && sinceHit_ >= slowFrom && sinceHit_ < slowUntil;
  if (std::exchange(isSlow_, slows) != slows) engine::gameClock().setScale(slows ? slow : 1);
}

// Shakes the camera around its own position.
void Strike::shake(bool yes) {
  constexpr float size = 14, pace = 10;
  const auto s = float(engine::gameClock().realSeconds()) * pace;
  const Vec3 now = yes ? Vec3{engine::noise(s, 0) - 0.5f, engine::noise(0, s) - 0.5f, 0} * size : Vec3();
  auto& eye = mapCamera->object();
  if (!(now == shakeOffset_)) eye.setPosition(eye.position() + now - shakeOffset_);
  shakeOffset_ = now;
}

void Strike::hidden() {
  shake(false);
  if (std::exchange(isSlow_, false)) engine::gameClock().setScale(1);
  object().remove();
}

}  // namespace game
