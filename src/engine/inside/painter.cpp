#include "engine/inside/painter.h"

#include <SDL.h>
#include <SDL_image.h>

#include "engine/camera.h"
#include "engine/inside/renderer.h"
#include "engine/inside/shapes.h"
#include "engine/inside/texture_store.h"
#include "engine/log.h"

namespace engine {
namespace {

// The software renderer miscounts in larger turned pieces and textures.
constexpr float longestPieceEdge = 350;
constexpr int longestTurned = 2000, longestUpright = 4096;
constexpr float largestLetters = 200;  // pixels
constexpr Colour unavailable{0, 1, 1, 1};
constexpr int dissolveSteps = 25;

Uint8 byte(float channel) { return Uint8(std::lround(ratio(channel) * 255)); }

bool finite(Vec2 v) { return std::isfinite(v.x) && std::isfinite(v.y); }

// A rectangle of units around a middle, as it comes to stand in the window.
struct Placed {
  Affine window;
  Vec2 sharpness;  // pixels of a unit
  bool upright;

  std::array<Vec2, 4> corners(Vec2 size) const {
    const Vec2 half = size * 0.5f;
    return {window({-half.x, half.y}), window({half.x, half.y}), window({half.x, -half.y}),
            window({-half.x, -half.y})};
  }
  // The most pixels that its texture may be long.
  int longest() const { return upright ? longestUpright : longestTurned; }
};

}  // namespace

struct Painter::Workshop {
  explicit Workshop(SDL_Renderer* renderer) : renderer(renderer), textures(renderer) {
    SDL_RendererInfo info;
    processorDraws = SDL_GetRendererInfo(renderer, &info) == 0 && info.flags & SDL_RENDERER_SOFTWARE;
  }

  SDL_Renderer* renderer;
  bool processorDraws;
  TextureStore textures;
  float scale = 1, left = 0, top = 0;  // of the screen's units in the window
  float grown = 1;
  std::vector<Clip> clips;

  struct Kept {
    Owned<SDL_Texture, SDL_DestroyTexture> texture;
    std::vector<int> numbers;
    Vec2 size;
    int frame = 0;  // when it was made
  } kept;

  const Clip& clip() const { return clips.back(); }
  Affine toWindow(const Affine& place) const {
    return Affine{scale, 0, 0, -scale, left, top + screenSize().y * scale} * place;
  }
  std::optional<Placed> place(Vec2 size, const Affine& place) const;
  Owned<SDL_Surface, SDL_FreeSurface> shot() const;  // all that is drawn so far

  void draw(SDL_Texture* texture, const Outline& shape);
  void drawUpright(SDL_Texture* texture, const Rect& whole, const Rect& part, Colour colour);
  void drawUpright(const Made& made, const Rect& whole, const Rect& part, Colour colour);
  void drawPieces(SDL_Texture* texture, const Outline& shape, Vec2 size);
};

Owned<SDL_Surface, SDL_FreeSurface> Painter::Workshop::shot() const {
  int width = 0, height = 0;
  SDL_GetRendererOutputSize(renderer, &width, &height);
  Owned<SDL_Surface, SDL_FreeSurface> shot(
      SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888));
  if (!shot ||
      SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_ARGB8888, shot->pixels, shot->pitch) != 0)
    throw std::runtime_error(std::string("the picture cannot be read: ") + SDL_GetError());
  return shot;
}

// None when nothing of it can be seen.
std::optional<Placed> Painter::Workshop::place(Vec2 size, const Affine& place) const {
  if (!(size.x > 0 && size.y > 0 && finite(size))) return std::nullopt;
  const Affine window = toWindow(place);
  const Placed placed{window,
                      {std::hypot(window.xx, window.yx), std::hypot(window.xy, window.yy)},
                      window.upright() && window.xx > 0 && window.yy < 0 && clip().upright()};
  const auto corners = placed.corners(size);
  if (!std::all_of(corners.begin(), corners.end(), finite)) return std::nullopt;
  if (boundsOf(corners).cut(clip().bounds()).empty()) return std::nullopt;
  return placed;
}

