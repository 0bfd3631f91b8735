#pragma once

#include <cstdint>

namespace game {

// What this level of a blessing costs its brotherhood: money or material, and time sand.
struct BlessingPrice {
  int64_t goods, timeSand;
};
constexpr BlessingPrice blessingPrice(int64_t level) {
  const auto cube = level * level * level;
  return {12'500 * cube, 1250 * cube};
}

}  // namespace game
