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
  // Nowhere when it is empty; without the hand it only knows where that is.
  void point(std::string_view at, bool withHand = true) {
    target = at;
    isPointing_ = withHand;
  }

  // Where it points; nothing while there is nothing to see.
  const std::optional<engine::ScreenPlace>& aim() const { return aim_; }

  bool sees(std::string_view thing) const;  // it could point there now
  void press() const;                       // the target, a button, as the player would

  // Puts a note beside the target, where it covers neither that nor the hand: "above", "right", "left" or
  // "below", if there is room, else where there is some.
  void putBeside(Object& note, std::string_view side = "") const;

 private:
  std::optional<engine::ScreenPlace> look() const;
  Ref<Object> find(std::string_view targets) const;
  std::optional<engine::ScreenPlace> aim_;
  bool isPointing_ = true;
};

}  // namespace game
