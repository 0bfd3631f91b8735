#include "engine/painter.h"

#include <SDL.h>
#include <SDL_image.h>

#include "engine/lettering.h"
#include "engine/log.h"
#include "engine/picture.h"

namespace engine {
namespace {

constexpr float screenWidth = 960, screenHeight = 640;
// The software renderer miscounts in larger turned pieces and textures.
constexpr float longestPieceEdge = 350;
constexpr int longestTurnedTexture = 2000, longestTexture = 4096;
constexpr int mostPixelsRemade = 300'000;  // in one frame, of what another size can stand in for
constexpr int64_t mostPixelsKept = 10'000'000;
constexpr Colour unavailable{0, 1, 1, 1};
constexpr int dissolveSteps = 25;

struct Rect {
  float left, top, right, bottom;
  bool empty() const { return !(right > left && bottom > top); }
  Rect cut(const Rect& by) const {
    return {std::max(left, by.left), std::max(top, by.top), std::min(right, by.right),
            std::min(bottom, by.bottom)};
  }
  bool holds(const Rect& other) const {
    return other.left >= left && other.top >= top && other.right <= right && other.bottom <= bottom;
  }
};

// A corner of what is drawn: in window pixels, y down, and in the texture, 0..1.
struct Corner {
  Vec2 at, uv;
  Colour colour;
};
using Shape = std::vector<Corner>;

Corner between(const Corner& a, const Corner& b, float way) {
  return {a.at + (b.at - a.at) * way, a.uv + (b.uv - a.uv) * way, lerp(a.colour, b.colour, way)};
}

// Keeps the side of a convex shape where `inside` is not negative.
template <class Side>
Shape cutShape(const Shape& shape, Side inside) {
  Shape kept;
  for (size_t k = 0; k < shape.size(); ++k) {
    const Corner &here = shape[k], &next = shape[(k + 1) % shape.size()];
    const float a = inside(here), b = inside(next);
    if (a >= 0) kept.push_back(here);
    if ((a > 0 && b < 0) || (a < 0 && b > 0)) kept.push_back(between(here, next, a / (a - b)));
  }
  return kept;
}

Shape cutShape(Shape shape, const Rect& r, Vec2 Corner::*where) {
  shape = cutShape(shape, [&](const Corner& c) { return (c.*where).x - r.left; });
  shape = cutShape(shape, [&](const Corner& c) { return r.right - (c.*where).x; });
  shape = cutShape(shape, [&](const Corner& c) { return (c.*where).y - r.top; });
  return cutShape(shape, [&](const Corner& c) { return r.bottom - (c.*where).y; });
}

struct Clip {
  Rect bounds;
  std::vector<std::array<Vec2, 4>> slants;  // turned ones, in one winding
};

Rect boundsOf(std::span<const Vec2> points) {
  Rect r{points[0].x, points[0].y, points[0].x, points[0].y};
  for (Vec2 p : points)
    r = {std::min(r.left, p.x), std::min(r.top, p.y), std::max(r.right, p.x), std::max(r.bottom, p.y)};
  return r;
}

bool finite(const Affine& a) {
  return std::isfinite(a.xx) && std::isfinite(a.xy) && std::isfinite(a.yx) && std::isfinite(a.yy) &&
         std::isfinite(a.x) && std::isfinite(a.y);
}

void makeGrey(const Pixels& pixels) {
  for (int y = 0; y < heightOf(pixels); ++y) {
    uint32_t* row = rowOf(pixels, y);
    for (int x = 0; x < widthOf(pixels); ++x) {
      const uint32_t p = row[x];
      // Darker than the colours were: the lettering on a button is light.
      const uint32_t light = ((p >> 16 & 0xff) * 52 + (p >> 8 & 0xff) * 102 + (p & 0xff) * 20) >> 8;
      row[x] = (p & 0xff000000) | light * 0x010101;
    }
  }
  cairo_surface_mark_dirty(pixels.get());
}

// Holes that grow until nothing is left.
void dissolve(const Pixels& pixels, float gone) {
  const float grain = 12.0f / float(std::max({1, widthOf(pixels), heightOf(pixels)}));
  for (int y = 0; y < heightOf(pixels); ++y) {
    uint32_t* row = rowOf(pixels, y);
    for (int x = 0; x < widthOf(pixels); ++x) {
      const float here = noise(float(x) * grain, float(y) * grain) * 0.75f +
                         noise(float(x) * grain * 4, float(y) * grain * 4) * 0.25f;
      if (here * 0.9f + 0.05f < gone) row[x] = 0;
    }
  }
  cairo_surface_mark_dirty(pixels.get());
}

struct PictureKey {
  const Sprite::Picture* picture;
  int width, height;  // in units, for pictures whose border keeps its size
  int dissolved;
  bool grey;
  auto operator<=>(const PictureKey&) const = default;
};

struct TextKey {
  std::string text;
  TextLook look;
  Vec2 room;
  Colour colour;
};
struct TextView {
  std::string_view text;
  const TextLook& look;
  Vec2 room;
  Colour colour;
};
struct TextHash {
  using is_transparent = void;
  size_t operator()(const auto& key) const {
    const std::hash<float> number;
    return std::hash<std::string_view>()(key.text) ^ number(key.look.size) * 31 ^ number(key.room.x) * 131 ^
           number(key.colour.g) * 7;
  }
};
struct TextEqual {
  using is_transparent = void;
  bool operator()(const auto& a, const auto& b) const {
    return a.room.x == b.room.x && a.room.y == b.room.y && a.colour == b.colour && a.look == b.look &&
           std::string_view(a.text) == std::string_view(b.text);
  }
};

// A picture or a text as drawn for one size.
struct Made {
  SDL_Texture* texture = nullptr;  // none: nothing to see
  int across = 0, up = 0;          // the sharpness it was made for
  int width = 0, height = 0;
  Vec2 middle{};
  int frame = 0, lastFrame = 0;  // when it was made, and last drawn
};
struct Asked {
  int across, up, frame;
};
struct Sizes {
  std::vector<Made> made;
  std::vector<Asked> asked;  // lately, but not made yet
};

}  // namespace

struct Painter::Workshop {
  SDL_Renderer* renderer = nullptr;
  float scale = 1, left = 0, top = 0;  // of the 960 x 640 units in the window
  std::vector<Clip> clips;
  int frame = 0, remade = 0;
  int64_t kept = 0;
  std::map<PictureKey, Sizes> pictures;
  std::unordered_map<TextKey, Sizes, TextHash, TextEqual> texts;

