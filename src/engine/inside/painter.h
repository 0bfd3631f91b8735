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

// Converts an object's own units, counted from its middle with y up, to the screen's.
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

// The size of a text in units. With a width it wraps, without one it does not. Results are cached.
Vec2 measureText(const std::string& text, const TextLook& look, float width = 0);

// The x of the caret before each character of a single line and behind the last one, from the line's left
// end.
std::vector<float> caretPlaces(const std::string& text, TextLook look);

// Draws pictures and texts on the screen. For the engine only.
//
// A picture that has the size of its texture is copied pixel by pixel. A stretched one gets other pixels
// where the renderer cuts it, so it is redrawn whole or not at all. Turned pictures, and those with a slanted
// clip, are drawn in pieces of at most 350 x 350 pixels, from textures at most 2000 wide: with larger ones
// the software renderer crashes. A picture that is mirrored, but not turning, has a texture of its own, as
// drawing turned ones is slow.
//
// Textures of pictures and stretched frames are made once, for the size at which they are drawn. Those
// without letters are made in parallel at the end of the frame, and one that fills the screen in strips. What
// an effect enlarges has a texture for its size without the effect. While a camera zooms in, textures are
// stretched; after 8 frames at one size new ones are made: a few texts and pictures with letters a frame, all
// other pictures on other threads, while the stretched ones are still drawn. What is outside the clip, or has
// no finite place or size, is skipped before its text is made. Cairo's pixels are premultiplied; they get
// straight alpha when a texture is made.
class Painter {
 public:
  explicit Painter(SDL_Window* window);
  ~Painter();

  // In a `patient` frame, some pictures may still be stretched from a texture of another size.
  void begin(Colour background, bool patient = true);
  void end();  // only this draws, and just what differs from the last frame

  void drawAgain();  // the whole last frame: the window may have lost it

  // How much an effect enlarges what is drawn next. Its textures are made for the size without the effect,
  // and stretched.
  void setEnlargement(float grown);

  // Cuts everything that is drawn until `unclip` to the area between these corners, in screen units, and to
  // that of earlier clips.
  void clip(const std::array<Vec2, 4>& corners);
  void unclip();

  // Both are drawn around the origin of `place`.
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

  // An upright box between two corners. It fills whole pixels, so that there is no seam between two adjacent
  // boxes.
  void box(Vec2 from, Vec2 to, const Affine& place, Colour colour, float opacity = 1);

  // The last frame: as ARGB pixels, row by row; as a PNG file.
  std::vector<uint32_t> pixels() const;
  void save(const std::string& path) const;

 private:
  struct Workshop;
  std::unique_ptr<Workshop> workshop_;
};

}  // namespace engine
