#include "engine/utf16.h"

namespace engine {
namespace {

bool isInside(char c) { return (static_cast<unsigned char>(c) & 0xC0) == 0x80; }
size_t unitsOf(char first) { return static_cast<unsigned char>(first) >= 0xF0 ? 2 : 1; }

}  // namespace

size_t characterAfter(std::string_view text, size_t at) {
  if (at >= text.size()) return text.size();
  do ++at;
  while (at < text.size() && isInside(text[at]));
  return at;
}

size_t characterBefore(std::string_view text, size_t at) {
  if (at == 0) return 0;
  do --at;
  while (at > 0 && isInside(text[at]));
  return at;
}

size_t utf16Length(std::string_view text) {
  size_t units = 0;
  for (const char c : text)
    if (!isInside(c)) units += unitsOf(c);
  return units;
}

std::string cutUtf16(std::string_view text, size_t units) {
  size_t end = 0;
  while (end < text.size() && unitsOf(text[end]) <= units) {
    units -= unitsOf(text[end]);
    end = characterAfter(text, end);
  }
  return std::string(text.substr(0, end));
}

}  // namespace engine
