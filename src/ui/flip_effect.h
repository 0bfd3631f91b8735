#pragma once

#include "engine/component.h"

namespace game {

// A card that turns over: it narrows to its edge, shows its other face, and is wide again.
//
//   <panel name="card" component="AnimFlipEffect">
//     <image name="back"/> <image name="front" hidden="true"/>
//   </panel>
//   card->flipToFront();
class AnimFlipEffect : public engine::Component {
 public:
  SCENE(engine::Object, front, back);
  SCENE(float, seconds) = 0.36f;  // that a turn takes
  ACTIONS(flipToFront, flipToBack);

  void flipToFront() { flip(true); }
  void flipToBack() { flip(false); }
  void lay(bool isFront);  // without the animation

  void eachFrame() override;

 private:
  void flip(bool toFront);

  bool toFront_ = false;
  float done_ = 1;  // progress of the turn: 0 begun .. 1 at rest
};

}  // namespace game
