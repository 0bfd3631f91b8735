#pragma once

#include <array>

#include "engine/component.h"

namespace game {

// Lets chosen channels of its picture's colour swing, so that the picture is noticed; when that ends, the
// colour is as before.
//
//   <image sprite="alert" component="AnimColorSin" allowAnim="true" allowAnimA="true"/>
class AnimColorSin : public engine::Component {
 public:
  SCENE(bool, allowAnim);
  SCENE(bool, allowAnimR, allowAnimG, allowAnimB, allowAnimA);

  void shown() override;
  void eachFrame() override;

 private:
  engine::Colour start_;
  std::array<double, 4> phases_{};  // radians
  bool swings_ = false;
};

}  // namespace game
