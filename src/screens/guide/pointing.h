#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/camera.h"
#include "game/hubs.h"

namespace game {

// A hand that shows the player where to tap: on something of the screen or of the city, wherever that stands
// now. It hides while its target does, and the player presses the real thing.
//
//   <use template="Pointing" target="popupShopBuilding/shopCamp/btnBuild"/>
//
// A star in the target stands for the first on show: "quests/*/claim" is the button of the first row. Of
// several targets it takes the first that can be used.
class Pointing : public GameComponent {
 public:
  SCENE(std::string, target);
  SCENE(Object, marks, sheer, frame, circle, hand);

  void eachFrame() override;
  // Nowhere when it is empty; without the hand there is only a frame around the thing.
  void point(std::string_view at, bool withHand = true);

  // Where it points; nothing while there is nothing that a finger could reach.
  const std::optional<engine::ScreenPlace>& aim() const { return aim_; }

  bool isAt(Vec3 screen) const;
  bool sees(std::string_view thing) const { return find(thing).has_value(); }  // it could point there now
  void press() const;  // the target, a button, as the player would
  bool canPress() const;

  // Puts a note beside the target, where it covers neither that, the hand nor what else it shall spare, and
  // as little as may be of all that can be touched there.
  void putBeside(Object& note, const Ref<Object>& spared = {}) const;

 private:
  struct Found {
    Ref<Object> object;
    Vec2 finger;  // where one finds it
  };
  void look();
  std::optional<Found> find(std::string_view targets) const;
  std::optional<Found> follow(const Object& from, std::string_view path) const;
  const Object& layer() const;
  bool isAtPart() const;  // of a screen, not at all of it
  engine::ScreenPlace handPlace() const;

  std::optional<engine::ScreenPlace> aim_;
  Vec2 finger_;
  bool isPointing_ = true;
};

}  // namespace game
