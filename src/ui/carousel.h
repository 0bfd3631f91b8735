#pragma once

#include "engine/component.h"

namespace game {

// On a scroll view: shows what it holds piece by piece, down to the last and back again.
//
//   <scroll component="Carousel" height="60"><column name="news" width="100%"/></scroll>
class Carousel : public engine::Component {
 public:
  SCENE(float, cycleTime) = 5;  // seconds that each piece stays
  SCENE(float, speedPS) = 2;    // lengths of the whole way a second; slower near the end

  void eachFrame() override;

 private:
  int items() const;
  void chooseNext(int items);

  int item_ = 0;  // at rest, or aimed at
  int way_ = 1;   // down; -1 up
  bool isMoving_ = false;
  double waited_ = 0;
};

}  // namespace game
