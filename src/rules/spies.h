#pragma once

#include <cstdint>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The spies of the dark suite. They are ready as soon as they are paid; all of them march together, none
// returns, and some hours later their haul is there. The player's own report of what he is worth, real and
// faked, is kept here too.
class Spies : public GameModule {
 public:
  int64_t getMaxSpyNumber() const;
  int64_t getCurrentSpyNumber() const;

  struct Cost {
    int64_t material = 0, timeSand = 0;
    int64_t freePlaces = 0;
    bool materialCheck = false, timeSandCheck = false, placesCheck = false;
    bool isPossible() const { return materialCheck && timeSandCheck && placesCheck; }
  };
  Cost getTrainCost(int64_t spies) const;
  bool train(int64_t spies);  // false when the player cannot

  static constexpr int64_t marchSeconds = 4 * 3600;  // without a bonus
  bool isMarching() const;
  bool canMarch() const;
  int64_t getMarchCountdownTime() const;  // milliseconds; 0 while none marches
  bool march();

  void frame();                // a march that is over is paid
  XSONObject reports() const;  // only he has them: his other devices hear of them with the buildings

  // Before a heartbeat leaves.
  void updateLocalInfo();

 private:
  XSONObject suite() const;  // its record; no node before it is built
  XSONObject row() const;    // what its level gives
  void bringHome(XSONObject suite);
};

}  // namespace game
