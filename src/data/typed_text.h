#pragma once

#include <string>
#include <string_view>

namespace game {

// Without the characters beyond U+FFFF, such as emoji, and without halves of their pairs.
struct TextFilter {
  static std::string check(std::string_view text);
};

// What a player typed, made fit for messages and files: these keep texts as they stand, so a double quote or
// a backslash would break out of its member.
std::string censorInput(std::string_view input);

// The few typed texts that must arrive letter by letter are escaped instead, as JSON does.
std::string escaped(std::string_view text);
// Texts from messages and files as a person reads them.
std::string unescaped(std::string_view text);
// The first letters of a text as it travels, never half of one or of an escape.
std::string_view firstLetters(std::string_view text, size_t most);

// Letters without their accents, as the names of pictures are written.
std::string RemoveDiacritics(std::string_view text);

// Text in colour; the controls know the tags. The light ones read on dark ground.
std::string getGreenText(std::string_view text);
std::string getLightGreenText(std::string_view text);
std::string getRedText(std::string_view text);
std::string getLightRedText(std::string_view text);

}  // namespace game
