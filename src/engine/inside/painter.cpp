#include "engine/inside/painter.h"

#include <SDL.h>
#include <SDL_image.h>

#include "engine/camera.h"
#include "engine/inside/renderer.h"
#include "engine/inside/sheet.h"
#include "engine/inside/texture_store.h"
#include "engine/log.h"

namespace engine {
namespace {

// With larger turned pieces and textures SDL's software renderer fails.
constexpr float longestPieceEdge = 350;
constexpr int longestTurned = 2000, longestUpright = 4096;
constexpr float largestLetters = 200;  // pixels
constexpr Colour unavailable{0, 1, 1, 1};
constexpr int dissolveSteps = 25;

bool finite(Vec2 v) { return std::isfinite(v.x) && std::isfinite(v.y); }

// A rectangle in units around its middle, as it is placed in the window.
struct Placed {
  Affine window;
  Vec2 sharpness;          // pixels per unit
  bool upright, mirrored;  // mirrored: upright, with left and right exchanged

  std::array<Vec2, 4> corners(Vec2 size) const {
    const Vec2 half = size * 0.5f;
    return {window({-half.x, half.y}), window({half.x, half.y}), window({half.x, -half.y}),
            window({-half.x, -half.y})};
  }
  // The longest side that its texture may have, in pixels.
  int longest() const { return upright ? longestUpright : longestTurned; }
};

}  // namespace

struct Painter::Workshop {
  explicit Workshop(SDL_Renderer* renderer) : renderer(renderer), sheet(renderer), textures(renderer) {}

  SDL_Renderer* renderer;
  Sheet sheet;
  TextureStore textures;
  float scale = 1, left = 0, top = 0;  // from screen units to window pixels
  float grown = 1;
  std::vector<Clip> clips;

  const Clip& clip() const { return clips.back(); }
  Affine toWindow(const Affine& place) const {
    return Affine{scale, 0, 0, -scale, left, top + screenSize().y * scale} * place;
  }
  std::optional<Placed> place(Vec2 size, const Affine& place) const;

