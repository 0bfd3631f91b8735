#include "engine/markup.h"

#include <glib.h>

#include <algorithm>

#include "engine/utf16.h"

namespace engine {
namespace {

constexpr std::string_view opening = "<color=", closing = "</color>";
// Stands behind every "<" of a literal text, so that no tag begins there. It has no width and is never drawn.
constexpr std::string_view guard = "\u2060";

// Begin a new line, as a line feed does.
constexpr std::string_view breaks[] = {"\r", "\u2028", "\u2029"};
// Change the direction of what follows them, also of the words behind the text.
constexpr std::string_view turns[] = {"\u202a", "\u202b", "\u202c", "\u202d", "\u202e",
                                      "\u2066", "\u2067", "\u2068", "\u2069"};

}  // namespace

std::string literal(std::string_view typed) {
  constexpr int mostMarks = 4;  // over and under one letter: more would stand in the rows above and below
  std::string text;
  int marks = 0;
  for (size_t at = 0; at < typed.size();) {
    const auto letter = typed.substr(at, characterAfter(typed, at) - at);
    at += letter.size();
    const auto type = g_unichar_type(g_utf8_get_char_validated(letter.data(), gssize(letter.size())));
    if (type == G_UNICODE_NON_SPACING_MARK || type == G_UNICODE_ENCLOSING_MARK)
      ++marks;
    else if (type != G_UNICODE_SPACING_MARK && type != G_UNICODE_FORMAT)
      marks = 0;
    const bool isHidden = marks > mostMarks || std::ranges::count(turns, letter) > 0;
    text += isHidden ? guard : std::ranges::count(breaks, letter) > 0 ? " " : letter;
    if (letter == "<") text += guard;
  }
  return text;
}

Marked readColourTags(std::string_view text) {
  Marked marked;
  std::vector<size_t> open;
  while (!text.empty()) {
    const size_t plain = std::min(text.find('<'), text.size());
    marked.text += text.substr(0, plain);
    text.remove_prefix(plain);
    if (text.empty()) break;

    const size_t end = text.find('>');
    if (text.starts_with(opening) && end != text.npos) {
      if (auto colour = readColour(text.substr(opening.size(), end - opening.size()))) {
        open.push_back(marked.parts.size());
        marked.parts.push_back({marked.text.size(), text.npos, *colour});
        text.remove_prefix(end + 1);
        continue;
      }
    }
    if (text.starts_with(closing) && !open.empty()) {
      marked.parts[open.back()].to = marked.text.size();
      open.pop_back();
      text.remove_prefix(closing.size());
      continue;
    }
    marked.text += '<';
    text.remove_prefix(1);
    if (text.starts_with(guard)) text.remove_prefix(guard.size());
  }
  for (size_t part : open) marked.parts[part].to = marked.text.size();
  return marked;
}

}  // namespace engine
