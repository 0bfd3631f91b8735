#pragma once

#include "engine/maths.h"

namespace engine {

class Object;

// A width or height as a scene file gives it: "300", "50%", "100%-20", "rest" or nothing.
struct Measure {
  enum class Kind { natural, set, rest } kind = Kind::natural;
  float part = 0, units = 0;  // a fraction of the parent's inside, and units added to it
  friend bool operator==(const Measure&, const Measure&) = default;
};

struct Margins {
  int left = 0, right = 0, top = 0, bottom = 0;
  friend bool operator==(const Margins&, const Margins&) = default;
};

// How an object gets its size and arranges its children.
enum class Shape { panel, layer, column, row, grid, picture, words };

// The layout attributes of an object.
struct Box {
  Shape shape = Shape::panel;
  Measure width, height;
  Vec2 at;  // -1 left and bottom .. 1 right and top: this point of it stands on the same point of its parent
  Margins margins;
  int spacing = 0;
  Vec2 align;  // of the children, as `at`
  Vec2 cell;
  int columns = 0;  // of a grid; 0: as many as fit
  bool clip = false;
  friend bool operator==(const Box&, const Box&) = default;
};

// Called when something changes that the layout depends on.
void layoutChanged();

// Brings the place and size of an object up to date.
void layOut(const Object& object);

}  // namespace engine
