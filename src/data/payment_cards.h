#pragma once

#include <string>
#include <string_view>

namespace game {

// How the numbers of payment cards are written and read.
std::string standardTrim(std::string_view text);  // without blanks, slashes and dashes
// Only the digits; with blanks, one follows every fourth.
std::string NormalizeCardNumber(std::string_view text, bool addSpace);

// The brand that a number begins with: "visa", "master", "amex", "discover", else "generic"; and its picture.
std::string_view getCardType(std::string_view number);
std::string_view getCardSprite(std::string_view type);

// "5" is 05, all above twelve is 12; none for what is no number. "27" is the year 2027.
std::string expireMonthOf(std::string_view typed);
std::string expireYearOf(std::string_view typed);

}  // namespace game
