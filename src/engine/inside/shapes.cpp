#include "engine/inside/shapes.h"

namespace engine {

Corner between(const Corner& a, const Corner& b, float way) {
  return {a.at + (b.at - a.at) * way, a.uv + (b.uv - a.uv) * way, lerp(a.colour, b.colour, way)};
}

Outline cutShape(Outline shape, const Rect& to, Vec2 Corner::*where) {
  shape = cutShape(shape, [&](const Corner& c) { return (c.*where).x - to.left; });
  shape = cutShape(shape, [&](const Corner& c) { return to.right - (c.*where).x; });
  shape = cutShape(shape, [&](const Corner& c) { return (c.*where).y - to.top; });
  return cutShape(shape, [&](const Corner& c) { return to.bottom - (c.*where).y; });
}

Rect boundsOf(std::span<const Vec2> points) {
  Rect r{points[0].x, points[0].y, points[0].x, points[0].y};
  for (Vec2 p : points)
    r = {std::min(r.left, p.x), std::min(r.top, p.y), std::max(r.right, p.x), std::max(r.bottom, p.y)};
  return r;
}

Clip Clip::within(std::array<Vec2, 4> points) const {
  Clip next = *this;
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
    next.slants_.push_back(points);
  }
  next.bounds_ = next.bounds_.cut(bounds);
  return next;
}

Outline Clip::cut(Outline shape) const {
  shape = cutShape(std::move(shape), bounds_, &Corner::at);
  for (const auto& slant : slants_)
    for (size_t k = 0; k < 4 && shape.size() > 2; ++k) {
      const Vec2 a = slant[k], b = slant[(k + 1) % 4];
      shape = cutShape(shape, [&](const Corner& c) {
        return (b.x - a.x) * (c.at.y - a.y) - (b.y - a.y) * (c.at.x - a.x);
      });
    }
  return shape;
}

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

}  // namespace engine
