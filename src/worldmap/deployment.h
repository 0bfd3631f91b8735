#pragma once

#include "data/xson_object.h"

namespace game {

// The troops that stand at a place: "units", "special" and "general", each with records by the names of
// units. A group that is empty is not there.

// Those of a march join them; whatever else the march has stands there too.
void addDeployDataToCity(XSONObject deployed, const XSONObject& march);
// Those of a march leave.
void subDeployDataFromCity(XSONObject deployed, const XSONObject& march);

}  // namespace game
