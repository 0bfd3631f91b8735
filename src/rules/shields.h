#pragma once

#include <cstdint>

#include "game/hubs.h"

namespace game {

// Nobody may attack a city behind a shield.
class Shields : public Rules {
 public:
  // Milliseconds, 0 when it has passed: until the shield ends, and until the next may be bought.
  int64_t getShieldCountdown() const { return leftOf("protectUntil"); }
  int64_t getShieldAvaiableCountdown() const { return leftOf("shieldNextAvaiable"); }

 private:
  int64_t leftOf(std::string_view time) const;
};

}  // namespace game
