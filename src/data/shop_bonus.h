#pragma once

#include <string_view>

#include "data/xson_object.h"

namespace game {

// What a package of gems brings on top, in percent: `general` is the better of the council's bonus and that
// of the buyer's VIP level; the first purchase of each package has a prize of its own. `shop` is the
// settings' shopControl.
int64_t shopBonus(const XSONObject& shop, const XSONObject& playerInfo, int64_t general,
                  std::string_view package, bool isVIPOnly);

}  // namespace game
