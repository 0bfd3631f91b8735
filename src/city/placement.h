#pragma once

#include <string_view>

#include "city/ctl_back_layer.h"
#include "game/hubs.h"

namespace game {

class CtlBuildingAnimation;

// The two buttons under a building that the player is placing: a new one, or one that is being moved. Only
// one can be placed at a time.
class Placement : public GameComponent {
 public:
  SCENE(Object, buildingUIRoot, inHand);
  SCENE(CtlBackLayer, background);
  SCENE(Button, TempYes);
  ACTIONS(confirm, cancel);

  void relocate(CtlBuildingAnimation& building);
  // Starts to place a new building, which is paid at once. Returns false when it can't be bought.
  bool build(std::string_view buildType, Vec3 at);

  bool hasRoom() const;  // whether the building fits where it is now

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
