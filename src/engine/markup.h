#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/maths.h"

namespace engine {

// Prepares what other players typed: tags in it are shown, not obeyed, and it changes neither the line nor
// the direction of the game's own words around it.
std::string literal(std::string_view typed);

// A text without its colour tags, and the parts of it that they colour; later parts lie over earlier ones.
struct Marked {
  struct Part {
    size_t from, to;  // in bytes
    Colour colour;
  };
  std::string text;
  std::vector<Part> parts;
};
Marked readColourTags(std::string_view text);

}  // namespace engine
