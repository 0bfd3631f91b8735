#pragma once

#include "data/xson_object.h"

namespace game {

// Some civilizations raise an attribute of some kinds of units for good, once they are evolved. False for one
// that raises none.
bool addEvolutionBonus(const XSONObject& units, int64_t civilization);

}  // namespace game
