#include "data/shop_bonus.h"

#include <algorithm>

namespace game {

int64_t shopBonus(const XSONObject& shop, const XSONObject& playerInfo, int64_t general,
                  std::string_view package, bool isVIPOnly) {
  const bool bought = playerInfo[std::string(package) + "Purchased"].b(false);
  return std::max(general + (isVIPOnly ? shop["vipBonus"].n() : 0),
                  bought ? 0 : shop["firstPurchaseBonus"].n());
}

}  // namespace game