  const Clip& clip() const { return clips.back(); }
  Affine toWindow(const Affine& place) const {
    return Affine{scale, 0, 0, -scale, left, top + screenHeight * scale} * place;
  }

  SDL_Texture* upload(const Pixels& pixels);
  void discard(Made& made);
  void discardOld();

  bool mayWait(Sizes& sizes, int across, int up) const;
  template <class Make>
  const Made* find(Sizes& sizes, int across, int up, int longest, Make make);

  void draw(SDL_Texture* texture, const Shape& shape);
  void drawUpright(SDL_Texture* texture, const Rect& whole, const Rect& part, Colour colour);
  void drawShape(SDL_Texture* texture, Shape shape);
  void drawPieces(SDL_Texture* texture, const Shape& shape, Vec2 size);
};

// Straight colours, as the renderers blend them.
SDL_Texture* Painter::Workshop::upload(const Pixels& pixels) {
  const int width = widthOf(pixels), height = heightOf(pixels);
  SDL_Texture* texture =
      SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height);
  if (!texture) throw std::runtime_error(std::string("no room for a picture: ") + SDL_GetError());
  std::vector<uint32_t> straight(size_t(width) * size_t(height));
  for (int y = 0; y < height; ++y) {
    const uint32_t* row = rowOf(pixels, y);
    uint32_t* out = straight.data() + size_t(y) * size_t(width);
    for (int x = 0; x < width; ++x) {
      const uint32_t p = row[x], a = p >> 24;
      if (a == 0 || a == 255) {
        out[x] = p;
        continue;
      }
      const auto channel = [&](int shift) {
        return std::min<uint32_t>(255, ((p >> shift & 0xff) * 255 + a / 2) / a) << shift;
      };
      out[x] = a << 24 | channel(16) | channel(8) | channel(0);
    }
  }
  SDL_UpdateTexture(texture, nullptr, straight.data(), width * 4);
  SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
  SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
  return texture;
}

