#pragma once

#include <cstdint>

#include "game/hubs.h"

namespace game {

// All bonuses of the player: of his buildings, his nation, his brotherhood, the council and the thrones.
class BuffManager : public Rules {
 public:
  // How often a building's production fell due between two times (milliseconds), bonuses included.
  int64_t getMoneyProduced(int64_t from, int64_t to) const { return (to - from) / 60'000; }
  int64_t getMaterialProduced(int64_t from, int64_t to) const { return (to - from) / 60'000; }
  int64_t getCivilizationResProduced(int64_t from, int64_t to) const { return (to - from) / 60'000; }
  int64_t getTimeSandProduced(int64_t from, int64_t to) const { return (to - from) / 1000; }
};

}  // namespace game
