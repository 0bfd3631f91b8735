#include "data/scroll_power.h"

#include <algorithm>
#include <iterator>

namespace game {
namespace {

// For each quality of a scroll: the power above which it begins, and the power that a star or an activation
// adds. An activation at the last power of a quality already adds the step of the next one.
struct Band {
  int64_t above, step;
};
constexpr Band bands[] = {{0, 2}, {10, 3}, {25, 4}, {45, 5}, {70, 6}};

constexpr ScrollNeeds needs[] = {{1, 1, 1}, {3, 3, 4}, {10, 6, 9}, {30, 10, 16}, {100, 15, 25}},
                      broNeeds[] = {{5, 5, 5}, {15, 15, 20}, {50, 30, 45}, {150, 50, 80}, {500, 75, 125}};

}  // namespace

int scrollPowerToQuality(int64_t power) {
  if (power < 0) return 0;
  return std::max(1, int(std::ranges::count_if(bands, [&](const Band& band) { return power > band.above; })));
}

int scrollPowerToStar(int64_t power) {
  const int quality = scrollPowerToQuality(power);
  return quality == 0 ? 0 : int((power - bands[quality - 1].above) / bands[quality - 1].step);
}

int64_t getScrollPowerInc(int64_t power) {
  if (power >= completeScrollPower) return 0;
  return std::find_if(std::rbegin(bands), std::rend(bands) - 1,
                      [&](const Band& band) { return power >= band.above; })
      ->step;
}

ScrollNeeds scrollNeeds(int quality) { return needs[std::clamp(quality, 1, 5) - 1]; }
ScrollNeeds broScrollNeeds(int quality) { return broNeeds[std::clamp(quality, 1, 5) - 1]; }

UnitPower unitPower(const XSONObject& tables, const XSONObject& owner, std::string_view unit) {
  UnitPower sum;
  for (const auto& [table, section] :
       {std::pair{"Scrolls", "scrolls"}, {"CompoundScrolls", "compoundScrolls"}})
    for (const auto& [id, row] : tables[table]) {
      if (row["unlockUnit"].str() != unit) continue;
      const auto scroll = owner[section][id];
      sum.current += scroll.exists() ? scroll["power"].n() : 0;
      sum.most += completeScrollPower;
    }
  return sum;
}

int getUnitStarByPercent(float fraction) {
  constexpr float from[] = {0.1f, 0.3f, 0.5f, 0.8f};
  return 1 + int(std::ranges::count_if(from, [&](float least) { return fraction >= least; }));
}

}  // namespace game