void Painter::Workshop::draw(SDL_Texture* texture, const Outline& shape) {
  if (shape.size() < 3) return;
  static std::vector<SDL_Vertex> corners;
  static std::vector<int> order;
  corners.clear();
  order.clear();
  for (const auto& [at, uv, c] : shape) {
    corners.push_back(
        {{at.x, at.y}, {byte(c.r), byte(c.g), byte(c.b), byte(c.a)}, {ratio(uv.x), ratio(uv.y)}});
  }
  for (int k = 2; k < int(shape.size()); ++k) order.insert(order.end(), {0, k - 1, k});
  if (SDL_RenderGeometry(renderer, texture, corners.data(), int(corners.size()), order.data(),
                         int(order.size())) != 0)
    reportFault("painter", SDL_GetError());
}

// `whole` is where all of the texture would stand.
void Painter::Workshop::drawUpright(SDL_Texture* texture, const Rect& whole, const Rect& part,
                                    Colour colour) {
  const Rect seen = part.cut(clip().bounds());
  if (seen.empty()) return;
  if (!texture && colour.a >= 1) {  // as geometry it would be mixed with what lies below
    SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_NONE);
    SDL_SetRenderDrawColor(renderer, byte(colour.r), byte(colour.g), byte(colour.b), 255);
    const SDL_FRect rect{seen.left, seen.top, seen.right - seen.left, seen.bottom - seen.top};
    SDL_RenderFillRectF(renderer, &rect);
    SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_BLEND);
    return;
  }
  const auto u = [&](float x) { return (x - whole.left) / (whole.right - whole.left); };
  const auto v = [&](float y) { return (y - whole.top) / (whole.bottom - whole.top); };
  // In this order the software renderer knows it for a rectangle and copies it ten times as fast.
  draw(texture, {{{seen.left, seen.top}, {u(seen.left), v(seen.top)}, colour},
                 {{seen.right, seen.top}, {u(seen.right), v(seen.top)}, colour},
                 {{seen.right, seen.bottom}, {u(seen.right), v(seen.bottom)}, colour},
                 {{seen.left, seen.bottom}, {u(seen.left), v(seen.bottom)}, colour}});
}

// Where nothing shines through, the processor copies, which takes a fifth of the time.
void Painter::Workshop::drawUpright(const Made& made, const Rect& whole, const Rect& part, Colour colour) {
  constexpr float worthIt = 2000;  // pixels
  const Rect& solid = made.solid;
  const float width = solid.right - solid.left, height = solid.bottom - solid.top;
  if (!processorDraws || colour.a < 1 || solid.empty() || width * height < worthIt)
    return drawUpright(made.texture, whole, part, colour);
  const auto copy = [&](const Rect& which) {
    SDL_SetTextureBlendMode(made.texture, SDL_BLENDMODE_NONE);
    drawUpright(made.texture, whole, which, colour);
    SDL_SetTextureBlendMode(made.texture, SDL_BLENDMODE_BLEND);
  };
  if (int(width) == made.width && int(height) == made.height) return copy(part);
  const bool stretched =
      whole.right - whole.left != float(made.width) || whole.bottom - whole.top != float(made.height);
  if (stretched) return drawUpright(made.texture, whole, part, colour);
  const Rect inner{whole.left + solid.left, whole.top + solid.top, whole.left + solid.right,
                   whole.top + solid.bottom};
  copy(inner.cut(part));
  for (const Rect& side : {Rect{whole.left, whole.top, whole.right, inner.top},
                           Rect{whole.left, inner.bottom, whole.right, whole.bottom},
                           Rect{whole.left, inner.top, inner.left, inner.bottom},
                           Rect{inner.right, inner.top, whole.right, inner.bottom}})
    drawUpright(made.texture, whole, side.cut(part), colour);
}

// `size` is how large the whole texture is drawn, in pixels.
void Painter::Workshop::drawPieces(SDL_Texture* texture, const Outline& shape, Vec2 size) {
  const auto pieces = [](float length) {
    return std::clamp(std::ceil(length / longestPieceEdge), 1.0f, 64.0f);
  };
  const float across = pieces(size.x), up = pieces(size.y);
  for (float y = 0; y < up; ++y)
    for (float x = 0; x < across; ++x)
      draw(texture,
           clip().cut(cutShape(shape, {x / across, y / up, (x + 1) / across, (y + 1) / up}, &Corner::uv)));
}

Painter::Painter(SDL_Window* window) {
  SDL_Renderer* renderer = makeRenderer(window);
  SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_BLEND);
  workshop_ = std::make_unique<Workshop>(renderer);
}

