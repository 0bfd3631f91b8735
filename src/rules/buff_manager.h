#pragma once

#include <cstdint>

#include "game/hubs.h"

namespace game {

// All bonuses of the player: of his buildings, his nation, his brotherhood, the council and the thrones.
class BuffManager : public Rules {
 public:
  // How much more than its table says a kind of building produces: 0.25 is a quarter.
  float getBankBuffTotal() const { return 0; }
  float getFactoryBuffTotal() const { return 0; }
  float getPalaceBuffTotal() const { return 0; }
  float getEvolutionLabBuffTotal() const { return 0; }

  // The time that printing takes, and how much more it yields.
  float getAlchemyTimeFactor() const { return 1; }
  float getAlchemyBroBonus() const { return 0; }

  // How often a building's production fell due between two times (milliseconds), bonuses included.
  int64_t getMoneyProduced(int64_t from, int64_t to) const { return (to - from) / 60'000; }
  int64_t getMaterialProduced(int64_t from, int64_t to) const { return (to - from) / 60'000; }
  int64_t getCivilizationResProduced(int64_t from, int64_t to) const { return (to - from) / 60'000; }
  int64_t getTimeSandProduced(int64_t from, int64_t to) const { return (to - from) / 1000; }
};

}  // namespace game
