#pragma once

#include <string_view>

#include "city/ctl_back_layer.h"
#include "game/hubs.h"

namespace game {

class CtlBuildingAnimation;

// The two buttons under a building for which the player chooses a place: one that he moves, or a new one.
// There is at most one at a time.
class Placement : public GameComponent {
 public:
  SCENE(Object, buildingUIRoot, inHand);
  SCENE(CtlBackLayer, background);
  SCENE(Button, TempYes);
  ACTIONS(confirm, cancel);

  void relocate(CtlBuildingAnimation& building);
  // A new one. It is paid at once; false when it can't be.
  bool build(std::string_view buildType, Vec3 at);

  bool hasRoom() const;  // where the building is now

  void confirm();
  void cancel();

  void eachFrame() override;

 private:
  void begin(CtlBuildingAnimation& building);
  void end();
  void placeButtons();

  Ref<CtlBuildingAnimation> target_;
};

}  // namespace game
