#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game::server {

class Account;

// A number of the player's tree as it was before he booked an order. His game books first, and a heartbeat
// may tell of it before the order itself arrives: what he has just spent counts as there.
int64_t numberBefore(const Account& account, const std::string& order, std::string_view path);

}  // namespace game::server
