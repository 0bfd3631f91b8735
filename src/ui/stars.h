#pragma once

#include "game/hubs.h"

namespace game {

// A row of stars, of which `count` are lit.
class CtlStars : public GameComponent {
 public:
  SCENE(bool, showsAll);  // unlit stars are grey, instead of hidden
  void setCount(int64_t count);
};

}  // namespace game
