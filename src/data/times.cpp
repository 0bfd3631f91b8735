#include "data/times.h"

#include <chrono>

#include "data/durations.h"
#include "data/lng_manager.h"

namespace game {
namespace {

std::string twoDigits(int64_t number) { return (number < 10 ? "0" : "") + std::to_string(number); }

}  // namespace

std::string getCountdownText(int64_t timespan) {
  if (timespan < 0) return {};
  const int64_t s = timespan / 1000;
  if (s < 30 * minuteSeconds)
    return std::to_string(s / minuteSeconds) + ":" + std::to_string(s % minuteSeconds) + ":" +
           twoDigits(timespan % 1000 / 10);
  return std::to_string(s / hourSeconds) + ":" + std::to_string(s % hourSeconds / minuteSeconds) + ":" +
         std::to_string(s % minuteSeconds);
}

std::string getReadableCountdownText(const LngManager& lng, int64_t timespan) {
  if (timespan < 0) return "- - -";
  const int64_t s = timespan / 1000;
  const auto two = [&](int64_t first, const char* unit, int64_t second, const char* smaller) {
    return std::to_string(first) + lng.getLocalizedText(unit) + " : " + std::to_string(second) +
           lng.getLocalizedText(smaller);
  };
  if (s >= daySeconds) return two(s / daySeconds, "D", s % daySeconds / hourSeconds, "H");
  if (s >= hourSeconds) return two(s / hourSeconds, "H", s % hourSeconds / minuteSeconds, "M");
  return two(s / minuteSeconds, "M", s % minuteSeconds, "S");
}

std::string getTimeStampText(const LngManager& lng, int64_t timespan) {
  if (timespan < 0) return lng.getLocalizedText("JustNow");
  const int64_t s = timespan / 1000;
  if (s >= hourSeconds) return std::to_string(s / hourSeconds) + lng.getLocalizedText("HourAgo");
  return std::to_string(s / minuteSeconds) + lng.getLocalizedText("MinAgo");
}

std::string getReadableTime(const LngManager& lng, int64_t seconds) {
  const auto two = [&](int64_t first, const char* unit, int64_t second, const char* smaller) {
    return std::to_string(first) + lng.getLocalizedText(unit) + " " + std::to_string(second) +
           lng.getLocalizedText(smaller) + " ";
  };
  if (seconds >= hourSeconds)
    return two(seconds / hourSeconds, "Hr", seconds % hourSeconds / minuteSeconds, "Min");
  return two(seconds / minuteSeconds, "Min", seconds % minuteSeconds, "Sec");
}

std::string getDateKey(int64_t currentMilli) {
  using namespace std::chrono;
  const year_month_day date(floor<days>(sys_time<milliseconds>(milliseconds(currentMilli))));
  return std::to_string(int(date.year())) + twoDigits(unsigned(date.month())) +
         twoDigits(unsigned(date.day()));
}

}  // namespace game
