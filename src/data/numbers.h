#pragma once

#include <cstdint>

namespace game {

// The nearest whole number; halves go to the even one. Throws `std::out_of_range` beyond 64 bits.
int64_t wholeOrThrow(double value);

}  // namespace game
