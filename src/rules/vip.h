#pragma once

#include <cstdint>

#include "game/hubs.h"

namespace game {

// The player's VIP points, and the level from 1 to 10 that they give.
class Vip : public Rules {
 public:
  Vip();

  int64_t getVIPPoints() const;
  int getVIPLevel() const { return getVIPLevelByPoints(getVIPPoints()); }
  int getVIPLevelByPoints(int64_t points) const;
  float getVIPProcess() const;  // from this level to the next

 private:
  static constexpr int highest = 10;
  int64_t pointsOf(int level) const;
};

}  // namespace game
