#include "data/city_rewards.h"

#include <algorithm>

#include "data/numbers.h"

namespace game {

CityRewards cityRewards(const XSONObject& settings, int64_t palaceLv, int64_t score) {
  const auto level = "th" + std::to_string(std::max<int64_t>(1, palaceLv));
  const auto part = [&](const char* ratio) {
    return rounded(float(score) * float(settings[ratio].n()) / 100);
  };
  const auto most = settings[level + "MaxValue"].n();
  CityRewards rewards{.money = std::min(most, part("moneyValueRatio")),
                      .material = std::min(most, part("materialValueRatio")),
                      .timeSand = std::min(settings[level + "MaxTS"].n(), part("tsValueRatio")),
                      .civilizationRes = part("civResValueRatio")};
  rewards.chests =
      std::max<int64_t>(1, rounded(float(rewards.money) / float(settings[level + "BoxValue"].n())));
  return rewards;
}

}  // namespace game
