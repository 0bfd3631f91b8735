#pragma once

#include <string_view>

#include "data/xson_object.h"

namespace game {

// The groups of troops at a place or on a march, each with records by unit name. Empty groups are left out.
constexpr std::string_view armyGroups[] = {"units", "special", "general"};
// The group to which a unit at a place belongs.
std::string_view groupOf(const XSONObject& deployed, std::string_view unit);

// Adds the troops of a march to those at a place, and copies the march's other members.
void addDeployDataToCity(XSONObject deployed, const XSONObject& march);
// Takes the troops of a march away from those at a place.
void subDeployDataFromCity(XSONObject deployed, const XSONObject& march);

}  // namespace game
