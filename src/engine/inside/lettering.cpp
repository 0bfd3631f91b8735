#include "engine/inside/lettering.h"

#include <pango/pangocairo.h>

#include <map>
#include <numeric>
#include <set>

#include "engine/device.h"
#include "engine/inside/direction.h"
#include "engine/inside/page.h"
#include "engine/log.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "engine/utf16.h"

namespace engine {
namespace {

constexpr float smallestRatio = 0.7f, smallestSize = 11;
constexpr float roundingRoom = 0.6f;  // units by which a laid-out size may miss the measured one
constexpr Colour edgeColour{0.09f, 0.07f, 0.05f, 0.85f};

template <class T>
using Held = Owned<T, g_object_unref>;

void lookForFonts(PangoFontMap* map) {
  PangoFontFamily** families = nullptr;
  int count = 0;
  pango_font_map_list_families(map, &families, &count);
  std::set<std::string> found;
  for (int k = 0; k < count; ++k) found.insert(pango_font_family_get_name(families[k]));
  g_free(families);
  static constexpr const char* needed[][2] = {{"Noto Sans", "fonts-noto-core"},
                                              {"DejaVu Sans", "fonts-dejavu-core"},  // for Arabic
                                              {"Noto Sans CJK SC", "fonts-noto-cjk"},
                                              {"Noto Color Emoji", "fonts-noto-color-emoji"}};
  for (auto& [font, package] : needed)
    if (!found.contains(font))
      log().error("The font " + std::string(font) + " is missing: install the package " + package);
}

PangoContext* context() {
  static const Held<PangoContext> context = [] {
    PangoFontMap* map = pango_cairo_font_map_get_default();
    lookForFonts(map);
    Held<PangoContext> made(pango_font_map_create_context(map));
    // Widths must be proportional to the font size: texts are measured in units, but drawn at the window's
    // resolution, and must still fit there.
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_SLIGHT);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    pango_cairo_context_set_font_options(made.get(), options);
    cairo_font_options_destroy(options);
    pango_context_set_round_glyph_positions(made.get(), FALSE);
    pango_context_set_language(made.get(), pango_language_from_string(device().language().c_str()));
    return made;
  }();
  return context.get();
}

void breakNowhere(PangoAttrList* list, size_t from, size_t to) {
  PangoAttribute* attribute = pango_attr_allow_breaks_new(FALSE);
  attribute->start_index = guint(from);
  attribute->end_index = guint(to);
  pango_attr_list_insert(list, attribute);
}

// Keeps a short word in brackets on one line: Chinese and Japanese lines break anywhere.
void keepWhole(std::string_view text, PangoAttrList* list) {
  constexpr size_t longest = 24;
  for (size_t from = text.find('('); from != text.npos; from = text.find('(', from + 1)) {
    const size_t to = text.find_first_of(" )", from);
    if (to != text.npos && text[to] != ' ' && to - from <= longest) breakNowhere(list, from, to + 1);
  }
}

// A text laid out in units.
class Layout {
 public:
  Layout(const Directed& directed, const TextLook& look, float size) : layout_(pango_layout_new(context())) {
    const Marked& marked = directed.marked;
    PangoFontDescription* font = pango_font_description_from_string(look.serif ? "Noto Serif" : "Noto Sans");
    pango_font_description_set_weight(font, look.bold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL);
    pango_font_description_set_absolute_size(font, double(size) * PANGO_SCALE);
    pango_layout_set_font_description(get(), font);
    pango_font_description_free(font);
    pango_layout_set_text(get(), marked.text.data(), int(marked.text.size()));
    PangoAttrList* list = pango_attr_list_new();
    keepWhole(marked.text, list);
    for (const auto& part : marked.parts) {
      const auto channel = [](float c) { return guint16(c * 65535); };
      for (auto* attribute :
           {pango_attr_foreground_new(channel(part.colour.r), channel(part.colour.g), channel(part.colour.b)),
            pango_attr_foreground_alpha_new(std::max<guint16>(1, channel(part.colour.a)))}) {
        attribute->start_index = guint(part.from);
        attribute->end_index = guint(part.to);
        pango_attr_list_change(list, attribute);
      }
    }
    pango_layout_set_attributes(get(), list);
    pango_attr_list_unref(list);
  }

  void wrap(float width, PangoWrapMode mode) {
    pango_layout_set_width(get(), units(width));
    pango_layout_set_wrap(get(), mode);
  }
  void cut(Vec2 room, bool lines) {
    pango_layout_set_width(get(), units(room.x));
    pango_layout_set_height(get(), lines ? units(room.y) : -1);
    pango_layout_set_ellipsize(get(), PANGO_ELLIPSIZE_END);
  }

