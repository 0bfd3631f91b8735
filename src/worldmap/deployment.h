#pragma once

#include <string_view>

#include "data/xson_object.h"

namespace game {

// The troops that stand at a place, each group with records by the names of units. One that is empty is not
// there.
constexpr std::string_view armyGroups[] = {"units", "special", "general"};
// To which of them somebody there belongs.
std::string_view groupOf(const XSONObject& deployed, std::string_view unit);

// Those of a march join them; whatever else the march has stands there too.
void addDeployDataToCity(XSONObject deployed, const XSONObject& march);
// Those of a march leave.
void subDeployDataFromCity(XSONObject deployed, const XSONObject& march);

}  // namespace game
