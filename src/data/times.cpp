#include "data/times.h"

#include <chrono>

#include "data/lng_manager.h"

namespace game {
namespace {

constexpr int64_t minute = 60, hour = 3600, day = 86400;

std::string twoDigits(int64_t number) { return (number < 10 ? "0" : "") + std::to_string(number); }

}  // namespace

std::string getCountdownText(int64_t timespan) {
  if (timespan < 0) return {};
  const int64_t s = timespan / 1000;
  if (s < 30 * minute)
    return std::to_string(s / minute) + ":" + std::to_string(s % minute) + ":" +
           twoDigits(timespan % 1000 / 10);
  return std::to_string(s / hour) + ":" + std::to_string(s % hour / minute) + ":" +
         std::to_string(s % minute);
}

std::string getReadableCountdownText(const LngManager& lng, int64_t timespan) {
  if (timespan < 0) return "- - -";
  const int64_t s = timespan / 1000;
  const auto two = [&](int64_t first, const char* unit, int64_t second, const char* smaller) {
    return std::to_string(first) + lng.getLocalizedText(unit) + " : " + std::to_string(second) +
           lng.getLocalizedText(smaller);
  };
  if (s >= day) return two(s / day, "D", s % day / hour, "H");
  if (s >= hour) return two(s / hour, "H", s % hour / minute, "M");
  return two(s / minute, "M", s % minute, "S");
}

std::string getTimeStampText(const LngManager& lng, int64_t timespan) {
  if (timespan < 0) return lng.getLocalizedText("JustNow");
  const int64_t s = timespan / 1000;
  if (s >= hour) return std::to_string(s / hour) + lng.getLocalizedText("HourAgo");
  return std::to_string(s / minute) + lng.getLocalizedText("MinAgo");
}

std::string getReadableTime(const LngManager& lng, int64_t seconds) {
  const auto two = [&](int64_t first, const char* unit, int64_t second, const char* smaller) {
    return std::to_string(first) + lng.getLocalizedText(unit) + " " + std::to_string(second) +
           lng.getLocalizedText(smaller) + " ";
  };
  if (seconds >= hour) return two(seconds / hour, "Hr", seconds % hour / minute, "Min");
  return two(seconds / minute, "Min", seconds % minute, "Sec");
}

std::string getDateKey(int64_t currentMilli) {
  using namespace std::chrono;
  const year_month_day date(floor<days>(sys_time<milliseconds>(milliseconds(currentMilli))));
  return std::to_string(int(date.year())) + twoDigits(unsigned(date.month())) +
         twoDigits(unsigned(date.day()));
}

}  // namespace game
