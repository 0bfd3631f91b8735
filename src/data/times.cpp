#include "data/times.h"

#include <chrono>

#include "data/durations.h"
#include "data/lng_manager.h"

namespace game {
namespace {

std::string twoDigits(int64_t number) { return (number < 10 ? "0" : "") + std::to_string(number); }

std::string two(const LngManager& lng, std::string_view key, int64_t units, int64_t smaller) {
  return lng.getLocalizedText(key, {std::to_string(units), std::to_string(smaller)});
}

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
  if (s >= daySeconds) return two(lng, "DaysHours", s / daySeconds, s % daySeconds / hourSeconds);
  if (s >= hourSeconds) return two(lng, "HoursMinutes", s / hourSeconds, s % hourSeconds / minuteSeconds);
  return two(lng, "MinutesSeconds", s / minuteSeconds, s % minuteSeconds);
}

std::string getTimeStampText(const LngManager& lng, int64_t timespan) {
  if (timespan < 0) return lng.getLocalizedText("JustNow");
  const int64_t s = timespan / 1000;
  if (s >= hourSeconds) return lng.getLocalizedText("HourAgo", {std::to_string(s / hourSeconds)});
  return lng.getLocalizedText("MinAgo", {std::to_string(s / minuteSeconds)});
}

std::string getReadableTime(const LngManager& lng, int64_t seconds) {
  const bool isLong = seconds >= hourSeconds;
  const auto unit = isLong ? hourSeconds : minuteSeconds, smaller = isLong ? minuteSeconds : 1;
  return two(lng, isLong ? "HrMin" : "MinSec", seconds / unit, seconds % unit / smaller) + " ";
}

std::string getDateKey(int64_t currentMilli) {
  using namespace std::chrono;
  const year_month_day date(floor<days>(sys_time<milliseconds>(milliseconds(currentMilli))));
  return std::to_string(int(date.year())) + twoDigits(unsigned(date.month())) +
         twoDigits(unsigned(date.day()));
}

}  // namespace game
