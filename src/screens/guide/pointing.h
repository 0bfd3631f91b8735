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
// A star in the target stands for the first on show: "quests/*/claim" is the button of the first row.
class Pointing : public GameComponent {
 public:
  SCENE(std::string, target);
  SCENE(Object, marks, sheer, frame, circle, hand);

  void eachFrame() override;
  void point(std::string_view at) { target = at; }  // nowhere when it is empty

  // Where it points; nothing while there is nothing to see.
  const std::optional<engine::ScreenPlace>& aim() const { return aim_; }

  // Puts a note beside the target, where it covers neither that nor the hand.
  void putBeside(Object& note) const;

 private:
  std::optional<engine::ScreenPlace> look() const;
  std::optional<engine::ScreenPlace> aim_;
};

}  // namespace game
