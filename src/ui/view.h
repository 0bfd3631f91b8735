#pragma once

#include "game/hubs.h"

namespace game {

// What is on show: the city, or the world map. One gives way to the other a layer a frame, the map's ground
// first and last, so that the screen is never empty. Who changes his mind meanwhile gets his last wish after
// it.
class View : public GameModule {
 public:
  void enter() { wantsMap_ = true; }  // what it shows is chosen and there: `i->battlefields->enter(uaid)`
  void leave() { wantsMap_ = false; }

  bool isMap() const { return isMap_; }  // or on its way there
  bool isChanging() const { return step_ > 0; }

  void frame();

 private:
  bool wantsMap_ = false, isMap_ = false;
  size_t step_ = 0;  // of the change that is under way; 0 for none
};

}  // namespace game
