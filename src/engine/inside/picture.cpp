#include "engine/inside/picture.h"

#include <SDL_image.h>
#include <pango/pangocairo.h>

#include <iomanip>
#include <pugixml.hpp>
#include <sstream>
#include <thread>

#include "engine/files.h"
#include "engine/inside/lettering.h"
#include "engine/log.h"

namespace engine {
namespace {

// The first tag of an SVG file. It holds the size, and is written anew for each size drawn; `drawSvg` reads
// the rest of the file.
struct Svg {
  pugi::xml_document tag;
  Vec2 size;
};

std::string fileOf(const std::string& svg) { return "sprites/" + svg + ".svg"; }
size_t endOfTag(const std::string& text) { return std::min(text.find('>', text.find("<svg")), text.size()); }

const Svg* findSvg(const std::string& name) {
  static std::mutex oneAtATime;
  static std::map<std::filesystem::path, std::unique_ptr<Svg>> known;
  const std::scoped_lock lock(oneAtATime);
  auto& svg = known[assetFolder() / name];
  if (!svg) {
    svg = std::make_unique<Svg>();
    constexpr size_t head = 1000;
    const std::string text = assetText(fileOf(name), head);
    if (!text.empty()) {
      const auto result = svg->tag.load_string((text.substr(0, endOfTag(text)) + "/>").c_str());
      auto root = svg->tag.child("svg");
      svg->size = {root.attribute("width").as_float(), root.attribute("height").as_float()};
      if (!result || svg->size.x <= 0 || svg->size.y <= 0)
        reportFault(fileOf(name), result ? "needs a width and a height" : result.description());
      if (!root.attribute("viewBox"))
        root.append_attribute("viewBox") =
            ("0 0 " + std::to_string(svg->size.x) + " " + std::to_string(svg->size.y)).c_str();
      root.remove_attribute("preserveAspectRatio");
      root.append_attribute("preserveAspectRatio") = "none";
    }
  }
  return svg->size.x > 0 && svg->size.y > 0 ? svg.get() : nullptr;
}

using Surface = Owned<SDL_Surface, SDL_FreeSurface>;

// Draws `rows` rows of a picture, from row `first` on.
void drawRows(const std::string& name, const Svg& svg, const std::string& rest, const Pixels& pixels,
              int first, int rows) {
  pugi::xml_document tag;
  tag.reset(svg.tag);
  auto root = tag.child("svg");
  std::istringstream box(root.attribute("viewBox").value());
  double x, y, across, up;
  box >> x >> y >> across >> up;
  const double row = up / heightOf(pixels);
  std::ostringstream seen, text;
  seen << std::setprecision(12) << x << ' ' << y + first * row << ' ' << across << ' ' << rows * row;
  root.attribute("viewBox") = seen.str().c_str();
  root.attribute("width") = widthOf(pixels);
  root.attribute("height") = rows;
  root.print(text, "", pugi::format_raw);
  std::string bytes = std::move(text).str();
  bytes.replace(bytes.rfind("/>"), bytes.npos, rest);
  const Surface read(
      IMG_LoadSizedSVG_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), widthOf(pixels), rows));
  if (!read || read->format->format != SDL_PIXELFORMAT_RGBA32)
    return reportFault(fileOf(name), read ? "pixels of another kind than expected" : IMG_GetError());
  for (int k = 0; k < std::min(rows, read->h); ++k) {
    const uint8_t* from = static_cast<const uint8_t*>(read->pixels) + ptrdiff_t(k) * read->pitch;
    uint32_t* to = rowOf(pixels, first + k);
    for (int column = 0; column < std::min(widthOf(pixels), read->w); ++column, from += 4) {
      const uint32_t a = from[3];
      const auto channel = [&](int c) { return a == 255 ? from[c] : (from[c] * a + 127) / 255; };
      to[column] = a << 24 | channel(0) << 16 | channel(1) << 8 | channel(2);
    }
  }
}

