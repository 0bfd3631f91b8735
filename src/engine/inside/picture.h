#pragma once

#include <array>

#include "engine/inside/pixels.h"
#include "engine/sprites.h"

namespace engine {

// A sprite as assets/sprites.xml defines it.
struct Sprite::Picture {
  std::string name;
  Vec2 size;
  std::string emoji, svg;
  std::string back;  // an SVG behind it; without one a plate of `backTint`
  Colour backTint{1, 1, 1, 0};
  Colour tint;
  std::string badge;              // small, in the corner
  std::string words;              // large, in the middle
  std::array<float, 4> border{};  // left, right, top, bottom: edges that keep their size
  bool missing = false;

  bool hasLetters() const { return !emoji.empty() || !badge.empty() || !words.empty() || missing; }
  bool isPlain() const { return !hasLetters() && svg.empty() && back.empty(); }  // one colour
  bool stretches() const { return border != std::array<float, 4>{}; }
};

Vec2 svgSize(const std::string& name);  // (0, 0) when there is no such file

// Draws a picture of `width` x `height` pixels. `size` is in units; it matters for pictures with a border.
// Pictures without letters may be drawn on any thread.
Pixels drawPicture(const Sprite::Picture& picture, Vec2 size, int width, int height);

// These change a picture after it has been drawn.
void makeGrey(const Pixels& pixels);
void dissolve(const Pixels& pixels, float gone);  // 0..1
void mirror(const Pixels& pixels);                // left for right

}  // namespace engine
