#pragma once

#include <array>

#include "engine/component.h"

namespace game {

// Draws attention to its image by letting the chosen colour channels swing. When `allowAnim` ends, the image
// gets its original colour back.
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
