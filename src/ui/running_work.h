#pragma once

#include <cstdint>

#include "engine/component.h"

namespace game {

// A countdown for running work, and a button that finishes it at once for gems. Both are hidden when no time
// is left, the button also without a price.
//
//   <use template="RunningWork" name="upgrade" finish="finishUpgrade"/>
//   upgrade->set(until - i->d->serverTime, price);
class RunningWork : public engine::Component {
 public:
  SCENE(engine::Text, countdown);
  SCENE(engine::Object, finish);
  SCENE(class Amount, price);

  void set(int64_t left, int64_t gems);  // `left`: milliseconds
};

}  // namespace game
