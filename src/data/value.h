#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <type_traits>

namespace game {

// Thrown when a whole number is divided by zero.
class DividedByZero : public std::domain_error {
 public:
  DividedByZero() : std::domain_error("a whole number was divided by zero") {}
};

// A whole 64-bit number of a value tree. Arithmetic with whole numbers stays in 64 bits and wraps; with a
// float it gives an unrounded float.
class Value {
 public:
  constexpr explicit Value(int64_t value) : val(value) {}
  constexpr operator int64_t() const { return val; }
  std::string ToString() const { return std::to_string(val); }

  const int64_t val;
};

// A `Value` on at least one side, and any number on the other.
template <class A, class B>
concept ValuePair = (std::same_as<A, Value> && (std::same_as<B, Value> || std::is_arithmetic_v<B>)) ||
                    (std::is_arithmetic_v<A> && std::same_as<B, Value>);

// The type to which both operands are converted, and the type of the result.
template <class A, class B>
using ValueOperand =
    std::conditional_t<std::floating_point<A>, A, std::conditional_t<std::floating_point<B>, B, int64_t>>;
template <class A, class B>
using ValueResult = std::conditional_t<std::same_as<A, B>, Value, ValueOperand<A, B>>;

template <class To>
constexpr To valueAs(auto from) {
  if constexpr (std::same_as<decltype(from), Value>)
    return To(from.val);
  else
    return To(from);
}

// Whole numbers are computed as unsigned ones, where overflow is defined to wrap.
template <class A, class B>
constexpr ValueResult<A, B> compute(A a, B b, auto operation) {
  using Operand = ValueOperand<A, B>;
  if constexpr (std::floating_point<Operand>)
    return operation(valueAs<Operand>(a), valueAs<Operand>(b));
  else
    return ValueResult<A, B>(
        int64_t(operation(uint64_t(valueAs<int64_t>(a)), uint64_t(valueAs<int64_t>(b)))));
}

template <class A, class B>
requires ValuePair<A, B>
constexpr auto operator+(A a, B b) {
  return compute(a, b, [](auto x, auto y) { return x + y; });
}
template <class A, class B>
requires ValuePair<A, B>
constexpr auto operator-(A a, B b) {
  return compute(a, b, [](auto x, auto y) { return x - y; });
}
template <class A, class B>
requires ValuePair<A, B>
constexpr auto operator*(A a, B b) {
  return compute(a, b, [](auto x, auto y) { return x * y; });
}
template <class A, class B>
requires ValuePair<A, B>
constexpr auto operator/(A a, B b) {
  return compute(a, b, []<class Operand>(Operand x, Operand y) {
    if constexpr (std::floating_point<Operand>) {
      return x / y;
    } else {
      if (y == 0) throw DividedByZero();
      return y == Operand(-1) ? 0 - x : Operand(int64_t(x) / int64_t(y));
    }
  });
}

template <class A, class B>
requires ValuePair<A, B>
constexpr bool operator==(A a, B b) {
  return valueAs<ValueOperand<A, B>>(a) == valueAs<ValueOperand<A, B>>(b);
}
template <class A, class B>
requires ValuePair<A, B>
constexpr auto operator<=>(A a, B b) {
  return valueAs<ValueOperand<A, B>>(a) <=> valueAs<ValueOperand<A, B>>(b);
}

}  // namespace game