void Painter::Workshop::discard(Made& made) {
  kept -= int64_t(made.width) * made.height;
  if (made.texture) SDL_DestroyTexture(made.texture);
}

// Forgets what was not drawn for the longest time until a good part of the memory is free.
void Painter::Workshop::discardOld() {
  if (kept <= mostPixelsKept) return;
  std::vector<std::pair<int, int64_t>> ages;
  const auto each = [&](auto use) {
    for (auto& [key, sizes] : pictures) use(sizes);
    for (auto& [key, sizes] : texts) use(sizes);
  };
  each([&](Sizes& sizes) {
    for (auto& made : sizes.made)
      if (made.lastFrame < frame) ages.emplace_back(made.lastFrame, int64_t(made.width) * made.height);
  });
  std::sort(ages.begin(), ages.end());
  int64_t over = kept - mostPixelsKept * 2 / 3;
  int oldest = 0;
  for (auto& [age, pixels] : ages) {
    if (over <= 0) break;
    over -= pixels;
    oldest = age;
  }
  each([&](Sizes& sizes) {
    std::erase_if(sizes.made, [&](Made& made) {
      if (made.lastFrame > oldest) return false;
      discard(made);
      return true;
    });
  });
  std::erase_if(pictures, [](auto& entry) { return entry.second.made.empty(); });
  std::erase_if(texts, [](auto& entry) { return entry.second.made.empty(); });
}

// Whether another size will do for this frame. One that nobody asked for a frame ago may be gone in the next,
// as while a window opens or a camera comes nearer; and not all can be made at once when that is over.
bool Painter::Workshop::mayWait(Sizes& sizes, int across, int up) const {
  std::erase_if(sizes.asked, [&](const Asked& asked) { return asked.frame < frame - 1; });
  for (auto& asked : sizes.asked)
    if (asked.across == across && asked.up == up) {
      const bool again = asked.frame == frame - 1;
      asked.frame = frame;
      return !again || remade > mostPixelsRemade;
    }
  sizes.asked.push_back({across, up, frame});
  return true;
}

// The one made for this sharpness, or for now the nearest that is no longer than that.
template <class Make>
const Made* Painter::Workshop::find(Sizes& sizes, int across, int up, int longest, Make make) {
  Made* best = nullptr;
  for (auto& made : sizes.made) {
    if (made.across == across && made.up == up) {
      made.lastFrame = frame;
      return &made;
    }
    if (made.frame == frame || std::max(made.width, made.height) > longest) continue;
    if (!best || std::abs(made.across - across) < std::abs(best->across - across)) best = &made;
  }
  if (best && mayWait(sizes, across, up)) {
    best->lastFrame = frame;
    return best;
  }
  Made made = make();
  made.across = across;
  made.up = up;
  made.frame = made.lastFrame = frame;
  kept += int64_t(made.width) * made.height;
  if (best) remade += made.width * made.height;
  sizes.made.push_back(made);
  return &sizes.made.back();
}

void Painter::Workshop::draw(SDL_Texture* texture, const Shape& shape) {
  if (shape.size() < 3) return;
  static std::vector<SDL_Vertex> corners;
  static std::vector<int> order;
  corners.clear();
  order.clear();
  for (const auto& [at, uv, c] : shape) {
    const auto byte = [](float channel) { return Uint8(std::lround(ratio(channel) * 255)); };
    corners.push_back({{at.x, at.y}, {byte(c.r), byte(c.g), byte(c.b), byte(c.a)}, {uv.x, uv.y}});
  }
  for (int k = 2; k < int(shape.size()); ++k) order.insert(order.end(), {0, k - 1, k});
  SDL_RenderGeometry(renderer, texture, corners.data(), int(corners.size()), order.data(), int(order.size()));
}

