#include "engine/inside/layout.h"

#include "engine/camera.h"
#include "engine/image.h"
#include "engine/scene.h"
#include "engine/scroll.h"
#include "engine/text.h"

namespace engine {
namespace {

bool changed = true;
unsigned current = 0;  // number of the last layout

float across(const Margins& m) { return float(m.left + m.right); }
float upright(const Margins& m) { return float(m.top + m.bottom); }

}  // namespace

// Lays out the whole tree from the top down: for each object first the widths of its children, then their
// heights, as wrapped texts need their width. Natural sizes are computed from the children's; only texts
// cache theirs.
class Layout {
 public:
  using Sizes = std::vector<float>;

  // A natural size; nothing for an object that takes all of its parent's inside.
  using Natural = std::optional<float>;

  static Vec2 inside(const Object& o) {
    const auto& m = o.box_.margins;
    return {std::max(0.0f, o.size_.x - across(m)), std::max(0.0f, o.size_.y - upright(m))};
  }

  static const Text* words(const Object& o) {
    const auto shape = o.box_.shape;
    if (shape != Shape::words && shape != Shape::picture) return nullptr;
    const auto* text = o.exactly<Text>();
    return text && (shape == Shape::words || !text->text().empty()) ? text : nullptr;
  }

  static Vec2 picture(const Object& o) {
    const auto* image = o.exactly<Image>();
    return image ? image->sprite().size() : Vec2{};
  }

  static std::vector<Object*> shownChildren(const Object& o) {
    std::vector<Object*> all;
    all.reserve(o.children_.size());
    for (auto& child : o.children_)
      if (child->on_) all.push_back(child.get());
    return all;
  }

  // `limit` is the width at which texts wrap. `roomHeight` is the height of the parent's inside, if known: a
  // picture whose height is a percentage of it derives its width from that.
  static Natural naturalWidth(const Object& o, float limit, Natural roomHeight = {}) {
    const auto& box = o.box_;
    const float margins = across(box.margins);
    if (const auto* text = words(o)) return std::min(limit, text->measure(0).x + margins);
    switch (box.shape) {
      case Shape::layer:
        return screenSize().x;
      case Shape::picture: {
        const Vec2 size = picture(o);
        const bool known = box.height.part == 0 || roomHeight;
        const auto height = known ? given(box.height, roomHeight.value_or(0)) : Natural();
        return height && size.y > 0 ? size.x * *height / size.y : size.x;
      }
      case Shape::column:
      case Shape::row: {
        float widest = 0, all = 0;
        int count = 0;
        for (auto& child : o.children_) {
          if (!child->on_) continue;
          const float width = contentWidth(*child, std::max(0.0f, limit - margins)).value_or(0);
          widest = std::max(widest, width);
          all += width + (count++ ? float(box.spacing) : 0);
        }
        return (box.shape == Shape::column ? widest : all) + margins;
      }
      default:
        return {};
    }
  }

  // The width that a child adds to its parent's natural width; nothing when it is a percentage of that.
  static Natural contentWidth(const Object& o, float limit) {
    const auto& width = o.box_.width;
    if (width.kind == Measure::Kind::set) return width.part == 0 ? Natural(width.units) : Natural();
    return width.kind == Measure::Kind::rest ? Natural() : naturalWidth(o, limit);
  }

  static Natural naturalHeight(const Object& o, float width) {
    const auto& box = o.box_;
    const float margins = upright(box.margins);
    if (const auto* text = words(o))
      return text->measure(std::max(1.0f, width - across(box.margins))).y + margins;
    switch (box.shape) {
      case Shape::layer:
        return screenSize().y;
      case Shape::picture: {
        const Vec2 size = picture(o);
        return size.x > 0 ? size.y * width / size.x : size.y;
      }
      case Shape::grid: {
        const auto children = shownChildren(o);
        const int columns = perRow(o, width), rows = (int(children.size()) + columns - 1) / columns;
        return float(rows) * cellOf(o, children, width).y + float(std::max(0, rows - 1) * box.spacing) +
               margins;
      }
      case Shape::column:
      case Shape::row: {
        const auto children = shownChildren(o);
        const auto widths = childWidths(o, children, width);
        float highest = 0, all = 0;
        for (size_t k = 0; k < children.size(); ++k) {
          const float height = contentHeight(*children[k], widths[k]).value_or(0);
          highest = std::max(highest, height);
          all += height + (k ? float(box.spacing) : 0);
        }
        return (box.shape == Shape::row ? highest : all) + margins;
      }
      default:
        return {};
    }
  }

