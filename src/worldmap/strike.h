#pragma once

#include <string_view>

#include "game/hubs.h"

namespace game {

// The animation of a special weapon that strikes a place: an aircraft comes in from the opposite corner of
// the screen, drops its missile and flies off; the screen shakes when the missile hits. At the end, or when
// it is hidden before, the object undoes its effects and removes itself.
//
//   make("RTS/RTSSkill", *overlay)->get<Strike>()->begin(place, "nuke3");
class Strike : public GameComponent {
 public:
  SCENE(Object, flighter, missile);
  SCENE(Image, flighterImage, missileImage, alert);
  SCENE(engine::Camera, mapCamera);

  void begin(Vec3 target, std::string_view weaponID);

  void eachFrame() override;
  void lateFrame() override { shake(hit_ && sinceHit_ < shakeSeconds && weapon_->shakes); }
  void hidden() override;

 private:
  struct Weapon {
    std::string_view kind, aircraft, explosion;
    bool shakes = true, slows = false;
  };
  static const Weapon weapons[];
  static constexpr double shakeSeconds = 3;

  void fly(double passed);
  void flyMissile();
  void hit();
  void flashScreen(double passed);
  void shake(bool yes);
  Vec2 onCurve(double part) const;

  const Weapon* weapon_ = nullptr;
  Vec2 start_, bend_, target_, direction_;  // of the aircraft's way
  double time_ = 0, lean_ = 0, sinceHit_ = 0, unseenFor_ = 0;
  Vec2 launchedAt_;
  bool launched_ = false, hit_ = false, isSlow_ = false;
  Ref<Object> explosion_;
  Vec3 shakeOffset_;
};

}  // namespace game