void Painter::Workshop::drawUpright(SDL_Texture* texture, const Rect& whole, const Rect& part,
                                    Colour colour) {
  const Rect seen = part.cut(clip().bounds);
  if (seen.empty()) return;
  const auto u = [&](float x) { return (x - whole.left) / (whole.right - whole.left); };
  const auto v = [&](float y) { return (y - whole.top) / (whole.bottom - whole.top); };
  draw(texture, {{{seen.left, seen.top}, {u(seen.left), v(seen.top)}, colour},
                 {{seen.right, seen.top}, {u(seen.right), v(seen.top)}, colour},
                 {{seen.right, seen.bottom}, {u(seen.right), v(seen.bottom)}, colour},
                 {{seen.left, seen.bottom}, {u(seen.left), v(seen.bottom)}, colour}});
}

void Painter::Workshop::drawShape(SDL_Texture* texture, Shape shape) {
  shape = cutShape(std::move(shape), clip().bounds, &Corner::at);
  for (const auto& slant : clip().slants)
    for (size_t k = 0; k < 4 && shape.size() > 2; ++k) {
      const Vec2 a = slant[k], b = slant[(k + 1) % 4];
      shape = cutShape(shape, [&](const Corner& c) {
        return (b.x - a.x) * (c.at.y - a.y) - (b.y - a.y) * (c.at.x - a.x);
      });
    }
  draw(texture, shape);
}

// `size` is how large the whole texture is drawn, in pixels.
void Painter::Workshop::drawPieces(SDL_Texture* texture, const Shape& shape, Vec2 size) {
  const int across = int(std::clamp(std::ceil(size.x / longestPieceEdge), 1.0f, 64.0f));
  const int up = int(std::clamp(std::ceil(size.y / longestPieceEdge), 1.0f, 64.0f));
  for (int y = 0; y < up; ++y)
    for (int x = 0; x < across; ++x)
      drawShape(texture, across * up == 1 ? shape
                                          : cutShape(shape,
                                                     {float(x) / float(across), float(y) / float(up),
                                                      float(x + 1) / float(across), float(y + 1) / float(up)},
                                                     &Corner::uv));
}

Painter::Painter(SDL_Window* window) : workshop_(std::make_unique<Workshop>()) {
  auto& renderer = workshop_->renderer;
  renderer = SDL_CreateRenderer(window, -1, 0);
  if (!renderer) renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
  if (!renderer) throw std::runtime_error(std::string("Nothing can be drawn here: ") + SDL_GetError());
  SDL_RendererInfo info;
  SDL_GetRendererInfo(renderer, &info);
  static bool said = false;
  if (info.flags & SDL_RENDERER_SOFTWARE && !std::exchange(said, true))
    log().info("No graphics card in use: the processor draws.");
  SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_BLEND);
}

Painter::~Painter() {
  for (auto& [key, sizes] : workshop_->pictures)
    for (auto& made : sizes.made) workshop_->discard(made);
  for (auto& [key, sizes] : workshop_->texts)
    for (auto& made : sizes.made) workshop_->discard(made);
  SDL_DestroyRenderer(workshop_->renderer);
}

void Painter::begin(Colour background) {
  auto& w = *workshop_;
  int width = 0, height = 0;
  SDL_GetRendererOutputSize(w.renderer, &width, &height);
  w.scale = std::max(0.01f, std::min(float(width) / screenWidth, float(height) / screenHeight));
  w.left = std::round((float(width) - screenWidth * w.scale) / 2);
  w.top = std::round((float(height) - screenHeight * w.scale) / 2);
  ++w.frame;
  w.remade = 0;
  const Rect screen{w.left, w.top, std::round(w.left + screenWidth * w.scale),
                    std::round(w.top + screenHeight * w.scale)};
  w.clips = {Clip{screen, {}}};
  SDL_SetRenderDrawColor(w.renderer, 0, 0, 0, 255);
  SDL_RenderClear(w.renderer);
  background.a = 1;
  w.drawUpright(nullptr, screen, screen, background);
}