  static Natural contentHeight(const Object& o, float width) {
    const auto& height = o.box_.height;
    if (height.kind == Measure::Kind::set) return height.part == 0 ? Natural(height.units) : Natural();
    return height.kind == Measure::Kind::rest ? Natural() : naturalHeight(o, width);
  }

  static int perRow(const Object& grid, float width) {
    if (grid.box_.columns > 0) return grid.box_.columns;
    const float room = width - across(grid.box_.margins), step = grid.box_.cell.x + float(grid.box_.spacing);
    return step > 0 ? std::max(1, int((room + float(grid.box_.spacing)) / step + 0.001f)) : 1;
  }

  // The size of a grid's cells. With a set number of columns these share the width; without a set height the
  // highest child decides.
  static Vec2 cellOf(const Object& grid, const std::vector<Object*>& children, float width) {
    const auto& box = grid.box_;
    Vec2 cell = box.cell;
    if (box.columns > 0) {
      const float room = width - across(box.margins) - float((box.columns - 1) * box.spacing);
      cell.x = std::max(0.0f, room / float(box.columns));
    }
    if (box.cell.y <= 0)
      for (const auto* child : children) cell.y = std::max(cell.y, contentHeight(*child, cell.x).value_or(0));
    return cell;
  }

  // Fills in the unknown sizes: along a row or column each gets an equal share of what is left, across it the
  // whole room.
  static Sizes share(const std::vector<Natural>& known, float room, float spacing, bool along) {
    float left = room - spacing * float(std::max<size_t>(known.size(), 1) - 1);
    int sharing = 0;
    for (const auto& size : known) size ? left -= *size : float(++sharing);
    const float part = along ? std::max(0.0f, left) / float(std::max(1, sharing)) : room;
    Sizes sizes;
    for (const auto& size : known) sizes.push_back(size.value_or(part));
    return sizes;
  }

  static Natural given(const Measure& measure, float room) {
    return measure.kind == Measure::Kind::set ? Natural(measure.part * room + measure.units) : Natural();
  }

  // In a row that is too long, the longest text without a set width shrinks to what the others leave.
  static void shrinkLongest(const std::vector<Object*>& children, std::vector<Natural>& known, float room,
                            float spacing) {
    Natural* longest = nullptr;
    room += spacing;
    for (size_t k = 0; k < known.size(); ++k) {
      room -= known[k].value_or(0) + spacing;
      const auto& box = children[k]->box_;
      if (box.shape == Shape::words && box.width.kind == Measure::Kind::natural &&
          (!longest || **longest < *known[k]))
        longest = &known[k];
    }
    if (longest && room < 0) *longest = std::max(0.0f, **longest + room);
  }

  // The children's widths when `o` is that wide.
  static Sizes childWidths(const Object& o, const std::vector<Object*>& children, float width,
                           Natural roomHeight = {}) {
    const float room = std::max(0.0f, width - across(o.box_.margins));
    if (o.box_.shape == Shape::grid) return Sizes(children.size(), cellOf(o, children, width).x);
    std::vector<Natural> known;
    for (const auto* child : children) {
      if (child->box_.width.kind == Measure::Kind::natural)
        known.push_back(naturalWidth(*child, room, roomHeight));
      else
        known.push_back(given(child->box_.width, room));
    }
    const bool isRow = o.box_.shape == Shape::row;
    const auto spacing = float(o.box_.spacing);
    if (isRow) shrinkLongest(children, known, room, spacing);
    return share(known, room, spacing, isRow);
  }

  static Sizes childHeights(const Object& o, const std::vector<Object*>& children, const Sizes& widths) {
    if (o.box_.shape == Shape::grid) return Sizes(children.size(), cellOf(o, children, o.size_.x).y);
    const float room = inside(o).y;
    std::vector<Natural> known;
    for (size_t k = 0; k < children.size(); ++k) {
      const auto& height = children[k]->box_.height;
      if (height.kind == Measure::Kind::natural)
        known.push_back(naturalHeight(*children[k], widths[k]));
      else
        known.push_back(given(height, room));
    }
    return share(known, room, float(o.box_.spacing), o.box_.shape == Shape::column);
  }

