#pragma once

#include <cstdint>

#include "game/hubs.h"

namespace game {

// Keeps `Database::serverTime`, the time that the whole game uses: the answers to heartbeats set it, and
// between them the machine's clock moves it on.
class ServerClock : public GameModule {
 public:
  // Sets the time that an answer has brought. If the machine's clock is too fast, everything in the city
  // finishes early. So when many answers in a row find the time ahead, the game stops with an error, unless
  // the setting "checkTime" is 0.
  void set(int64_t serverTime);
  void frame();

  // A heartbeat leaves: answers from now on know the time after the machine's last sleep.
  void heartbeatLeaves() { wokeAt_ = 0; }

 private:
  int64_t lastFrame_ = 0;  // server time at the last frame
  int64_t wokeAt_ = 0;     // time after a sleep: until a heartbeat leaves, no answer sets an earlier one
  int errorTimes_ = 0;     // answers in a row that found the clock ahead
};

}  // namespace game
