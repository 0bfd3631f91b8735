#include "data/numbers.h"

#include <cmath>
#include <stdexcept>

namespace game {

int64_t wholeOrThrow(double value) {
  const double whole = std::nearbyint(value);
  if (!(whole >= -0x1p63 && whole < 0x1p63)) throw std::out_of_range("a number beyond 64 bits");
  return int64_t(whole);
}

}  // namespace game