// A large picture is drawn in strips, in parallel.
Pixels drawSvg(const std::string& name, int width, int height) {
  constexpr int pixelsPerThread = 130'000;
  Pixels pixels = newPixels(width, height);
  const Svg* svg = findSvg(name);
  if (!svg) return pixels;
  std::string rest = assetText(fileOf(name));
  rest.erase(0, endOfTag(rest));
  if (const auto read = pugi::xml_document().load_string(("<svg" + rest).c_str()); !read)
    reportFault(fileOf(name), read.description());
  const int strips =
      std::clamp(width * height / pixelsPerThread, 1, int(std::thread::hardware_concurrency()));
  const auto draw = [&](int strip) {
    const int first = height * strip / strips;
    drawRows(name, *svg, rest, pixels, first, height * (strip + 1) / strips - first);
  };
  {
    std::vector<std::jthread> others;
    for (int strip = 1; strip < strips; ++strip) others.emplace_back(draw, strip);
    draw(0);
  }
  cairo_surface_mark_dirty(pixels.get());
  return pixels;
}

// The picture with a dark line around it, as the project's SVG pictures have.
Pixels outlined(const Pixels& picture, double line) {
  constexpr int steps = 16;
  Pixels pixels = newPixels(widthOf(picture), heightOf(picture));
  const Pen pen = penOn(pixels);
  setInk(pen, {0.09f, 0.08f, 0.13f, 1});
  for (int k = 0; k < steps; ++k) {
    const double turn = 2 * M_PI * k / steps;
    cairo_mask_surface(pen.get(), picture.get(), line * std::cos(turn), line * std::sin(turn));
  }
  cairo_set_source_surface(pen.get(), picture.get(), 0, 0);
  cairo_paint(pen.get());
  return pixels;
}

// The emoji font holds pictures of one size, which are made smaller or larger afterwards.
Pixels drawEmoji(const std::string& emoji, int width, int height) {
  constexpr int fontSize = 109, fontRoom = 256;
  Pixels whole = newPixels(fontRoom, fontRoom);
  const Pen pen = penOn(whole);
  PangoLayout* layout = pango_cairo_create_layout(pen.get());
  PangoFontDescription* font = pango_font_description_from_string("Noto Color Emoji");
  pango_font_description_set_absolute_size(font, fontSize * PANGO_SCALE);
  pango_layout_set_font_description(layout, font);
  pango_font_description_free(font);
  pango_layout_set_text(layout, emoji.data(), int(emoji.size()));
  PangoRectangle ink;
  pango_layout_get_pixel_extents(layout, &ink, nullptr);
  cairo_move_to(pen.get(), -ink.x, -ink.y);
  setInk(pen, {});
  pango_cairo_show_layout(pen.get(), layout);
  g_object_unref(layout);

  Pixels pixels = newPixels(width, height);
  if (ink.width <= 0 || ink.height <= 0) return pixels;
  const double room = std::min(width, height), line = std::max(0.9, room * 0.026);
  const double scale = (room - 2 * line) / std::max({ink.width, ink.height, 128});
  {
    const Pen out = penOn(pixels);
    cairo_translate(out.get(), (width - ink.width * scale) / 2, (height - ink.height * scale) / 2);
    cairo_scale(out.get(), scale, scale);
    cairo_set_source_surface(out.get(), whole.get(), 0, 0);
    cairo_pattern_set_filter(cairo_get_source(out.get()), CAIRO_FILTER_GOOD);
    cairo_rectangle(out.get(), 0, 0, ink.width, ink.height);
    cairo_fill(out.get());
  }
  return outlined(pixels, line);
}

// A position between the pixel `at` of the source and the next one; `part` is of 256.
struct Place {
  int at;
  uint32_t part;
};

// For each pixel of a stretched length, the position in the source that it shows. The ends keep their size.
std::vector<Place> stretch(int length, int source, float first, float last) {
  const float shrink = std::min(1.0f, float(length) / std::max(1.0f, first + last));
  const float head = first * shrink, tail = last * shrink;
  std::vector<Place> places(static_cast<size_t>(length));
  for (int k = 0; k < length; ++k) {
    const float at = float(k) + 0.5f;
    float from;
    if (at < head)
      from = at / shrink;
    else if (at > float(length) - tail)
      from = float(source) - (float(length) - at) / shrink;
    else
      from = first +
             (at - head) / std::max(0.001f, float(length) - head - tail) * (float(source) - first - last);
    from = std::clamp(from - 0.5f, 0.0f, float(source - 1));
    places[size_t(k)] = {int(from), uint32_t((from - std::floor(from)) * 256)};
  }
  return places;
}

