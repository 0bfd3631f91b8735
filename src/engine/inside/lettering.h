#pragma once

#include "engine/inside/painter.h"
#include "engine/inside/pixels.h"

namespace engine {

// A text drawn for one resolution. `middle` is the offset of the pixels' middle from the middle of the room,
// in pixels, x right and y down.
struct Lettering {
  Pixels pixels;  // empty when there is nothing to see
  Vec2 middle;
};

// Draws a text. When the room is too small the letters shrink, down to 70 % but not below 11 units; what
// still does not fit is cut with "…".
Lettering drawText(const std::string& text, const TextLook& look, Vec2 room, Colour colour,
                   float pixelsPerUnit);

}  // namespace engine
