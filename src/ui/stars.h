#pragma once

#include "game/hubs.h"

namespace game {

// A row of stars, of which as many show as something has.
class CtlStars : public GameComponent {
 public:
  SCENE(bool, showsAll);  // the others are grey
  void setCount(int64_t count);
};

}  // namespace game