uint32_t between(uint32_t a, uint32_t b, uint32_t part) {  // part of 256
  const uint32_t rb = ((a & 0xff00ff) * (256 - part) + (b & 0xff00ff) * part + 0x800080) >> 8 & 0xff00ff;
  const uint32_t ag =
      ((a >> 8 & 0xff00ff) * (256 - part) + (b >> 8 & 0xff00ff) * part + 0x800080) & 0xff00ff00;
  return rb | ag;
}

Pixels drawFrame(const Sprite::Picture& picture, const std::string& name, Vec2 size, int width, int height) {
  const Svg* svg = findSvg(name);
  if (!svg) return newPixels(width, height);
  const float across = float(width) / size.x, up = float(height) / size.y;
  const int sourceWidth = std::max(1, int(std::lround(svg->size.x * across)));
  const int sourceHeight = std::max(1, int(std::lround(svg->size.y * up)));
  const Pixels source = drawSvg(name, sourceWidth, sourceHeight);
  Pixels pixels = newPixels(width, height);
  const auto xs = stretch(width, sourceWidth, picture.border[0] * across, picture.border[1] * across);
  const auto ys = stretch(height, sourceHeight, picture.border[2] * up, picture.border[3] * up);
  // Each row of the source is stretched once; the rows between are mixed from two of these.
  std::vector<std::vector<uint32_t>> rows(static_cast<size_t>(sourceHeight));
  const auto stretched = [&](int y) -> const std::vector<uint32_t>& {
    auto& row = rows[size_t(y)];
    if (row.empty()) {
      const uint32_t* from = rowOf(source, y);
      row.resize(size_t(width));
      for (size_t x = 0; x < row.size(); ++x)
        row[x] = between(from[xs[x].at], from[std::min(xs[x].at + 1, sourceWidth - 1)], xs[x].part);
    }
    return row;
  };
  for (int y = 0; y < height; ++y) {
    const auto [at, part] = ys[size_t(y)];
    const auto &upper = stretched(at), &lower = stretched(std::min(at + 1, sourceHeight - 1));
    uint32_t* out = rowOf(pixels, y);
    for (size_t x = 0; x < size_t(width); ++x) out[x] = between(upper[x], lower[x], part);
  }
  cairo_surface_mark_dirty(pixels.get());
  return pixels;
}

void multiply(const Pixels& pixels, Colour tint) {
  if (tint == Colour{}) return;
  const uint32_t parts[4] = {uint32_t(tint.b * tint.a * 256), uint32_t(tint.g * tint.a * 256),
                             uint32_t(tint.r * tint.a * 256), uint32_t(tint.a * 256)};
  for (int y = 0; y < heightOf(pixels); ++y) {
    uint32_t* row = rowOf(pixels, y);
    for (int x = 0; x < widthOf(pixels); ++x) {
      uint32_t out = 0;
      for (int k = 0; k < 4; ++k) out |= ((row[x] >> (8 * k) & 0xff) * parts[k] >> 8) << (8 * k);
      row[x] = out;
    }
  }
  cairo_surface_mark_dirty(pixels.get());
}

void put(const Pen& pen, const Pixels& pixels, double x = 0, double y = 0) {
  cairo_set_source_surface(pen.get(), pixels.get(), x, y);
  cairo_paint(pen.get());
}

void roundedPath(const Pen& pen, double x, double y, double width, double height, double radius) {
  radius = std::min({radius, width / 2, height / 2});
  cairo_new_sub_path(pen.get());
  cairo_arc(pen.get(), x + width - radius, y + radius, radius, -M_PI / 2, 0);
  cairo_arc(pen.get(), x + width - radius, y + height - radius, radius, 0, M_PI / 2);
  cairo_arc(pen.get(), x + radius, y + height - radius, radius, M_PI / 2, M_PI);
  cairo_arc(pen.get(), x + radius, y + radius, radius, M_PI, M_PI * 3 / 2);
  cairo_close_path(pen.get());
}

// Draws words around `middle`, in letters `size` pixels high.
void putWords(const Pen& pen, const std::string& words, Vec2 middle, Vec2 room, float size,
              const TextLook& look) {
  const float scale = size / look.size;
  const Lettering letters = drawText(words, look, room * (1 / scale), {}, scale);
  if (!letters.pixels) return;
  const Vec2 corner =
      middle + letters.middle - Vec2{float(widthOf(letters.pixels)), float(heightOf(letters.pixels))} * 0.5f;
  put(pen, letters.pixels, std::round(corner.x), std::round(corner.y));
}

