#include "engine/device.h"

#include <langinfo.h>
#include <locale.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>

namespace engine {
namespace {

// The locale that the environment sets for a category, such as "zh_TW"; empty for none.
std::string chosen(const char* category) {
  for (const char* name : {"LC_ALL", category, "LANG"})
    if (const char* value = std::getenv(name); value && *value) {
      const std::string text = value;
      const auto place = text.substr(0, text.find_first_of(".@"));
      return place == "C" || place == "POSIX" ? "" : place;
    }
  return {};
}

std::string money(nl_item item) {
  const auto place = chosen("LC_MONETARY");
  if (place.empty()) return {};
  const auto locale = newlocale(LC_ALL_MASK, (place + ".UTF-8").c_str(), nullptr);
  if (!locale) return {};
  const std::string text = nl_langinfo_l(item, locale);
  freelocale(locale);
  return text;
}

}  // namespace

std::string Device::language() const {
  auto language = chosen("LC_MESSAGES");
  std::replace(language.begin(), language.end(), '_', '-');
  return language.empty() ? "en" : language;
}

std::string Device::currencyCode() const { return money(INT_CURR_SYMBOL).substr(0, 3); }

std::string Device::currencySymbol() const { return money(CURRENCY_SYMBOL); }

float Device::hour() const {
  if (hour_) return *hour_;
  const std::time_t now = std::time(nullptr);
  std::tm here{};
  localtime_r(&now, &here);
  return float(here.tm_hour) + float(here.tm_min) / 60;
}

void Device::setQuality(int quality) { quality_ = std::clamp(quality, 0, 6); }

void Device::askToClose() {
  if (closeAsked.connected())
    closeAsked();
  else
    quit();
}

Device& device() {
  static Device device;
  return device;
}

}  // namespace engine