void Painter::end() {
  SDL_RenderPresent(workshop_->renderer);
  workshop_->discardOld();
}

void Painter::clip(const std::array<Vec2, 4>& corners) {
  auto& w = *workshop_;
  const Affine window = w.toWindow({});
  std::array<Vec2, 4> points;
  for (size_t k = 0; k < 4; ++k) points[k] = window(corners[k]);
  Clip next = w.clip();
  Rect bounds = boundsOf(points);
  const auto same = [](float a, float b) { return std::abs(a - b) < 0.01f; };
  const bool upright =
      (same(points[0].x, points[1].x) && same(points[1].y, points[2].y) && same(points[2].x, points[3].x)) ||
      (same(points[0].y, points[1].y) && same(points[1].x, points[2].x) && same(points[2].y, points[3].y));
  if (upright) {
    // On whole pixels, so that pictures cut by it are still copied pixel by pixel.
    bounds = {std::round(bounds.left), std::round(bounds.top), std::round(bounds.right),
              std::round(bounds.bottom)};
  } else {
    float area = 0;
    for (size_t k = 0; k < 4; ++k)
      area += points[k].x * points[(k + 1) % 4].y - points[(k + 1) % 4].x * points[k].y;
    if (area < 0) std::reverse(points.begin(), points.end());
    next.slants.push_back(points);
  }
  next.bounds = next.bounds.cut(bounds);
  w.clips.push_back(std::move(next));
}

void Painter::unclip() {
  if (workshop_->clips.size() > 1) workshop_->clips.pop_back();
}

namespace {

// The parts of a picture that are left of it at `fill`, in the texture, each convex.
std::vector<std::vector<Vec2>> filledParts(float fill, FillWay way) {
  const auto rectangle = [](float left, float top, float right, float bottom) {
    return std::vector<std::vector<Vec2>>{{{left, top}, {right, top}, {right, bottom}, {left, bottom}}};
  };
  if (fill >= 1) return rectangle(0, 0, 1, 1);
  switch (way) {
    case FillWay::right:
      return rectangle(0, 0, fill, 1);
    case FillWay::left:
      return rectangle(1 - fill, 0, 1, 1);
    case FillWay::up:
      return rectangle(0, 1 - fill, 1, 1);
    case FillWay::down:
      return rectangle(0, 0, 1, fill);
    default:
      break;
  }
  const float side = way == FillWay::clockwise ? 1.0f : -1.0f;
  const auto onRim = [&](float turn) {  // 0..1 of the whole round, from the top
    const float angle = turn * 2 * float(M_PI), x = std::sin(angle), y = -std::cos(angle);
    const float reach = 0.5f / std::max(std::abs(x), std::abs(y));
    return Vec2{0.5f + side * x * reach, 0.5f + y * reach};
  };
  std::vector<std::vector<Vec2>> parts;
  const float corners[] = {0, 0.125f, 0.375f, 0.625f, 0.875f, 1};
  for (int k = 0; k < 5 && corners[k] < fill; ++k)
    parts.push_back({{0.5f, 0.5f}, onRim(corners[k]), onRim(std::min(fill, corners[k + 1]))});
  return parts;
}

}  // namespace

