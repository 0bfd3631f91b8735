#pragma once

#include <array>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/maths.h"
#include "engine/sprites.h"

struct SDL_Window;

namespace engine {

// From an object's own units, counted from its middle with y up, to the screen's.
struct Affine {
  float xx = 1, xy = 0, yx = 0, yy = 1, x = 0, y = 0;

  Vec2 operator()(Vec2 p) const { return {xx * p.x + xy * p.y + x, yx * p.x + yy * p.y + y}; }
  friend Affine operator*(const Affine& outer, const Affine& inner) {
    return {
        outer.xx * inner.xx + outer.xy * inner.yx,         outer.xx * inner.xy + outer.xy * inner.yy,
        outer.yx * inner.xx + outer.yy * inner.yx,         outer.yx * inner.xy + outer.yy * inner.yy,
        outer.xx * inner.x + outer.xy * inner.y + outer.x, outer.yx * inner.x + outer.yy * inner.y + outer.y};
  }
  bool upright() const { return xy == 0 && yx == 0; }
};

enum class FillWay { right, left, up, down, clockwise, counterclockwise };

struct PictureLook {
  Colour tint{};
  float fill = 1;
  FillWay fillWay = FillWay::right;
  float dissolve = 0;  // 0 whole .. 100 gone
};

enum class Align { left, centre, right, start };  // start: the side where its lines begin

struct TextLook {
  float size = 15;
  bool bold = false;
  bool serif = false;  // for titles
  bool wrap = true;
  Align align = Align::left;
  bool top = false;  // begins at the top of its room, else in the middle
  float edge = 0;    // width of a thin dark outline, in units
  friend bool operator==(const TextLook&, const TextLook&) = default;
};

// How much room a text takes. Without a width it stands in one line for each of its own; with one it wraps.
// Both answers are remembered.
Vec2 measureText(const std::string& text, const TextLook& look, float width = 0);

// Where a caret stands before each character of a single line and behind the last one, from its left end.
std::vector<float> caretPlaces(const std::string& text, TextLook look);

// Puts pictures and texts on the screen. Private to the engine.
//
// Pictures of their own size are copied pixel by pixel; a stretched one comes out otherwise where the
// renderer cuts it, so it is drawn whole or not at all. Turned and slantwise clipped pictures go in pieces of
// at most 350 x 350 pixels, from textures at most 2000 wide: with larger ones the software renderer crashes.
// One that is mirrored at rest has a texture of its own, as turned ones are dear.
//
// Pictures and stretched frames are made once, at the size drawn, those without letters side by side on all
// cores at the frame's end, one that fills the screen in strips; what an effect makes grow is made for its
// size at rest. While a camera comes nearer they are stretched, and after 8 frames of rest made anew: texts a
// few a frame, pictures without letters on other cores, while the frames go on with the stretched ones. What
// the clip hides, or has no finite place or size, is skipped before its text is made. Cairo's pixels are
// premultiplied; they are straightened when a texture is made.
class Painter {
 public:
  explicit Painter(SDL_Window* window);
  ~Painter();

  // Of a patient frame some pictures may still have their last size.
  void begin(Colour background, bool patient = true);
  void end();  // only now something is drawn, where it differs from the last frame

  void drawAgain();  // the last frame, all of it: the window may have lost it

  // How much larger than at rest the next ones are drawn: they are made for that size and stretched.
  void setGrown(float grown);

  // The four corners, in screen units, of what everything until `unclip` is cut to, besides earlier clips.
  void clip(const std::array<Vec2, 4>& corners);
  void unclip();

  // Both stand around the middle of `place`.
  void picture(const Sprite& sprite, Vec2 size, const Affine& place, const PictureLook& look,
               float opacity = 1);
  void text(const std::string& text, const TextLook& look, Vec2 room, const Affine& place, Colour colour,
            float opacity = 1);

  // A band of colour, for trails: corners in screen units, two for each point of the way.
  struct BandPoint {
    Vec2 left, right;
    Colour colour;
  };
  void band(std::span<const BandPoint> points);

  // An upright box between two corners, on whole pixels: of two side by side no seam is seen.
  void box(Vec2 from, Vec2 to, const Affine& place, Colour colour, float opacity = 1);

  // The picture drawn last: row by row, as ARGB; as PNG.
  std::vector<uint32_t> pixels() const;
  void save(const std::string& path) const;

 private:
  struct Workshop;
  std::unique_ptr<Workshop> workshop_;
};

}  // namespace engine
