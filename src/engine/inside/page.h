#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/inside/shapes.h"

namespace engine {

// The lines of a text that is being edited: where each letter stands, in units from the upper left corner of
// their room, y down. An emoji is one letter, however many characters it consists of.
class Page {
 public:
  struct Letter {
    size_t from, to;     // in bytes
    float begins, ends;  // x where reading enters and leaves it: in Arabic the right side first
  };
  struct Line {
    size_t from;
    float top, bottom;
    float begins, ends;           // as in `Letter`
    bool leftward;                // from right to left
    std::string shown;            // the text for the painter, which draws each line alone
    std::vector<Letter> letters;  // without the blank or line end after which the next line begins
  };

  // A place for the caret, between two letters. Where these are apart, as on two lines, it is drawn at one of
  // them.
  struct Place {
    size_t byte;
    bool follows = false;  // drawn at the letter before it, else at the next one
  };

  Page() = default;
  explicit Page(std::vector<Line> lines) : lines_(std::move(lines)) {}

  const std::vector<Line>& lines() const { return lines_; }
  float height() const { return lines_.back().bottom; }

  const Line& lineOf(Place place) const;
  float caretAt(Place place) const;  // its x on that line
  Place placeAt(Vec2 point) const;
  std::pair<Place, Place> endsOf(Place place) const;  // beginning and end of its line

  // The next place for the caret before or after `byte`.
  size_t before(size_t byte) const;
  size_t after(size_t byte) const;

  std::vector<Rect> boxes(size_t from, size_t to) const;  // the background of a selection

 private:
  std::vector<Line> lines_;
};

// Lays out a text that wraps at this width. Its letters keep their size.
Page layOutPage(const std::string& text, const TextLook& look, float width);

}  // namespace engine