void Painter::picture(const Sprite& sprite, Vec2 size, const Affine& place, const PictureLook& look,
                      float opacity) {
  auto& w = *workshop_;
  const float fill = ratio(look.fill), gone = ratio(look.dissolve / 100);
  Colour tint{ratio(look.tint.r), ratio(look.tint.g), ratio(look.tint.b),
              ratio(look.tint.a) * ratio(opacity)};
  if (sprite.empty() || tint.a <= 0 || fill <= 0 || gone >= 1 || !finite(place)) return;
  if (!(size.x > 0 && size.y > 0 && std::isfinite(size.x) && std::isfinite(size.y))) return;

  const Affine window = w.toWindow(place);
  const Vec2 half = size * 0.5f;
  const std::array<Vec2, 4> corners{window({-half.x, half.y}), window({half.x, half.y}),
                                    window({half.x, -half.y}), window({-half.x, -half.y})};
  if (boundsOf(corners).cut(w.clip().bounds).empty()) return;

  const bool grey = tint.r == unavailable.r && tint.g == unavailable.g && tint.b == unavailable.b;
  if (grey) tint = {1, 1, 1, tint.a};
  const bool straight = window.upright() && window.xx > 0 && window.yy < 0 && w.clip().slants.empty();
  const float across = std::hypot(window.xx, window.yx), up = std::hypot(window.xy, window.yy);
  const float most = float(straight ? longestTexture : longestTurnedTexture);
  const float shrink = std::min(1.0f, most / std::max({size.x * across, size.y * up, 1.0f}));
  const int width = std::max(1, int(std::lround(size.x * across * shrink)));
  const int height = std::max(1, int(std::lround(size.y * up * shrink)));

  const auto& picture = *sprite.picture();
  const auto parts = filledParts(fill, look.fillWay);
  if (picture.isPlain() && gone == 0 && straight && parts.size() == 1 && parts[0].size() == 4) {
    const auto edge = [&](Vec2 uv) { return window({(uv.x - 0.5f) * size.x, (0.5f - uv.y) * size.y}); };
    const Vec2 from = edge(parts[0][0]), to = edge(parts[0][2]);
    const Rect whole{std::round(from.x), std::round(from.y), std::round(to.x), std::round(to.y)};
    w.drawUpright(nullptr, whole, whole, picture.backTint * tint);
    return;
  }
  const bool stretches = picture.stretches();
  const int dissolved = int(std::lround(gone * dissolveSteps));
  auto& sizes = w.pictures[{&picture, stretches ? int(std::lround(size.x * 4)) : 0,
                            stretches ? int(std::lround(size.y * 4)) : 0, dissolved, grey}];
  const Made* made = w.find(sizes, width, height, int(most), [&] {
    const Pixels pixels = drawPicture(picture, size, width, height);
    if (grey) makeGrey(pixels);
    if (dissolved > 0) dissolve(pixels, float(dissolved) / dissolveSteps);
    return Made{.texture = w.upload(pixels), .width = width, .height = height};
  });

  if (straight && parts.size() == 1 && parts[0].size() == 4) {
    const float wide = shrink < 1 ? size.x * across : float(width),
                high = shrink < 1 ? size.y * up : float(height);
    const float left = std::round(window.x - wide / 2), top = std::round(window.y - high / 2);
    const auto& part = parts[0];
    w.drawUpright(made->texture, {left, top, left + wide, top + high},
                  {left + std::round(part[0].x * wide), top + std::round(part[0].y * high),
                   left + std::round(part[2].x * wide), top + std::round(part[2].y * high)},
                  tint);
    return;
  }
  for (const auto& part : parts) {
    Shape shape;
    for (Vec2 uv : part)
      shape.push_back({window({(uv.x - 0.5f) * size.x, (0.5f - uv.y) * size.y}), uv, tint});
    w.drawPieces(made->texture, shape, {size.x * across, size.y * up});
  }
}

