#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

namespace game {

// The nearest whole number; halves go to the even one. Beyond the type's ends it is the end, and not-a-number
// is 0.
template <std::integral To = int64_t>
To rounded(std::floating_point auto value) {
  using Ends = std::numeric_limits<To>;
  if (std::isnan(value)) return 0;
  const double whole = std::nearbyint(double(value));
  if (whole >= double(Ends::max())) return Ends::max();
  return whole <= double(Ends::min()) ? Ends::min() : To(whole);
}

// The same with the fraction dropped.
template <std::integral To = int64_t>
To truncated(std::floating_point auto value) {
  return rounded<To>(std::trunc(double(value)));
}

// A whole number in a narrower type, limited to what that holds.
template <std::integral To>
constexpr To limited(int64_t value) {
  using Ends = std::numeric_limits<To>;
  return To(std::clamp(value, int64_t(Ends::min()), int64_t(Ends::max())));
}

// Sum and product that stop at the ends of 64 bits, where they would change their sign.
constexpr int64_t added(int64_t a, int64_t b) {
  int64_t sum = 0;
  return !__builtin_add_overflow(a, b, &sum) ? sum : b > 0 ? INT64_MAX : INT64_MIN;
}
constexpr int64_t multiplied(int64_t a, int64_t b) {
  int64_t product = 0;
  return !__builtin_mul_overflow(a, b, &product) ? product : (a > 0) == (b > 0) ? INT64_MAX : INT64_MIN;
}

// Throws `std::out_of_range` beyond 64 bits.
int64_t roundedOrThrow(double value);

// The 12 of "scroll12", after the word "scroll"; 0 for a name of any other form.
int64_t numberAfter(std::string_view word, std::string_view name);

std::string getNumberText(int64_t number);           // 1,234,567
std::string getAmbiguousNumberText(int64_t number);  // only its size: 1?,???

}  // namespace game
