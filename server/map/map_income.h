#pragma once

#include <string_view>
#include <vector>

#include "data/xson_object.h"

namespace game::server {

// Income of a player's places that the client has not booked yet: goods not sent so far ("waiting"), and
// goods sent under a key ("keyed"). They are stored, and sent again under the same key until a heartbeat
// confirms it, as the client may be closed before it has saved them.
XSONObject newIncome();

void earn(const XSONObject& income, std::string_view resource, int64_t amount);

// All goods under their keys: {key: {resource: amount}}. Waiting ones get a key now.
XSONObject incomeWithKeys(XSONObject income);

// The same as records for the player's section of the battlefield. The section itself, with the totals, is
// sent after them.
std::vector<XSONObject> incomeRecords(const XSONObject& income, const XSONObject& section);

// Removes goods under these keys, which the client has booked.
void dropBooked(const XSONObject& income, const XSONObject& keys);

}  // namespace game::server
