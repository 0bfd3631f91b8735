#pragma once

#include <string_view>
#include <vector>

#include "data/xson_object.h"

namespace game::server {

// What a player's places have yielded and he has not heard of yet: {waiting {resource: amount}, told
// [record]}. It waits on the disk until he asks, and is told again until he is known to have booked it.

void earn(XSONObject income, std::string_view resource, int64_t amount);

// As records for his section, to somebody who knows it at version `known`.
std::vector<XSONObject> tellIncome(XSONObject income, const XSONObject& section, int64_t known);

}  // namespace game::server
