#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/camera.h"
#include "game/hubs.h"

namespace game {

// A hand that points at what the player should tap, on a screen or in the city, and follows it. It is hidden
// while its target is; a tap reaches the target itself.
//
//   <use template="Pointing" target="popupShopBuilding/shopCamp/btnBuild"/>
//
// A star in `target` stands for any visible child: "quests/*/claim" is the first of the rows' buttons that
// can be tapped. Of several targets, separated by blanks, the first usable one is taken.
class Pointing : public GameComponent {
 public:
  SCENE(std::string, target);
  SCENE(Object, marks, sheer, frame, circle, hand);

  void eachFrame() override;
  // Points at another target, or nowhere if `at` is empty. Without the hand, only a frame marks the target.
  void point(std::string_view at, bool withHand = true);

  // The place of the target; nothing while a finger could not reach it.
  const std::optional<engine::ScreenPlace>& aim() const { return aim_; }

  bool isAt(Vec3 screen) const;
  bool sees(std::string_view thing) const { return find(thing).has_value(); }  // true if it can point there
  void press() const;                                                          // clicks the target, a button
  bool canPress() const;

  // Puts a note beside the target, where it covers neither the target, the hand nor `keptFree`, and as little
  // as possible of anything else that can be tapped.
  void putBeside(Object& note, const Ref<Object>& keptFree = {}) const;

 private:
  struct Found {
    Ref<Object> object;
    Vec2 finger;  // a point of it that can be tapped
  };
  void look();
  std::optional<Found> find(std::string_view targets) const;
  std::optional<Found> follow(const Object& from, std::string_view path) const;
  const Object& layer() const;
  bool isAtPart() const;  // the target does not fill the whole screen
  engine::ScreenPlace handPlace() const;

  std::optional<engine::ScreenPlace> aim_;
  Vec2 finger_;
  bool withHand_ = true;
};

}  // namespace game
