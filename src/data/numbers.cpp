#include "data/numbers.h"

#include <charconv>
#include <stdexcept>

namespace game {

int64_t roundedOrThrow(double value) {
  const double whole = std::nearbyint(value);
  if (!(whole >= -0x1p63 && whole < 0x1p63)) throw std::out_of_range("a number beyond 64 bits");
  return int64_t(whole);
}

int64_t numberAfter(std::string_view word, std::string_view name) {
  if (!name.starts_with(word)) return 0;
  int64_t number = 0;
  const auto* last = name.data() + name.size();
  const auto [end, fault] = std::from_chars(name.data() + word.size(), last, number);
  return fault == std::errc() && end == last ? number : 0;
}

std::string getNumberText(int64_t number) {
  std::string text = std::to_string(number);
  const int first = number < 0;
  for (int comma = int(text.size()) - 3; comma > first; comma -= 3) text.insert(size_t(comma), ",");
  return text;
}

std::string getAmbiguousNumberText(int64_t number) {
  int64_t size = 1;
  while (size < 10'000'000 && size * 10 <= number) size *= 10;
  if (number >= 0) number = size == 1 ? 0 : number / size * size;
  std::string text = getNumberText(number);
  std::replace(text.begin(), text.end(), '0', '?');
  return text;
}

}  // namespace game
