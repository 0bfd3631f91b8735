#pragma once

#include <cstdint>

#include "game/hubs.h"

namespace game {

// What attacks on other players cost, and how it comes back.
class Stamina : public GameModule {
 public:
  int64_t getStaminaMax() const;
  void incStamina(int64_t add);
};

}  // namespace game
