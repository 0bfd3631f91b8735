#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

namespace game {

// Rounds to the nearest whole number, halves to the even one, and clamps to the range of `To`. NaN gives 0.
template <std::integral To = int64_t>
To rounded(std::floating_point auto value) {
  using Ends = std::numeric_limits<To>;
  if (std::isnan(value)) return 0;
  const double whole = std::nearbyint(double(value));
  if (whole >= double(Ends::max())) return Ends::max();
  return whole <= double(Ends::min()) ? Ends::min() : To(whole);
}

// The same, but rounds towards 0.
template <std::integral To = int64_t>
To truncated(std::floating_point auto value) {
  return rounded<To>(std::trunc(double(value)));
}

// Clamps a whole number to the range of a narrower type.
template <std::integral To>
constexpr To limited(int64_t value) {
  using Ends = std::numeric_limits<To>;
  return To(std::clamp(value, int64_t(Ends::min()), int64_t(Ends::max())));
}

// Sum and product that saturate at the ends of 64 bits instead of overflowing.
constexpr int64_t added(int64_t a, int64_t b) {
  int64_t sum = 0;
  return !__builtin_add_overflow(a, b, &sum) ? sum : b > 0 ? INT64_MAX : INT64_MIN;
}
constexpr int64_t multiplied(int64_t a, int64_t b) {
  int64_t product = 0;
  return !__builtin_mul_overflow(a, b, &product) ? product : (a > 0) == (b > 0) ? INT64_MAX : INT64_MIN;
}

// Rounds halves to the even number. Throws `std::out_of_range` beyond 64 bits.
int64_t roundedOrThrow(double value);

// The number after `word`: 12 for "scroll" and "scroll12"; 0 for a name of any other form.
int64_t numberAfter(std::string_view word, std::string_view name);

std::string getNumberText(int64_t number);           // 1,234,567
std::string getAmbiguousNumberText(int64_t number);  // shows only its magnitude: 1?,???

}  // namespace game
