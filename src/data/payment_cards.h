#pragma once

#include <string>
#include <string_view>

namespace game {

// How the numbers of payment cards are written and read.
std::string standardTrim(std::string_view text);  // without blanks, slashes and dashes
// Keeps only the digits; `addSpace` puts a blank after every fourth one.
std::string NormalizeCardNumber(std::string_view text, bool addSpace);

// The brand of a card by how its number begins: "visa", "master", "amex", "discover", else "generic"; and the
// sprite of a brand.
std::string_view getCardType(std::string_view number);
std::string_view getCardSprite(std::string_view type);

// The month with two digits: "5" gives "05", a number above 12 gives "12", other text gives "". The year with
// four digits: "27" gives "2027".
std::string expireMonthOf(std::string_view typed);
std::string expireYearOf(std::string_view typed);

}  // namespace game
