#pragma once

#include <string>
#include <string_view>

namespace engine {

// How long a text is where characters outside the common plane count as two, as other machines of the game
// count.
size_t utf16Length(std::string_view text);

// The beginning of a text, of at most that many units; no character is cut in two.
std::string cutUtf16(std::string_view text, size_t units);

// Where the character before or after a place in the text begins.
size_t characterBefore(std::string_view text, size_t at);
size_t characterAfter(std::string_view text, size_t at);

}  // namespace engine
