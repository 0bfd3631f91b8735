#include "data/rank_ranges.h"

namespace game {

int findRange(const XSONObject& control, const std::string& name, int last, int unlessThere, int64_t place) {
  for (int number = 1; number <= last; ++number) {
    const auto range = name + std::to_string(number);
    if (place >= control[range + "Min"].n() && place <= control[range + "Max"].n()) return number;
  }
  return unlessThere;
}

int64_t getRankPrize(const XSONObject& control, int64_t rank, std::string_view what) {
  constexpr int last = 16;
  return control["rank" + std::to_string(findRange(control, "rank", last, last, rank)).append(what)].n();
}

}  // namespace game
