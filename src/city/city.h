#pragma once

#include <map>
#include <string>

#include "city/ctl_back_layer.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

class CtlBuildingAnimation;

// Sets up what stands in the player's city, a few buildings a frame, and takes down what is gone.
class City : public GameComponent {
 public:
  SCENE(CtlBackLayer, background);

  void eachFrame() override;

  Ref<CtlBuildingAnimation> building(const std::string& id) const;  // empty while it is not set up

 private:
  Ref<CtlBuildingAnimation> initBuilding(const std::string& id, const XSONObject& record);

  std::map<std::string, Ref<CtlBuildingAnimation>> buildings_;  // by their numbers
};

}  // namespace game
