#pragma once

#include <cstdint>

#include "game/hubs.h"

namespace game {

// How many units of one kind: a slider over the room that there is for them, and a field for the number. Each
// follows the other.
class CtlUnitCount : public GameComponent {
 public:
  SCENE(Slider, slider);
  SCENE(InputField, number);
  ACTIONS(takeSlider, takeNumber);

  // The free population, and what one unit takes of it.
  void setRoom(int64_t free, int64_t unit);
  void setUsable(bool yes);

  int64_t amount() const { return amount_; }
  void reset();

  void takeSlider();
  void takeNumber();

 private:
  int64_t most() const { return unit_ > 0 ? free_ / unit_ : 0; }
  void set(int64_t amount);

  int64_t free_ = 0, unit_ = 0, amount_ = 0;
};

}  // namespace game
