#pragma once

#include <cstdint>
#include <string_view>

#include "game/hubs.h"

namespace game {

class CtlBuildingAnimation;

// The two buttons under a building for which the player chooses a place: one that he moves, or a new one.
// There is at most one at a time.
class Placement : public GameComponent {
 public:
  SCENE(Object, buildingUIRoot);
  ACTIONS(confirm, cancel);

  void relocate(CtlBuildingAnimation& building);
  // A new one, for which he has paid.
  void build(std::string_view buildType, int64_t buildPrice, Vec3 at);

  void confirm();
  void cancel();

  void eachFrame() override;

 private:
  void begin(CtlBuildingAnimation& building, int64_t buildPrice);
  void end();

  Ref<CtlBuildingAnimation> target_;
  int64_t buildPrice_ = 0;  // comes back when he thinks better of it
};

}  // namespace game
