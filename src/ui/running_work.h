#pragma once

#include <cstdint>

#include "engine/component.h"

namespace game {

// How long something still runs, and the button that finishes it at once for gems. All of it is gone while
// nothing runs, the button also while there is no price.
//
//   <use template="RunningWork" name="upgrade" finish="finishUpgrade"/>
//   upgrade->set(until - i->d->serverTime, price);
class RunningWork : public engine::Component {
 public:
  SCENE(engine::Text, countdown);
  SCENE(engine::Object, finish);
  SCENE(class Amount, price);

  void set(int64_t left, int64_t gems);  // milliseconds
};

}  // namespace game
