#pragma once

#include "game/hubs.h"

namespace game {

// Switches between the city and the world map, one layer per frame. The map's ground is shown first and
// hidden last, so that the screen is never empty. A change of mind takes effect after the running switch.
class View : public GameModule {
 public:
  void enter() { wantsMap_ = true; }  // use `i->battlefields->enter(uaid)`, which loads the map first
  void leave() { wantsMap_ = false; }

  bool isMap() const { return isMap_; }  // also while switching to it
  bool isChanging() const { return step_ > 0; }

  void frame();

 private:
  bool wantsMap_ = false, isMap_ = false;
  size_t step_ = 0;  // of the running switch; 0 for none
};

}  // namespace game
