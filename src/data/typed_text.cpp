#include "data/typed_text.h"

#include <glib.h>

#include <charconv>
#include <cstdint>

#include "engine/owned.h"

namespace game {
namespace {

struct Escape {
  char letter, meaning;
};
constexpr Escape escapes[] = {{'n', '\n'}, {'t', '\t'}, {'r', '\r'}, {'b', '\b'},
                              {'f', '\f'}, {'"', '"'},  {'\\', '\\'}};

void appendUtf8(std::string& text, uint32_t letter) {
  char bytes[6];
  text.append(bytes, size_t(g_unichar_to_utf8(letter, bytes)));
}

// The four hexadecimal digits after \u, or -1.
int32_t hexAt(std::string_view text, size_t at) {
  if (at + 4 > text.size()) return -1;
  uint32_t unit = 0;
  const auto* begin = text.data() + at;
  return std::from_chars(begin, begin + 4, unit, 16).ptr == begin + 4 ? int32_t(unit) : -1;
}

std::string inColour(std::string_view tag, std::string_view text) {
  return std::string(tag) + std::string(text) + "</color>";
}

}  // namespace

std::string TextFilter::check(std::string_view text) {
  std::string kept;
  for (size_t at = 0; at < text.size();) {
    const auto letter = g_utf8_get_char_validated(text.data() + at, gssize(text.size() - at));
    const size_t size = letter > 0x10FFFF ? 1 : size_t(g_unichar_to_utf8(letter, nullptr));
    if (letter <= 0xFFFF) kept += text.substr(at, size);
    at += size;
  }
  return kept;
}

std::string censorInput(std::string_view input) {
  std::string text(input);
  std::replace(text.begin(), text.end(), '"', '\'');
  std::erase(text, '\\');
  text = TextFilter::check(text);
  // As a whole text, these words would be read as numbers in messages and files.
  for (std::string_view word : {"INFINITY", "NEGINFINITY", "NaN"})
    if (text == word) return text + " ";
  return text;
}

std::string escaped(std::string_view text) {
  std::string made;
  for (const char c : text) {
    const auto known =
        std::find_if(std::begin(escapes), std::end(escapes), [&](Escape e) { return e.meaning == c; });
    if (known != std::end(escapes)) {
      made += '\\';
      made += known->letter;
    } else if (uint8_t(c) < 0x20) {
      made += "\\u00";
      made += "01"[uint8_t(c) >> 4];
      made += "0123456789abcdef"[uint8_t(c) & 15];
    } else {
      made += c;
    }
  }
  return made;
}

std::string unescaped(std::string_view text) {
  std::string made;
  for (size_t at = 0; at < text.size(); ++at) {
    if (text[at] != '\\' || at + 1 == text.size()) {
      made += text[at];
      continue;
    }
    const char letter = text[++at];
    if (const auto unit = letter == 'u' ? hexAt(text, at + 1) : -1; unit >= 0) {
      at += 4;
      const bool first = unit >= 0xD800 && unit < 0xDC00 && text.substr(at + 1, 2) == "\\u";
      const auto second = first ? hexAt(text, at + 3) : -1;
      if (second >= 0xDC00 && second < 0xE000) {
        appendUtf8(made, 0x10000 + (uint32_t(unit - 0xD800) << 10) + uint32_t(second - 0xDC00));
        at += 6;
      } else if (unit < 0xD800 || unit >= 0xE000) {
        appendUtf8(made, uint32_t(unit));
      }
      continue;
    }
    const auto known =
        std::find_if(std::begin(escapes), std::end(escapes), [&](Escape e) { return e.letter == letter; });
    made += known == std::end(escapes) ? letter : known->meaning;
  }
  return made;
}

std::string_view firstLetters(std::string_view text, size_t most) {
  size_t end = 0;
  for (size_t letters = 0; letters < most && end < text.size(); ++letters) {
    // An escape counts as one letter: cut in half, it would swallow what follows the text.
    const bool isCode = text.substr(end, 2) == "\\u" && hexAt(text, end + 2) >= 0;
    const size_t next = end + (isCode ? 6 : text[end] == '\\' ? 2 : 1);
    if (next > text.size()) break;
    end = next;
    while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
  }
  return text.substr(0, end);
}

std::string RemoveDiacritics(std::string_view text) {
  const auto normal = [](std::string_view from, GNormalizeMode mode) {
    const engine::Owned<char, g_free> made(g_utf8_normalize(from.data(), gssize(from.size()), mode));
    return made ? std::string(made.get()) : std::string(from);  // text that is no UTF-8 stays as it is
  };
  const auto apart = normal(text, G_NORMALIZE_NFD);
  if (!g_utf8_validate(apart.data(), gssize(apart.size()), nullptr)) return apart;
  std::string plain;
  for (const char* at = apart.c_str(); *at; at = g_utf8_next_char(at))
    if (const auto letter = g_utf8_get_char(at); g_unichar_type(letter) != G_UNICODE_NON_SPACING_MARK)
      appendUtf8(plain, letter);
  return normal(plain, G_NORMALIZE_NFC);
}

std::string getGreenText(std::string_view text) { return inColour("<color=#005C00>", text); }
std::string getLightGreenText(std::string_view text) { return inColour("<color=#1BE800FF>", text); }
std::string getLightRedText(std::string_view text) { return inColour("<color=#FF9A8CFF>", text); }
std::string getRedText(std::string_view text) { return inColour("<color=#A12727>", text); }

}  // namespace game
