#pragma once

#include <string>
#include <string_view>

namespace game {

// Removes characters beyond U+FFFF, such as emoji, and bytes that are no UTF-8.
struct TextFilter {
  static std::string check(std::string_view text);
};

// Names of players and brotherhoods, and passwords, keep this many UTF-16 units of what was typed.
constexpr size_t longestName = 18;

// Makes typed text safe for messages and files. These store texts without escaping, so a double quote would
// end a text early, and a backslash at its end would hide where it ends.
std::string censorInput(std::string_view input);

// Escapes a text as JSON does, for the few typed texts that must arrive unchanged.
std::string escaped(std::string_view text);
// Resolves the escape sequences in texts from messages and files, to show them.
std::string unescaped(std::string_view text);
// The first `most` letters of a text with escape sequences. Cuts no letter in half, and leaves no single
// backslash at the end.
std::string_view firstLetters(std::string_view text, size_t most);

// Letters without their accents, as in the names of sprites.
std::string RemoveDiacritics(std::string_view text);

// Text in colour, with tags that the text controls understand. The light ones are for dark backgrounds.
std::string getGreenText(std::string_view text);
std::string getLightGreenText(std::string_view text);
std::string getRedText(std::string_view text);
std::string getLightRedText(std::string_view text);

}  // namespace game