void Painter::text(const std::string& text, const TextLook& look, Vec2 room, const Affine& place,
                   Colour colour, float opacity) {
  auto& w = *workshop_;
  opacity = ratio(opacity);
  if (text.empty() || opacity <= 0 || colour.a <= 0 || !(look.size > 0) || !finite(place)) return;
  if (!(room.x > 0 && room.y > 0 && std::isfinite(room.x) && std::isfinite(room.y) &&
        std::isfinite(look.size)))
    return;
  const Affine window = w.toWindow(place);
  const Vec2 half = room * 0.5f;
  const std::array<Vec2, 4> corners{window({-half.x, half.y}), window({half.x, half.y}),
                                    window({half.x, -half.y}), window({-half.x, -half.y})};
  if (boundsOf(corners).cut(w.clip().bounds).empty()) return;

  const float across = std::hypot(window.xx, window.yx), up = std::hypot(window.xy, window.yy);
  const float longest = std::max(room.x, room.y) + look.size * 2;
  const float sharpness =
      std::min({std::max(across, up), 200 / look.size, float(longestTurnedTexture) / longest});
  if (!(sharpness > 0.01f)) return;

  auto entry = w.texts.find(TextView{text, look, room, colour});
  if (entry == w.texts.end()) entry = w.texts.emplace(TextKey{text, look, room, colour}, Sizes{}).first;
  const int detail = int(std::lround(sharpness * 1024));
  const Made* made = w.find(entry->second, detail, 0, longestTurnedTexture, [&] {
    const Lettering letters = drawText(text, look, room, colour, sharpness);
    Made made{.middle = letters.middle};
    if (letters.pixels) {
      made.width = widthOf(letters.pixels);
      made.height = heightOf(letters.pixels);
      made.texture = w.upload(letters.pixels);
    }
    return made;
  });
  if (!made->texture) return;

  const float unit = 1024.0f / float(made->across);  // of one of its pixels
  const Vec2 size = Vec2{float(made->width), float(made->height)} * unit;
  const Vec2 middle = Vec2{made->middle.x, -made->middle.y} * unit;
  const Colour tint{1, 1, 1, opacity};
  const bool exact =
      made->across == detail && std::abs(across - sharpness) < 0.001f && std::abs(up - sharpness) < 0.001f;
  if (window.upright() && window.xx > 0 && window.yy < 0 && w.clip().slants.empty()) {
    const Vec2 at = window(middle);
    const float wide = exact ? float(made->width) : size.x * across,
                high = exact ? float(made->height) : size.y * up;
    const float left = std::round(at.x - wide / 2), top = std::round(at.y - high / 2);
    const Rect whole{left, top, left + wide, top + high};
    w.drawUpright(made->texture, whole, whole, tint);
    return;
  }
  Shape shape;
  for (Vec2 uv : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}})
    shape.push_back({window(middle + Vec2{(uv.x - 0.5f) * size.x, (0.5f - uv.y) * size.y}), uv, tint});
  w.drawPieces(made->texture, shape, {size.x * across, size.y * up});
}

void Painter::band(std::span<const BandPoint> points) {
  auto& w = *workshop_;
  const Affine window = w.toWindow({});
  for (size_t k = 1; k < points.size(); ++k) {
    const auto &a = points[k - 1], &b = points[k];
    const Shape shape{{window(a.left), {0, 0}, a.colour},
                      {window(a.right), {1, 0}, a.colour},
                      {window(b.right), {1, 1}, b.colour},
                      {window(b.left), {0, 1}, b.colour}};
    bool sound = true;
    for (const auto& corner : shape)
      sound = sound && std::isfinite(corner.at.x) && std::isfinite(corner.at.y);
    if (!sound) continue;
    w.drawPieces(nullptr, shape,
                 {(shape[1].at - shape[0].at).length(),
                  std::max((shape[3].at - shape[0].at).length(), (shape[2].at - shape[1].at).length())});
  }
}

void Painter::save(const std::string& path) {
  auto* renderer = workshop_->renderer;
  int width = 0, height = 0;
  SDL_GetRendererOutputSize(renderer, &width, &height);
  const std::unique_ptr<SDL_Surface, Releases<SDL_FreeSurface>> shot(
      SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888));
  if (!shot ||
      SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_ARGB8888, shot->pixels, shot->pitch) != 0 ||
      IMG_SavePNG(shot.get(), path.c_str()) != 0)
    throw std::runtime_error("cannot save " + path + ": " + SDL_GetError());
}

}  // namespace engine
