#pragma once

#include "engine/component.h"

namespace game {

// Scrolls the view it is on from item to item, down to the last one and back up, without end.
//
//   <scroll component="Carousel" height="60"><column name="news" width="100%"/></scroll>
class Carousel : public engine::Component {
 public:
  SCENE(float, cycleTime) = 5;  // seconds to stay at each item
  SCENE(float, speedPS) = 2;    // scroll ranges per second, at most; it slows down near the target

  void eachFrame() override;

 private:
  int items() const;
  void chooseNext(int items);

  int item_ = 0;       // the one at rest, or being scrolled to
  int direction_ = 1;  // 1 down, -1 up
  bool isMoving_ = false;
  double waited_ = 0;
};

}  // namespace game
