#include "data/mission_prizes.h"

#include <algorithm>

#include "data/numbers.h"

namespace game {

float getMissionRewardRatio(int64_t funcNum) {
  return funcNum < 0 ? 0 : 1 + float(std::clamp<int64_t>(funcNum - 1, 0, 4)) / 2;
}

int64_t getMissionPrize(const XSONObject& constants, std::string_view mission, int place, int64_t funcNum) {
  struct Band {
    int last;
    std::string_view places;
  };
  constexpr Band bands[] = {{1, "1ST"}, {2, "2ND"}, {3, "3RD"}, {10, "4_10"}, {50, "11_50"}, {100, "51_100"}};
  const auto band = std::ranges::find_if(bands, [&](const Band& b) { return place <= b.last; });
  if (band == std::end(bands)) return 0;
  const auto base = constants[std::string("MISSION_").append(mission).append("_").append(band->places)].n(0);
  return rounded(float(base) * getMissionRewardRatio(funcNum));
}

}  // namespace game
