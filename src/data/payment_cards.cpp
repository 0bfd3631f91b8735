#include "data/payment_cards.h"

#include <algorithm>
#include <array>

#include "engine/utf16.h"

namespace game {
namespace {

struct Brand {
  std::string_view type, sprite, prefixes;
};
constexpr std::array brands{
    Brand{"visa", "visacard", "4"},
    Brand{"master", "mastercard",
          "2221 2222 2223 2224 2225 2226 2227 2228 2229 223 224 225 226 227 228 229 23 24 25 26 270 271 2720 "
          "50 51 52 53 54 55 67"},
    Brand{"amex", "amexcard", "34 37"}, Brand{"discover", "discovercard", "60 62 64 65"}};

bool isDigit(char letter) { return letter >= '0' && letter <= '9'; }

bool beginsWithOne(std::string_view number, std::string_view prefixes) {
  while (!prefixes.empty()) {
    const auto end = std::min(prefixes.find(' '), prefixes.size());
    if (number.starts_with(prefixes.substr(0, end))) return true;
    prefixes.remove_prefix(std::min(end + 1, prefixes.size()));
  }
  return false;
}

}  // namespace

std::string standardTrim(std::string_view text) {
  std::string kept(text);
  std::erase_if(kept, [](char letter) { return letter == ' ' || letter == '/' || letter == '-'; });
  return kept;
}

std::string NormalizeCardNumber(std::string_view text, bool addSpace) {
  std::string number;
  int digits = 0;
  for (const char letter : text) {
    if (!isDigit(letter)) continue;
    number += letter;
    if (addSpace && ++digits % 4 == 0) number += ' ';
  }
  return number;
}

std::string_view getCardType(std::string_view number) {
  for (const auto& brand : brands)
    if (beginsWithOne(number, brand.prefixes)) return brand.type;
  return "generic";
}

std::string_view getCardSprite(std::string_view type) {
  const auto* brand = std::ranges::find(brands, type, &Brand::type);
  return brand == brands.end() ? "bankcard2" : brand->sprite;
}

std::string expireMonthOf(std::string_view typed) {
  auto month = standardTrim(typed).substr(0, 2);
  if (month.empty() || !std::ranges::all_of(month, isDigit)) return {};
  if (month.size() == 1) month.insert(0, "0");
  return month > "12" ? "12" : month;
}

std::string expireYearOf(std::string_view typed) {
  const auto year = standardTrim(typed);
  return engine::utf16Length(year) == 2 ? "20" + year : engine::cutUtf16(year, 4);
}

}  // namespace game
