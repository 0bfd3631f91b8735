#include "engine/inside/sheet.h"

#include <bit>

#include "engine/log.h"

namespace engine {
namespace {

constexpr int edge = 32;  // of a square, in pixels

Uint8 byte(float channel) { return Uint8(std::lround(ratio(channel) * 255)); }
SDL_Color inBytes(Colour c) { return {byte(c.r), byte(c.g), byte(c.b), byte(c.a)}; }

// The pixels that a rectangle touches.
SDL_Rect pixelsOf(const Rect& rect) {
  const int left = int(std::floor(rect.left)), top = int(std::floor(rect.top));
  return {left, top, int(std::ceil(rect.right)) - left, int(std::ceil(rect.bottom)) - top};
}

bool holds(const SDL_Rect& area, const SDL_Rect& other) {
  return other.x >= area.x && other.y >= area.y && other.x + other.w <= area.x + area.w &&
         other.y + other.h <= area.y + area.h;
}

// A hash of several values, in their order.
class Mark {
 public:
  explicit Mark(uint64_t begin = 0) : number_(begin) {}
  template <class... Value>
  Mark& with(const Value&... values) {
    (add(values), ...);
    return *this;
  }
  operator uint64_t() const { return number_; }

 private:
  void add(uint64_t value) {
    number_ = (number_ ^ value) * 0x9e3779b97f4a7c15;
    number_ ^= number_ >> 32;
  }
  void add(const SDL_FPoint& p) { add(std::bit_cast<uint64_t>(p)); }
  void add(const SDL_Point& p) { add(std::bit_cast<uint64_t>(p)); }
  void add(const SDL_Color& c) { add(std::bit_cast<uint32_t>(c)); }
  uint64_t number_;
};

}  // namespace

Sheet::Sheet(SDL_Renderer* renderer) : renderer_(renderer) {
  SDL_RendererInfo info;
  processorDraws_ = SDL_GetRendererInfo(renderer, &info) == 0 && info.flags & SDL_RENDERER_SOFTWARE;
}

void Sheet::begin() {
  strokes_.clear();
  corners_.clear();
  const auto before = size_;
  SDL_GetRendererOutputSize(renderer_, &size_.x, &size_.y);
  squares_ = {(size_.x + edge - 1) / edge, (size_.y + edge - 1) / edge};
  hashes_.assign(size_t(squares_.x) * size_t(squares_.y), 0);
  if (before.x != size_.x || before.y != size_.y) last_.clear();
}

void Sheet::add(const Stroke& stroke) {
  const SDL_Rect window{0, 0, size_.x, size_.y};
  SDL_Rect seen;
  if (!SDL_IntersectRect(&stroke.area, &window, &seen)) return;
  Mark mark;
  mark.with(uint64_t(stroke.texture), uint64_t(stroke.solid), SDL_Point{stroke.area.x, stroke.area.y},
            SDL_Point{stroke.area.w, stroke.area.h}, stroke.from, stroke.colour);
  for (size_t k = stroke.corner; k < stroke.corner + stroke.corners; ++k)
    mark.with(corners_[k].position, corners_[k].tex_coord, corners_[k].color);
  for (int y = seen.y / edge; y <= (seen.y + seen.h - 1) / edge; ++y)
    for (int x = seen.x / edge; x <= (seen.x + seen.w - 1) / edge; ++x) {
      auto& square = hashes_[size_t(y * squares_.x + x)];
      square = Mark(square).with(mark);
    }
  strokes_.push_back(stroke);
  auto& kept = strokes_.back();
  kept.from = {kept.from.x + seen.x - kept.area.x, kept.from.y + seen.y - kept.area.y};
  kept.area = seen;
}

void Sheet::rectangle(SDL_Texture* texture, const Rect& whole, const Rect& part, Colour colour, bool solid) {
  if (part.empty()) return;
  int width = 0, height = 0;
  if (texture) SDL_QueryTexture(texture, nullptr, nullptr, &width, &height);
  if (!texture || (whole.right - whole.left == float(width) && whole.bottom - whole.top == float(height))) {
    const SDL_Rect area = pixelsOf(part);
    const SDL_Point from{area.x - int(whole.left), area.y - int(whole.top)};
    return add({texture, solid, area, from, inBytes(colour), 0, 0});
  }
  const auto u = [&](float x) { return (x - whole.left) / (whole.right - whole.left); };
  const auto v = [&](float y) { return (y - whole.top) / (whole.bottom - whole.top); };
  // With the corners in this order the software renderer recognises a rectangle, and copies it ten times as
  // fast.
  shape(texture,
        {{{part.left, part.top}, {u(part.left), v(part.top)}, colour},
         {{part.right, part.top}, {u(part.right), v(part.top)}, colour},
         {{part.right, part.bottom}, {u(part.right), v(part.bottom)}, colour},
         {{part.left, part.bottom}, {u(part.left), v(part.bottom)}, colour}},
        solid);
}

void Sheet::shape(SDL_Texture* texture, const Outline& outline, bool solid) {
  if (outline.size() < 3) return;
  const size_t first = corners_.size();
  Rect bounds{outline[0].at.x, outline[0].at.y, outline[0].at.x, outline[0].at.y};
  for (const auto& [at, uv, c] : outline) {
    corners_.push_back({{at.x, at.y}, inBytes(c), {ratio(uv.x), ratio(uv.y)}});
    bounds = {std::min(bounds.left, at.x), std::min(bounds.top, at.y), std::max(bounds.right, at.x),
              std::max(bounds.bottom, at.y)};
  }
  add({texture, solid, pixelsOf(bounds), {}, {}, first, outline.size()});
}

void Sheet::end() {
  if (hashes_ == last_) return;
  if (processorDraws_ && !last_.empty()) {
    for (const auto& area : changes()) draw(area);
    SDL_RenderPresent(renderer_);
  } else {
    drawAll();
  }
  last_.swap(hashes_);
}

void Sheet::drawAll() {
  SDL_RenderSetClipRect(renderer_, nullptr);
  SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
  SDL_RenderClear(renderer_);
  draw(SDL_Rect{0, 0, size_.x, size_.y});
  SDL_RenderPresent(renderer_);
}

// The squares that differ from the last frame, joined to few rectangles.
std::vector<SDL_Rect> Sheet::changes() const {
  std::vector<SDL_Rect> runs, areas;
  for (int y = 0; y < squares_.y; ++y)
    for (int x = 0; x < squares_.x; ++x) {
      const auto differs = [&] {
        const auto square = size_t(y * squares_.x + x);
        return x < squares_.x && hashes_[square] != last_[square];
      };
      if (!differs()) continue;
      const int begin = x;
      while (differs()) ++x;
      const SDL_Rect run{begin * edge, y * edge, (x - begin) * edge, edge};
      const auto above = std::find_if(runs.begin(), runs.end(), [&](const SDL_Rect& other) {
        return other.x == run.x && other.w == run.w && other.y + other.h == run.y;
      });
      if (above == runs.end())
        runs.push_back(run);
      else
        above->h += edge;
    }
  const SDL_Rect window{0, 0, size_.x, size_.y};
  for (auto& run : runs) {
    SDL_IntersectRect(&run, &window, &run);
    include(areas, run);
  }
  return areas;
}

// Adds an area to redraw. A stretched picture gets other pixels where the renderer cuts it, so the area grows
// until it contains each such picture completely or not at all.
void Sheet::include(std::vector<SDL_Rect>& areas, SDL_Rect area) const {
  for (bool grew = true; std::exchange(grew, false);) {
    const auto join = [&](const SDL_Rect& other) {
      if (!SDL_HasIntersection(&area, &other)) return false;
      if (!holds(area, other)) SDL_UnionRect(&area, &other, &area), grew = true;
      return true;
    };
    for (const auto& stroke : strokes_)
      if (stroke.corners > 0) join(stroke.area);
    std::erase_if(areas, join);
  }
  areas.push_back(area);
}

// Draws an area, but nothing that is hidden below the last stroke that fills it completely.
void Sheet::draw(const SDL_Rect& area) const {
  SDL_RenderSetClipRect(renderer_, &area);
  const auto fills = [&](const Stroke& s) { return s.solid && s.corners == 0 && holds(s.area, area); };
  size_t first = strokes_.size();
  while (first > 0) {
    --first;
    if (fills(strokes_[first])) break;
  }
  for (size_t k = first; k < strokes_.size(); ++k)
    if (SDL_HasIntersection(&strokes_[k].area, &area)) draw(strokes_[k]);
}

void Sheet::draw(const Stroke& stroke) const {
  const auto [r, g, b, a] = stroke.colour;
  const auto mode = stroke.solid ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND;
  stroke.texture ? SDL_SetTextureBlendMode(stroke.texture, mode)
                 : SDL_SetRenderDrawBlendMode(renderer_, mode);
  int failed;
  if (stroke.corners > 0) {
    static std::vector<int> order;
    order.clear();
    for (int k = 2; k < int(stroke.corners); ++k) order.insert(order.end(), {0, k - 1, k});
    failed = SDL_RenderGeometry(renderer_, stroke.texture, &corners_[stroke.corner], int(stroke.corners),
                                order.data(), int(order.size()));
  } else if (stroke.texture) {
    const SDL_Rect from{stroke.from.x, stroke.from.y, stroke.area.w, stroke.area.h};
    SDL_SetTextureColorMod(stroke.texture, r, g, b);
    SDL_SetTextureAlphaMod(stroke.texture, a);
    failed = SDL_RenderCopy(renderer_, stroke.texture, &from, &stroke.area);
  } else {
    SDL_SetRenderDrawColor(renderer_, r, g, b, a);
    failed = SDL_RenderFillRect(renderer_, &stroke.area);
  }
  if (failed) reportFault("painter", SDL_GetError());
}

}  // namespace engine
