#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/markup.h"

namespace engine {

// Whether the game's language runs from right to left.
void setLeftward(bool language);

// Whether a text does, or its first line: one of ours with any letter of the language, and what players typed
// in others as most of its letters do.
bool isLeftward(std::string_view text);

// A text with the marks, none of them wide, that keep its lines in order where both directions meet. By the
// letters alone a line would run as the name at its beginning does, and "-15%" stand as "%15-".
struct Directed {
  struct Mark {
    size_t before;  // a byte of the text as it was
    bool leftward;
  };
  Marked marked;
  std::vector<Mark> marks;

  size_t marksBefore(size_t byte) const;
  size_t placeOf(size_t byte) const;  // where that byte is now, behind its marks
};
Directed directed(Marked marked);
// While a text is being written, a line without letters runs as the one before it, and the first as the
// language.
Directed directedPage(const std::string& text);

}  // namespace engine
