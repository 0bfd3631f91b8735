#pragma once

#include <cstdint>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The spies of the building "BlackSuite". They are trained at once and march all together; none returns, and
// some hours later the player gets their loot. The module also updates the player's intelligence report,
// which has real and faked figures.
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
  bool train(int64_t spies);  // false when that isn't possible

  static constexpr int64_t marchSeconds = 4 * 3600;  // without a bonus
  bool isMarching() const;
  bool canMarch() const;
  int64_t getMarchCountdownTime() const;  // milliseconds; 0 while none marches
  bool march();

  void frame();                // pays the loot of a march that is over
  XSONObject reports() const;  // only the client has them; sent with the buildings, for other devices

  // Updates the intelligence report; call before each heartbeat.
  void updateLocalInfo();

 private:
  XSONObject suite() const;  // the building's record; no node when there is none
  XSONObject row() const;    // what the building's level gives
  void bringLoot(XSONObject suite);
};

}  // namespace game