  void drawUpright(const StoredTexture& made, const Rect& whole, const Rect& part, Colour colour);
  void drawPieces(SDL_Texture* texture, const Outline& shape, Vec2 size);
};

// Returns nothing when no part of the rectangle is visible.
std::optional<Placed> Painter::Workshop::place(Vec2 size, const Affine& place) const {
  if (!(size.x > 0 && size.y > 0 && finite(size))) return std::nullopt;
  const Affine window = toWindow(place);
  const bool straight = window.upright() && window.yy < 0 && clip().upright();
  const Placed placed{window,
                      {std::hypot(window.xx, window.yx), std::hypot(window.xy, window.yy)},
                      straight && window.xx > 0,
                      straight && window.xx == window.yy};  // a card that is turning over is narrower
  const auto corners = placed.corners(size);
  if (!std::all_of(corners.begin(), corners.end(), finite)) return std::nullopt;
  if (boundsOf(corners).cut(clip().bounds()).empty()) return std::nullopt;
  return placed;
}

// Opaque parts are copied instead of blended, which takes the software renderer a fifth of the time.
void Painter::Workshop::drawUpright(const StoredTexture& made, const Rect& whole, const Rect& part,
                                    Colour colour) {
  constexpr float worthIt = 2000;  // pixels
  const Rect& solid = made.solid;
  const float width = solid.right - solid.left, height = solid.bottom - solid.top;
  const auto put = [&](const Rect& some, bool isSolid) {
    sheet.rectangle(made.texture, whole, some.cut(part).cut(clip().bounds()), colour, isSolid);
  };
  if (colour.a < 1) return put(whole, false);
  if (!made.texture || (int(width) == made.width && int(height) == made.height)) return put(whole, true);
  const bool stretched =
      whole.right - whole.left != float(made.width) || whole.bottom - whole.top != float(made.height);
  if (!sheet.processorDraws() || stretched || solid.empty() || width * height < worthIt)
    return put(whole, false);
  const Rect inner{whole.left + solid.left, whole.top + solid.top, whole.left + solid.right,
                   whole.top + solid.bottom};
  put(inner, true);
  for (const Rect& side : {Rect{whole.left, whole.top, whole.right, inner.top},
                           Rect{whole.left, inner.bottom, whole.right, whole.bottom},
                           Rect{whole.left, inner.top, inner.left, inner.bottom},
                           Rect{inner.right, inner.top, whole.right, inner.bottom}})
    put(side, false);
}

// `size` is how large the whole texture is drawn, in pixels.
void Painter::Workshop::drawPieces(SDL_Texture* texture, const Outline& shape, Vec2 size) {
  const auto pieces = [](float length) {
    return std::clamp(std::ceil(length / longestPieceEdge), 1.0f, 64.0f);
  };
  const float across = pieces(size.x), up = pieces(size.y);
  for (float y = 0; y < up; ++y)
    for (float x = 0; x < across; ++x)
      sheet.shape(texture, clip().cut(cutShape(shape, {x / across, y / up, (x + 1) / across, (y + 1) / up},
                                               &Corner::uv)));
}

Painter::Painter(SDL_Window* window) : workshop_(std::make_unique<Workshop>(makeRenderer(window))) {}

Painter::~Painter() {
  SDL_Renderer* renderer = workshop_->renderer;
  workshop_.reset();
  SDL_DestroyRenderer(renderer);
}

void Painter::begin(Colour background, bool patient) {
  auto& w = *workshop_;
  w.sheet.begin();
  const Vec2 size = screenSize(), window{float(w.sheet.size().x), float(w.sheet.size().y)};
  w.scale = std::max(0.01f, std::min(window.x / size.x, window.y / size.y));
  w.left = std::round((window.x - size.x * w.scale) / 2);
  w.top = std::round((window.y - size.y * w.scale) / 2);
  w.textures.beginFrame(patient);
  const Rect screen{w.left, w.top, std::round(w.left + size.x * w.scale),
                    std::round(w.top + size.y * w.scale)};
  w.clips = {Clip(screen)};
  background.a = 1;
  w.drawUpright({}, screen, screen, background);
}

void Painter::end() {
  workshop_->textures.finish();
  workshop_->sheet.end();
  workshop_->textures.endFrame();
}

void Painter::drawAgain() { workshop_->sheet.drawAll(); }

void Painter::setEnlargement(float grown) { workshop_->grown = std::max(0.05f, grown); }

void Painter::clip(const std::array<Vec2, 4>& corners) {
  auto& w = *workshop_;
  auto points = corners;
  for (Vec2& point : points) point = w.toWindow({})(point);
  w.clips.push_back(w.clip().within(points));
}

void Painter::unclip() {
  if (workshop_->clips.size() > 1) workshop_->clips.pop_back();
}

void Painter::picture(const Sprite& sprite, Vec2 size, const Affine& place, const PictureLook& look,
                      float opacity) {
  auto& w = *workshop_;
  const float fill = ratio(look.fill), gone = ratio(look.dissolve / 100);
  Colour tint{ratio(look.tint.r), ratio(look.tint.g), ratio(look.tint.b),
              ratio(look.tint.a) * ratio(opacity)};
  if (sprite.empty() || tint.a <= 0 || fill <= 0 || gone >= 1) return;
  const auto placed = w.place(size, place);
  if (!placed) return;

  const bool grey = tint.r == unavailable.r && tint.g == unavailable.g && tint.b == unavailable.b;
  if (grey) tint = {1, 1, 1, tint.a};
  const auto& picture = *sprite.picture();
  const auto parts = filledParts(fill, look.fillWay);
  const bool mirrored = placed->mirrored && fill == 1;
  const bool copied = (placed->upright || mirrored) && parts.size() == 1 && parts[0].size() == 4;
  const Vec2 pixels{size.x * placed->sharpness.x, size.y * placed->sharpness.y};
  // The resolution is the same in both directions: otherwise a picture that is first drawn on a turning card
  // would be made for a narrow strip.
  const float sharpness = std::max(placed->sharpness.x, placed->sharpness.y);
  const float longest = std::max({size.x * sharpness, size.y * sharpness, 1.0f});
  const float perUnit = sharpness * std::min(1.0f, float(placed->longest()) / longest) / w.grown;
  const int width = std::max(1, int(std::lround(size.x * perUnit)));
  const int height = std::max(1, int(std::lround(size.y * perUnit)));

  static const StoredTexture plain{};
  const StoredTexture* made = &plain;
  if (!picture.isPlain() || gone > 0 || !copied) {
    const auto quarters = [&](float length) {
      return picture.stretches() ? int(std::lround(length * 4)) : 0;
    };
    const int dissolved = int(std::lround(gone * dissolveSteps));
    auto& sizes = w.textures.of({&picture, quarters(size.x), quarters(size.y), dissolved, grey, mirrored});
    const auto draw = [&picture, size, width, height, grey, dissolved, mirrored] {
      Pixels drawn = drawPicture(picture, size, width, height);
      if (grey) makeGrey(drawn);
      if (dissolved > 0) dissolve(drawn, float(dissolved) / dissolveSteps);
      if (mirrored) mirror(drawn);
      return drawn;
    };
    made = picture.hasLetters() ? &w.textures.get(sizes, {width, height}, placed->longest(),
                                                  [&] {
                                                    return Lettering{draw(), {}};
                                                  })
                                : &w.textures.getLater(sizes, {width, height}, placed->longest(), draw);
  } else {
    tint = picture.backTint * tint;
  }

  if (copied) {
    // On whole pixels, so that the picture stays as sharp as its texture.
    const float wide = std::max(1.0f, std::round(pixels.x)), high = std::max(1.0f, std::round(pixels.y));
    const float left = std::round(placed->window.x - wide / 2), top = std::round(placed->window.y - high / 2);
    const Vec2 from = parts[0][0], to = parts[0][2];
    w.drawUpright(*made, {left, top, left + wide, top + high},
                  {left + std::round(from.x * wide), top + std::round(from.y * high),
                   left + std::round(to.x * wide), top + std::round(to.y * high)},
                  tint);
    return;
  }
  for (const auto& part : parts) {
    Outline shape;
    for (Vec2 uv : part)
      shape.push_back({placed->window({(uv.x - 0.5f) * size.x, (0.5f - uv.y) * size.y}), uv, tint});
    w.drawPieces(made->texture, shape, pixels);
  }
}

void Painter::text(const std::string& text, const TextLook& look, Vec2 room, const Affine& place,
                   Colour colour, float opacity) {
  auto& w = *workshop_;
  const Colour tint{1, 1, 1, ratio(opacity)};
  if (text.empty() || tint.a <= 0 || colour.a <= 0 || !(look.size > 0) || !std::isfinite(look.size)) return;
  const auto placed = w.place(room, place);
  if (!placed) return;

  const float needed = std::max(placed->sharpness.x, placed->sharpness.y) / w.grown;
  const float longest = std::max(room.x, room.y) + look.size * 2;
  const float sharpness = std::min({needed, largestLetters / look.size, float(placed->longest()) / longest});
  if (!(sharpness > 0.01f)) return;
  constexpr float steps = 1024;
  const int wanted = int(std::lround(sharpness * steps));
  const StoredTexture& made =
      w.textures.get(w.textures.of(TextKey{text, look, room, colour}), {wanted, 0}, placed->longest(),
                     [&] { return drawText(text, look, room, colour, sharpness); });
  if (!made.texture) return;

  const float unit = steps / float(made.sharpness.across);  // units per pixel of the texture
  const Vec2 size = Vec2{float(made.width), float(made.height)} * unit;
  const Vec2 middle = Vec2{made.middle.x, -made.middle.y} * unit;
  Vec2 pixels{size.x * placed->sharpness.x, size.y * placed->sharpness.y};
  if (placed->upright) {
    const auto close = [](float a, float b) { return std::abs(a - b) < 1; };
    if (close(pixels.x, float(made.width)) && close(pixels.y, float(made.height)))
      pixels = {float(made.width), float(made.height)};
    const Vec2 at = placed->window(middle);
    const float left = std::round(at.x - pixels.x / 2), top = std::round(at.y - pixels.y / 2);
    const Rect whole{left, top, left + pixels.x, top + pixels.y};
    w.drawUpright(made, whole, whole, tint);
    return;
  }
  Outline shape;
  for (Vec2 uv : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}})
    shape.push_back(
        {placed->window(middle + Vec2{(uv.x - 0.5f) * size.x, (0.5f - uv.y) * size.y}), uv, tint});
  w.drawPieces(made.texture, shape, pixels);
}

