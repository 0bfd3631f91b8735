#pragma once

#include <cstdint>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Nobody may attack a city behind a shield.
class Shields : public GameModule {
 public:
  Shields();

  // Buys a shield with time sand. The server says when it ends.
  void addShieldTime(int64_t hours);
  int64_t getCooldownHours() const;  // from a purchase until the next one is possible

  // Milliseconds, 0 when it has passed: until the shield ends, and until the next may be bought.
  int64_t getShieldCountdown() const { return leftOf("protectUntil"); }
  int64_t getShieldAvaiableCountdown() const { return leftOf("shieldNextAvaiable"); }

 private:
  void protectStartCallback(BSONObject answer);
  int64_t leftOf(std::string_view time) const;
};

}  // namespace game
