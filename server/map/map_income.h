#pragma once

#include <string_view>
#include <vector>

#include "data/xson_object.h"

namespace game::server {

// What a player's places have yielded and he has not booked yet: goods that wait, and goods that he was told
// of, by a key. They stay on the disk, and are told again under the same key, until one of his heartbeats
// names that: his game may end before it has saved what it heard.
XSONObject newIncome();

void earn(const XSONObject& income, std::string_view resource, int64_t amount);

// {key: {resource: amount}}, from now on also of what has been waiting.
XSONObject toTell(XSONObject income);

// The same as records for his section of the battlefield. That has the totals, and follows them.
std::vector<XSONObject> tellIncome(const XSONObject& income, const XSONObject& section);

// He has booked what has one of these keys.
void dropBooked(const XSONObject& income, const XSONObject& keys);

}  // namespace game::server