  Vec2 size() const {
    const auto [from, to] = extents(Extents::logical);
    return to - from;
  }
  // In units from the layout's top left.
  enum class Extents { ink, logical };
  std::pair<Vec2, Vec2> extents(Extents kind) const {
    level();
    PangoRectangle ink, logical;
    pango_layout_get_extents(get(), &ink, &logical);
    const auto& all = kind == Extents::ink ? ink : logical;
    const Vec2 from{float(all.x) / PANGO_SCALE, float(all.y) / PANGO_SCALE};
    return {from, from + Vec2{float(all.width) / PANGO_SCALE, float(all.height) / PANGO_SCALE}};
  }
  // From the left end of the first line.
  float caretAt(size_t byte) const {
    PangoRectangle caret;
    pango_layout_get_cursor_pos(get(), int(byte), &caret, nullptr);
    return float(caret.x) / PANGO_SCALE;
  }
  PangoLayout* get() const { return layout_.get(); }

  // Pango raises Latin letters and digits between Chinese ones: this puts them back on the line.
  void level() const {
    for (auto* line = pango_layout_get_lines(get()); line; line = line->next)
      for (auto* run = static_cast<PangoLayoutLine*>(line->data)->runs; run; run = run->next)
        static_cast<PangoLayoutRun*>(run->data)->y_offset = 0;
  }

 private:
  static int units(float length) { return int(std::ceil(std::clamp(length, 0.0f, 100000.0f) * PANGO_SCALE)); }
  Held<PangoLayout> layout_;
};

bool fits(const Layout& layout, Vec2 room) {
  const Vec2 size = layout.size();
  return size.x <= room.x + roundingRoom && size.y <= room.y + roundingRoom;
}

Layout layOut(const Directed& text, const TextLook& look, Vec2 room) {
  const float smallest = std::min(look.size, std::max(look.size * smallestRatio, smallestSize));
  const float step = std::max(0.5f, look.size / 30);
  // Words that are too wide break only when smaller letters do not help.
  for (auto mode : {PANGO_WRAP_WORD, PANGO_WRAP_WORD_CHAR}) {
    for (float size = look.size;; size = std::max(smallest, size - step)) {
      Layout layout(text, look, size);
      if (look.wrap) layout.wrap(room.x + roundingRoom, mode);
      if (fits(layout, room)) return layout;
      if (size <= smallest) break;
    }
    if (!look.wrap) break;
  }
  Layout layout(text, look, smallest);
  layout.cut(room, look.wrap);
  return layout;
}

struct Measured {
  std::string text;
  TextLook look;
  float width;
};
struct MeasuredView {
  std::string_view text;
  const TextLook& look;
  float width;
};
struct MeasuredHash {
  using is_transparent = void;
  size_t operator()(const auto& key) const {
    const std::hash<float> number;
    return std::hash<std::string_view>()(key.text) ^ number(key.look.size) * 31 ^ number(key.width) * 131 ^
           size_t(key.look.bold);
  }
};
struct MeasuredEqual {
  using is_transparent = void;
  bool operator()(const auto& a, const auto& b) const {
    return a.width == b.width && a.look == b.look && std::string_view(a.text) == std::string_view(b.text);
  }
};
using Measures = std::unordered_map<Measured, Vec2, MeasuredHash, MeasuredEqual>;
constexpr size_t mostMeasures = 8000;

Vec2 measure(const std::string& text, const TextLook& look, float width) {
  Layout layout(directed(readColourTags(text)), look, look.size);
  if (width > 0 && look.wrap) {
    layout.wrap(width + roundingRoom, PANGO_WRAP_WORD);
    if (layout.size().x * smallestRatio > width) layout.wrap(width + roundingRoom, PANGO_WRAP_WORD_CHAR);
  }
  return layout.size();
}

}  // namespace

void setTextLanguage(const std::string& language) {
  pango_context_set_language(context(), language.empty() ? pango_language_get_default()
                                                         : pango_language_from_string(language.c_str()));
  setLeftward(language == "ar");
}

Vec2 measureText(const std::string& text, const TextLook& look, float width) {
  if (text.empty()) return {0, measureText(" ", look).y};
  static Measures recent, older;
  const MeasuredView key{text, look, width};
  if (auto known = recent.find(key); known != recent.end()) return known->second;
  const auto known = older.find(key);
  const Vec2 size = known != older.end() ? known->second : measure(text, look, width);
  if (recent.size() >= mostMeasures) older = std::exchange(recent, {});
  recent.emplace(Measured{text, look, width}, size);
  return size;
}

