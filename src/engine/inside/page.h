#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/inside/shapes.h"

namespace engine {

// Several lines that are being written: where each letter stands, in units from the upper left corner of
// their room, y down. An emoji is one letter, whatever it is made of.
class Page {
 public:
  struct Letter {
    size_t from, to;     // in bytes
    float begins, ends;  // the sides on which one reads into it and out of it: in Arabic the right one first
  };
  struct Line {
    size_t from;
    float top, bottom;
    float begins, ends;           // as of a letter
    bool leftward;                // from right to left
    std::string shown;            // for the painter, as a single line
    std::vector<Letter> letters;  // without the blank or the end of line at which the next one begins
  };

  // Between two letters. Where these stand apart, as on two lines, it is seen at one of them.
  struct Place {
    size_t byte;
    bool follows = false;  // the letter before it, else it is seen at the next one
  };

  Page() = default;
  explicit Page(std::vector<Line> lines) : lines_(std::move(lines)) {}

  const std::vector<Line>& lines() const { return lines_; }
  float height() const { return lines_.back().bottom; }

  const Line& lineOf(Place place) const;
  float caretAt(Place place) const;  // on that line
  Place placeAt(Vec2 point) const;
  std::pair<Place, Place> endsOf(Place place) const;  // of its line

  // The next place in the text.
  size_t before(size_t byte) const;
  size_t after(size_t byte) const;

  std::vector<Rect> boxes(size_t from, size_t to) const;  // behind what is selected

 private:
  std::vector<Line> lines_;
};

// Wraps at this width, and its letters keep their size.
Page layOutPage(const std::string& text, const TextLook& look, float width);

}  // namespace engine
