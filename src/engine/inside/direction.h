#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/markup.h"

namespace engine {

// Sets whether the game's language runs from right to left.
void setLeftward(bool language);

// Whether a text (its first line) runs from right to left. When the game's language does, one letter of such
// a script is enough, otherwise most letters must be of one: players also type in other languages.
bool isLeftward(std::string_view text);

// A text with invisible direction marks, which keep its lines in order where scripts of both directions meet.
// Without them a line would take the direction of a name at its beginning, and "-15%" would be drawn as
// "%15-".
struct Directed {
  struct Mark {
    size_t before;  // byte of the original text that the mark precedes
    bool leftward;
  };
  Marked marked;
  std::vector<Mark> marks;

  size_t marksBefore(size_t byte) const;
  size_t placeOf(size_t byte) const;  // where that byte of the original text is now, behind its marks
};
Directed directed(Marked marked);
// Like `directed`, for a text that is being edited: a line without letters runs as the one before it, the
// first line as the game's language.
Directed directedPage(const std::string& text);

}  // namespace engine
