#pragma once

#include <cstdint>
#include <string>

namespace game {

class LngManager;

// Times as players read them. A timespan is in milliseconds.
std::string getCountdownText(int64_t timespan);  // min:s:hundredths, from half an hour on h:min:s
std::string getReadableCountdownText(const LngManager& lng, int64_t timespan);  // 1d : 1h
std::string getTimeStampText(const LngManager& lng, int64_t timespan);          // how long ago something was
std::string getReadableTime(const LngManager& lng, int64_t seconds);            // 1hr 5min

// The day of a time in milliseconds since 1970, as "20170315".
std::string getDateKey(int64_t currentMilli);

}  // namespace game