std::vector<float> caretPlaces(const std::string& text, TextLook look) {
  look.wrap = false;
  const auto marked = readColourTags(text);
  const auto line = directed(marked);
  const Layout layout(line, look, look.size);
  std::vector<float> places;
  for (size_t byte = 0; byte < marked.text.size(); byte = characterAfter(marked.text, byte))
    places.push_back(layout.caretAt(line.placeOf(byte)));
  places.push_back(layout.caretAt(line.marked.text.size()));
  return places;
}

namespace {

// For each character of a line, by its byte in the text: the x at which reading enters it and the x at which
// it leaves. Pango's own search for a single character begins at the start of the text each time.
std::map<size_t, std::pair<int, int>> sidesOf(const PangoLayoutLine* line) {
  const char* text = pango_layout_get_text(line->layout);
  std::map<size_t, std::pair<int, int>> sides;
  int left = 0;
  for (auto* run = line->runs; run; run = run->next) {
    auto* part = static_cast<PangoLayoutRun*>(run->data);
    std::vector<int> widths(size_t(part->item->num_chars));
    pango_glyph_item_get_logical_widths(part, text, widths.data());
    const int right = std::accumulate(widths.begin(), widths.end(), left);
    const int way = part->item->analysis.level % 2 ? -1 : 1;
    const char* at = text + part->item->offset;
    int side = way > 0 ? left : right;
    for (const int width : widths) {
      sides[size_t(at - text)] = {side, side + way * width};
      side += way * width;
      at = g_utf8_next_char(at);
    }
    left = right;
  }
  return sides;
}

// The text of a line with marks that fix the direction of its parts: the painter draws each line alone, but
// the lines around it may have decided that direction.
std::string shownAlone(const std::string& text, const PangoLayoutLine* line) {
  constexpr std::string_view rightwards = "\u202d", leftwards = "\u202e", end = "\u202c";
  std::map<size_t, const PangoItem*> parts;  // in reading order
  for (auto* run = line->runs; run; run = run->next) {
    const auto* part = static_cast<PangoLayoutRun*>(run->data)->item;
    parts[size_t(part->offset)] = part;
  }
  std::string shown;
  int level = -1;
  const auto goTo = [&](int next) {
    for (; level > next; --level) shown += end;
    while (level < next) shown += ++level % 2 ? leftwards : rightwards;
  };
  for (const auto& [from, part] : parts) {
    goTo(part->analysis.level);
    shown += literal(std::string_view(text).substr(from, size_t(part->length)));
  }
  shown.erase(shown.find_last_not_of(' ') + 1);  // blanks at its end might be drawn before it
  goTo(-1);
  return shown;
}

}  // namespace

Page layOutPage(const std::string& text, const TextLook& look, float width) {
  const auto page = directedPage(text);
  Layout layout(page, look, look.size);
  // Do not add a hyphen where a long word breaks.
  PangoAttrList* const attributes = pango_layout_get_attributes(layout.get());
  pango_attr_list_insert(attributes, pango_attr_insert_hyphens_new(FALSE));
  // A direction mark stays with the letter after it: otherwise it might stand on a line of its own before a
  // long word.
  for (size_t k = 0; k < page.marks.size(); ++k) {
    constexpr size_t size = std::string_view("\u200e").size();
    const size_t at = page.marks[k].before + k * size;
    breakNowhere(attributes, at, at + size + 1);
  }
  layout.wrap(width, PANGO_WRAP_WORD_CHAR);
  layout.level();
  const auto units = [](int length) { return float(length) / PANGO_SCALE; };
  int all = 0;
  const PangoLogAttr* places = pango_layout_get_log_attrs_readonly(layout.get(), &all);
  const Owned<PangoLayoutIter, pango_layout_iter_free> at(pango_layout_get_iter(layout.get()));
  std::vector<Page::Line> lines;
  size_t byte = 0, characters = 0;  // the current byte, and the number of characters before it
  const auto goOn = [&] { byte = characterAfter(text, byte), ++characters; };
  do {
    PangoLayoutLine* const line = pango_layout_iter_get_line_readonly(at.get());
    const size_t start = size_t(line->start_index), end = start + size_t(line->length);
    while (page.placeOf(byte) < start) goOn();
    if (!line->is_paragraph_start && text[byte - 1] == ' ') lines.back().letters.pop_back();

    PangoRectangle area;
    pango_layout_iter_get_line_extents(at.get(), nullptr, &area);
    const bool leftward = pango_layout_line_get_resolved_direction(line) == PANGO_DIRECTION_RTL;
    const size_t from = byte;
    std::vector<Page::Letter> letters;
    auto sides = sidesOf(line);
    for (size_t place; byte < text.size() && (place = page.placeOf(byte)) < end;) {
      const auto [begins, ends] = sides[place];
      if (letters.empty() || places[characters + page.marksBefore(byte)].is_cursor_position)
        letters.push_back({byte, byte, units(area.x + begins), 0});
      goOn();
      letters.back().to = byte;
      letters.back().ends = units(area.x + ends);
    }
    const float left = units(area.x), right = units(area.x + area.width);
    lines.push_back({from, units(area.y), units(area.y + area.height), leftward ? right : left,
                     leftward ? left : right, leftward, shownAlone(page.marked.text, line),
                     std::move(letters)});
  } while (pango_layout_iter_next_line(at.get()));
  return Page(std::move(lines));
}

