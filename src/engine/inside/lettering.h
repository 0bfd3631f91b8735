#pragma once

#include "engine/inside/painter.h"
#include "engine/inside/pixels.h"

namespace engine {

// A text drawn for one sharpness. `middle` is where the pixels' middle stands, in pixels from that of the
// room, x right and y down.
struct Lettering {
  Pixels pixels;  // empty when there is nothing to see
  Vec2 middle;
};

// Smaller when the room is too small, down to 70 % but not below 11 units; then cut with "…".
Lettering drawText(const std::string& text, const TextLook& look, Vec2 room, Colour colour,
                   float pixelsPerUnit);

}  // namespace engine
