#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

namespace engine {

constexpr std::string_view blanks = " \t\r\n";

// A text without the white space around it.
constexpr std::string_view trimmed(std::string_view text) {
  const auto from = text.find_first_not_of(blanks);
  return from == text.npos ? "" : text.substr(from, text.find_last_not_of(blanks) - from + 1);
}

// The words of a text, which white space separates.
inline std::vector<std::string_view> wordsOf(std::string_view text) {
  std::vector<std::string_view> words;
  for (size_t from = 0; (from = text.find_first_not_of(blanks, from)) != text.npos;) {
    const auto to = std::min(text.find_first_of(blanks, from), text.size());
    words.push_back(text.substr(from, to - from));
    from = to;
  }
  return words;
}

}  // namespace engine
