#pragma once

#include <string>
#include <string_view>

namespace engine {

// The length of a UTF-8 text in UTF-16 units, in which limits for texts are counted.
size_t utf16Length(std::string_view text);

// The beginning of a text, of at most that many units; no character is cut in two.
std::string cutUtf16(std::string_view text, size_t units);

// The byte at which the character before or after `at` begins.
size_t characterBefore(std::string_view text, size_t at);
size_t characterAfter(std::string_view text, size_t at);

}  // namespace engine