namespace {

// Cairo puts letters on whole pixels, which spaces small ones unevenly. So texts are drawn this many times
// wider and then made narrow again.
constexpr int finer = 4;

Pixels narrowed(const Pixels& wide) {
  Pixels pixels = newPixels(widthOf(wide) / finer, heightOf(wide));
  for (int y = 0; y < heightOf(pixels); ++y) {
    const uint32_t* from = rowOf(wide, y);
    uint32_t* to = rowOf(pixels, y);
    for (int x = 0; x < widthOf(pixels); ++x, from += finer) {
      uint32_t rb = 0x20002, ag = 0x20002;
      for (int k = 0; k < finer; ++k) {
        rb += from[k] & 0xff00ff;
        ag += from[k] >> 8 & 0xff00ff;
      }
      to[x] = (rb >> 2 & 0xff00ff) | (ag << 6 & 0xff00ff00);
    }
  }
  cairo_surface_mark_dirty(pixels.get());
  return pixels;
}

}  // namespace

Lettering drawText(const std::string& text, const TextLook& look, Vec2 room, Colour colour,
                   float pixelsPerUnit) {
  const Layout layout = layOut(directed(readColourTags(text)), look, room);
  // `align` places the text as a whole. Its lines begin on the reader's side, which Pango calls "left" in all
  // languages.
  const bool leftward = pango_layout_get_direction(layout.get(), 0) == PANGO_DIRECTION_RTL;
  const Align align = look.align != Align::start ? look.align : leftward ? Align::right : Align::left;
  pango_layout_set_alignment(layout.get(), align == Align::centre               ? PANGO_ALIGN_CENTER
                                           : align == Align::right && !leftward ? PANGO_ALIGN_RIGHT
                                                                                : PANGO_ALIGN_LEFT);
  const auto [from, to] = layout.extents(Layout::Extents::ink);
  if (to.x <= from.x || to.y <= from.y) return {};

  // The layout's top left corner, from the middle of the room. In a layout with a set width the text itself
  // begins at `first`.
  const auto [first, last] = layout.extents(Layout::Extents::logical);
  const Vec2 size = last - first;
  const float free = room.x - size.x;
  const float before = align == Align::left ? 0 : align == Align::centre ? free / 2 : free;
  const Vec2 corner = Vec2{before - first.x - room.x / 2, -(look.top ? room.y : size.y) / 2} * pixelsPerUnit;

  const float rim = look.edge * pixelsPerUnit + 1;
  const auto firstPixel = [&](float place, float ink) {
    return int(std::floor(place + ink * pixelsPerUnit - rim));
  };
  const auto lastPixel = [&](float place, float ink) {
    return int(std::ceil(place + ink * pixelsPerUnit + rim));
  };
  const int x0 = firstPixel(corner.x, from.x), y0 = firstPixel(corner.y, from.y);
  const int x1 = lastPixel(corner.x, to.x), y1 = lastPixel(corner.y, to.y);
  const Pixels pixels = newPixels((x1 - x0) * finer, y1 - y0);
  const Pen pen = penOn(pixels);
  cairo_scale(pen.get(), finer, 1);
  cairo_translate(pen.get(), corner.x - float(x0), corner.y - float(y0));
  cairo_scale(pen.get(), pixelsPerUnit, pixelsPerUnit);
  if (look.edge > 0) {
    pango_cairo_layout_path(pen.get(), layout.get());
    setInk(pen, {edgeColour.r, edgeColour.g, edgeColour.b, edgeColour.a * colour.a});
    cairo_set_line_width(pen.get(), look.edge);
    cairo_set_line_join(pen.get(), CAIRO_LINE_JOIN_ROUND);
    cairo_stroke_preserve(pen.get());
    // Thicker below, so that the letters seem raised.
    cairo_translate(pen.get(), 0, look.edge * 0.3);
    cairo_stroke(pen.get());
    cairo_translate(pen.get(), 0, look.edge * -0.3);
    cairo_move_to(pen.get(), 0, 0);
  }
  setInk(pen, colour);
  pango_cairo_show_layout(pen.get(), layout.get());
  return {narrowed(pixels), {float(x0 + x1) / 2, float(y0 + y1) / 2}};
}

}  // namespace engine