Painter::~Painter() {
  SDL_Renderer* renderer = workshop_->renderer;
  workshop_.reset();
  SDL_DestroyRenderer(renderer);
}

void Painter::begin(Colour background, bool patient) {
  auto& w = *workshop_;
  int width = 0, height = 0;
  SDL_GetRendererOutputSize(w.renderer, &width, &height);
  const Vec2 size = screenSize();
  w.scale = std::max(0.01f, std::min(float(width) / size.x, float(height) / size.y));
  w.left = std::round((float(width) - size.x * w.scale) / 2);
  w.top = std::round((float(height) - size.y * w.scale) / 2);
  w.textures.beginFrame(patient);
  const Rect screen{w.left, w.top, std::round(w.left + size.x * w.scale),
                    std::round(w.top + size.y * w.scale)};
  w.clips = {Clip(screen)};
  if (screen.left > 0 || screen.top > 0) {
    SDL_SetRenderDrawColor(w.renderer, 0, 0, 0, 255);
    SDL_RenderClear(w.renderer);
  }
  background.a = 1;
  w.drawUpright(nullptr, screen, screen, background);
}

void Painter::end() {
  SDL_RenderPresent(workshop_->renderer);
  workshop_->textures.endFrame();
}

void Painter::keep(const std::vector<int>& numbers) {
  auto& w = *workshop_;
  if (!w.textures.settled()) return;
  const auto shot = w.shot();
  w.kept = {decltype(Workshop::Kept::texture)(SDL_CreateTextureFromSurface(w.renderer, shot.get())),
            numbers,
            {float(shot->w), float(shot->h)},
            w.textures.frame()};
  if (w.kept.texture) SDL_SetTextureBlendMode(w.kept.texture.get(), SDL_BLENDMODE_NONE);
}

bool Painter::drawKept(const std::vector<int>& numbers) {
  auto& w = *workshop_;
  int width = 0, height = 0;
  SDL_GetRendererOutputSize(w.renderer, &width, &height);
  if (!w.kept.texture || w.kept.numbers != numbers || !(w.kept.size == Vec2{float(width), float(height)}))
    return false;
  SDL_RenderCopy(w.renderer, w.kept.texture.get(), nullptr, nullptr);
  w.textures.hold(w.kept.frame);
  return true;
}

void Painter::setGrown(float grown) { workshop_->grown = std::max(0.05f, grown); }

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
  const bool copied = placed->upright && parts.size() == 1 && parts[0].size() == 4;
  const Vec2 pixels{size.x * placed->sharpness.x, size.y * placed->sharpness.y};
  const float shrink = std::min(1.0f, float(placed->longest()) / std::max({pixels.x, pixels.y, 1.0f}));
  const int width = std::max(1, int(std::lround(pixels.x * shrink / w.grown)));
  const int height = std::max(1, int(std::lround(pixels.y * shrink / w.grown)));

  static const Made plain{};
  const Made* made = &plain;
  if (!picture.isPlain() || gone > 0 || !copied) {
    const auto quarters = [&](float length) {
      return picture.stretches() ? int(std::lround(length * 4)) : 0;
    };
    const int dissolved = int(std::lround(gone * dissolveSteps));
    auto& sizes = w.textures.of({&picture, quarters(size.x), quarters(size.y), dissolved, grey});
    made = &w.textures.get(sizes, {width, height}, placed->longest(), [&] {
      Pixels drawn = drawPicture(picture, size, width, height);
      if (grey) makeGrey(drawn);
      if (dissolved > 0) dissolve(drawn, float(dissolved) / dissolveSteps);
      return Lettering{std::move(drawn), {}};
    });
  } else {
    tint = picture.backTint * tint;
  }

  if (copied) {
    // On whole pixels, so that it is as sharp as it was made.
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
  const Made& made =
      w.textures.get(w.textures.of(TextKey{text, look, room, colour}), {wanted, 0}, placed->longest(),
                     [&] { return drawText(text, look, room, colour, sharpness); });
  if (!made.texture) return;

  const float unit = steps / float(made.sharpness.across);  // of one of its pixels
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
    w.drawUpright(made.texture, whole, whole, tint);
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

void Painter::save(const std::string& path) {
  if (IMG_SavePNG(workshop_->shot().get(), path.c_str()) != 0)
    throw std::runtime_error("cannot save " + path + ": " + SDL_GetError());
}

}  // namespace engine
