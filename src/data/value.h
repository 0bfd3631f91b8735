#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <string>

namespace game {

// A whole 64-bit number of a value tree. Arithmetic with whole numbers stays in 64 bits and wraps; with a float it
// gives an unrounded float.
class Value {
 public:
  constexpr explicit Value(int64_t value) : val(value) {}
  constexpr operator int64_t() const { return val; }
  std::string ToString() const { return std::to_string(val); }

  const int64_t val;
};

}  // namespace game
