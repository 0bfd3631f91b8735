#pragma once

#include <string>

#include "game/hubs.h"

namespace game {

// The player waits for the server. Whoever sends a command that he must wait for says so here, and the answer
// ends it.
class Wait : public Rules {
 public:
  bool waiting = false;
  double maxWaitTime = 5;  // seconds; after that the command that is out counts as failed

  void frame();

  std::string getQuote() const;  // a saying to pass the time
};

}  // namespace game