  // Sizes and places the children of `o`, whose own size is right, and all below.
  static void arrange(Object& o) {
    const auto children = shownChildren(o);
    if (!children.empty()) {
      const auto widths = childWidths(o, children, o.size_.x, inside(o).y);
      const auto heights = childHeights(o, children, widths);
      for (size_t k = 0; k < children.size(); ++k) children[k]->size_ = {widths[k], heights[k]};
      place(o, children);
    }
    for (auto* child : children) {
      child->layoutNumber_ = current;
      arrange(*child);
    }
  }

  static void place(Object& o, const std::vector<Object*>& children) {
    const auto& box = o.box_;
    const auto& m = box.margins;
    const Vec2 room = inside(o);
    const Vec2 middle{float(m.left - m.right) / 2, float(m.bottom - m.top) / 2};
    // Where the middle of a box of that size stands when it is tied to a corner, a side or the middle of the
    // room.
    const auto tie = [&](Vec2 at, Vec2 size) {
      return Vec2{middle.x + at.x * (room.x - size.x) / 2, middle.y + at.y * (room.y - size.y) / 2};
    };
    const float spacing = float(box.spacing);
    if (box.shape == Shape::column || box.shape == Shape::row) {
      const bool down = box.shape == Shape::column;
      float length = -spacing;
      for (const auto* child : children) length += spacing + (down ? child->size_.y : child->size_.x);
      const Vec2 block = tie(box.align, down ? Vec2{0, length} : Vec2{length, 0});
      float at = down ? block.y + length / 2 : block.x - length / 2;
      for (auto* child : children) {
        const Vec2 size = child->size_, own = tie(box.align, size);
        child->anchor_ = down ? Vec2{own.x, at - size.y / 2} : Vec2{at + size.x / 2, own.y};
        at += down ? -size.y - spacing : size.x + spacing;
      }
    } else if (box.shape == Shape::grid) {
      const int columns = perRow(o, o.size_.x), rows = (int(children.size()) + columns - 1) / columns;
      const Vec2 cell = cellOf(o, children, o.size_.x), step{cell.x + spacing, cell.y + spacing};
      const float height = float(rows) * step.y - spacing;
      for (int k = 0; k < int(children.size()); ++k) {
        const int inRow = std::min(columns, int(children.size()) - k / columns * columns);
        const float width = float(inRow) * step.x - spacing;
        const Vec2 block = tie(box.align, {width, height});
        children[size_t(k)]->anchor_ = {block.x - width / 2 + float(k % columns) * step.x + cell.x / 2,
                                        block.y + height / 2 - float(k / columns) * step.y - cell.y / 2};
      }
    } else if (auto* scroll = o.exactly<Scroll>()) {
      for (auto* child : children)
        child->anchor_ = child->exactly<ScrollBar>()
                             ? Vec2{middle.x + (room.x + child->size_.x) / 2 + Scroll::barGap, middle.y}
                             : tie({-1, 1}, child->size_) + scroll->shift(room, child->size_);
    } else {
      for (auto* child : children) child->anchor_ = tie(child->box_.at, child->size_);
    }
  }

  // A hidden object takes no room among its siblings; it is laid out as if it were the only child.
  static void arrangeAlone(Object& o) {
    Object& parent = *o.parent_;
    const Vec2 room = inside(parent);
    const auto& box = o.box_;
    const auto width = given(box.width, room.x);
    o.size_.x = width                                   ? *width
                : box.width.kind == Measure::Kind::rest ? room.x
                                                        : naturalWidth(o, room.x, room.y).value_or(room.x);
    const auto height = given(box.height, room.y);
    o.size_.y = height                                   ? *height
                : box.height.kind == Measure::Kind::rest ? room.y
                                                         : naturalHeight(o, o.size_.x).value_or(room.y);
    const auto shape = parent.box_.shape;
    if (shape == Shape::grid) o.size_ = cellOf(parent, {&o}, parent.size_.x);
    place(parent, {&o});
    o.layoutNumber_ = current;
    arrange(o);
  }

  static void update() {
    if (!changed) return;
    changed = false;
    ++current;
    Object& root = scene().root();
    root.size_ = screenSize();
    root.layoutNumber_ = current;
    arrange(root);
  }

  static void update(const Object& object) {
    update();
    while (object.layoutNumber_ != current) {
      auto* outermost = const_cast<Object*>(&object);
      while (outermost->parent_ && outermost->parent_->layoutNumber_ != current)
        outermost = outermost->parent_;
      if (!outermost->parent_) return;
      arrangeAlone(*outermost);
    }
  }
};

void layoutChanged() { changed = true; }

void layOut(const Object& object) { Layout::update(object); }

}  // namespace engine
