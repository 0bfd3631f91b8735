#pragma once

#include <cstdint>

namespace game {

// The server's clock counts milliseconds; prices in time sand and some tables count seconds.
inline constexpr int64_t secondMs = 1000, minuteMs = 60 * secondMs, hourMs = 60 * minuteMs,
                         dayMs = 24 * hourMs;
inline constexpr int64_t gameDayMs = 23 * hourMs;  // so a visit at the same hour each day finds a new one
inline constexpr int64_t minuteSeconds = 60, hourSeconds = 60 * minuteSeconds, daySeconds = 24 * hourSeconds;

}  // namespace game
