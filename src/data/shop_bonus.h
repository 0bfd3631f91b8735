#pragma once

#include <string_view>

#include "data/xson_object.h"

namespace game {

// The extra gems that a package brings, in percent. `general` is the higher one of the council's bonus and
// that of the buyer's VIP level. The first purchase of each package has a bonus of its own; the higher one
// counts. `shop` is gameSettings.shopControl.
int64_t shopBonus(const XSONObject& shop, const XSONObject& playerInfo, int64_t general,
                  std::string_view package, bool isVIPOnly);

}  // namespace game