void Painter::band(std::span<const BandPoint> points) {
  auto& w = *workshop_;
  const Affine window = w.toWindow({});
  for (size_t k = 1; k < points.size(); ++k) {
    const auto &a = points[k - 1], &b = points[k];
    const Outline shape{{window(a.left), {0, 0}, a.colour},
                        {window(a.right), {1, 0}, a.colour},
                        {window(b.right), {1, 1}, b.colour},
                        {window(b.left), {0, 1}, b.colour}};
    if (!std::all_of(shape.begin(), shape.end(), [](const Corner& c) { return finite(c.at); })) continue;
    const auto length = [&](int from, int to) {
      return (shape[size_t(to)].at - shape[size_t(from)].at).length();
    };
    w.drawPieces(nullptr, shape,
                 {std::max(length(0, 1), length(3, 2)), std::max(length(0, 3), length(1, 2))});
  }
}

void Painter::box(Vec2 from, Vec2 to, const Affine& place, Colour colour, float opacity) {
  auto& w = *workshop_;
  const Affine window = w.toWindow(place);
  const Vec2 corners[] = {window(from), window(to)};
  if (!finite(corners[0]) || !finite(corners[1])) return;
  const Rect bounds = boundsOf(corners);
  const Rect whole{std::round(bounds.left), std::round(bounds.top), std::round(bounds.right),
                   std::round(bounds.bottom)};
  colour.a *= ratio(opacity);
  w.drawUpright({}, whole, whole, colour);
}

std::vector<uint32_t> Painter::pixels() const {
  const SDL_Point size = workshop_->sheet.size();
  std::vector<uint32_t> pixels(size_t(size.x) * size_t(size.y));
  if (SDL_RenderReadPixels(workshop_->renderer, nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.data(),
                           size.x * 4) != 0)
    throw std::runtime_error(std::string("the picture cannot be read: ") + SDL_GetError());
  return pixels;
}

void Painter::save(const std::string& path) const {
  const SDL_Point size = workshop_->sheet.size();
  auto read = pixels();
  const Owned<SDL_Surface, SDL_FreeSurface> shot(SDL_CreateRGBSurfaceWithFormatFrom(
      read.data(), size.x, size.y, 32, size.x * 4, SDL_PIXELFORMAT_ARGB8888));
  if (!shot || IMG_SavePNG(shot.get(), path.c_str()) != 0)
    throw std::runtime_error("cannot save " + path + ": " + SDL_GetError());
}

}  // namespace engine