void putBadge(const Pen& pen, const std::string& badge, Vec2 size) {
  const TextLook look{.size = 20, .bold = true, .wrap = false, .align = Align::centre};
  const float high = std::min(size.x, size.y) * 0.36f, letters = high * 0.72f;
  const float wide = std::clamp(measureText(badge, look).x * letters / look.size + high * 0.5f, high, size.x);
  const Vec2 corner{size.x - wide, size.y - high};
  roundedPath(pen, corner.x, corner.y, wide, high, high / 2);
  setInk(pen, {0.11f, 0.15f, 0.24f, 0.92f});
  cairo_fill_preserve(pen.get());
  setInk(pen, {0.85f, 0.68f, 0.36f, 1});
  cairo_set_line_width(pen.get(), std::max(1.0f, high * 0.14f));
  cairo_save(pen.get());
  cairo_clip_preserve(pen.get());
  cairo_stroke(pen.get());
  cairo_restore(pen.get());
  putWords(pen, badge, corner + Vec2{wide, high} * 0.5f, {wide, high * 1.4f}, letters, look);
}

void putPlaceholder(const Pen& pen, const std::string& name, Vec2 size) {
  roundedPath(pen, 1, 1, size.x - 2, size.y - 2, std::min(size.x, size.y) / 8);
  setInk(pen, {0.78f, 0.16f, 0.62f, 0.85f});
  cairo_fill_preserve(pen.get());
  setInk(pen, {});
  cairo_set_line_width(pen.get(), 1.5);
  cairo_stroke(pen.get());
  if (size.x > 10 && size.y > 8)
    putWords(pen, name, size * 0.5f, size - Vec2{6, 4}, 12, {.size = 12, .align = Align::centre});
}

Pixels drawItself(const Sprite::Picture& picture, Vec2 size, int width, int height) {
  Pixels drawn = !picture.emoji.empty() ? drawEmoji(picture.emoji, width, height)
                 : picture.stretches()  ? drawFrame(picture, picture.svg, size, width, height)
                                        : drawSvg(picture.svg, width, height);
  multiply(drawn, picture.tint);
  return drawn;
}

void putBack(const Pen& pen, const Sprite::Picture& picture, int width, int height) {
  if (!picture.back.empty()) {
    const Pixels back = drawSvg(picture.back, width, height);
    multiply(back, picture.backTint);
    put(pen, back);
  } else {
    roundedPath(pen, 0, 0, width, height, picture.isPlain() ? 0 : std::min(width, height) * 0.14);
    setInk(pen, picture.backTint);
    cairo_fill(pen.get());
  }
}

}  // namespace

Vec2 svgSize(const std::string& name) {
  const Svg* svg = findSvg(name);
  return svg ? svg->size : Vec2{};
}

Pixels drawPicture(const Sprite::Picture& picture, Vec2 size, int width, int height) {
  const bool onBack = !picture.back.empty() || picture.backTint.a > 0;
  const bool shows = !picture.svg.empty() || !picture.emoji.empty();
  Pixels pixels = shows && !onBack ? drawItself(picture, size, width, height) : newPixels(width, height);
  const Pen pen = penOn(pixels);
  const Vec2 room{float(width), float(height)};
  if (picture.missing) {
    putPlaceholder(pen, picture.name, room);
    return pixels;
  }
  if (onBack) putBack(pen, picture, width, height);
  if (onBack && shows) {
    const auto within = [](int length) { return std::max(1, int(std::lround(float(length) * 0.7f))); };
    put(pen, drawItself(picture, size, within(width), within(height)), (width - within(width)) / 2,
        (height - within(height)) / 2);
  }
  if (!picture.words.empty())
    putWords(pen, picture.words, {room.x / 2, room.y * 0.43f}, {room.x * 0.7f, room.y * 0.8f}, room.y * 0.4f,
             {.size = 22, .bold = true, .align = Align::centre, .edge = 2.4f});
  if (!picture.badge.empty()) putBadge(pen, picture.badge, room);
  cairo_surface_flush(pixels.get());
  return pixels;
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

// Cuts holes, which grow with `gone` until nothing is left.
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

void mirror(const Pixels& pixels) {
  for (int y = 0; y < heightOf(pixels); ++y) {
    uint32_t* row = rowOf(pixels, y);
    std::reverse(row, row + widthOf(pixels));
  }
  cairo_surface_mark_dirty(pixels.get());
}

}  // namespace engine
