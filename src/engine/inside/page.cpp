#include "engine/inside/page.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float lineEnd = 5;  // units: width of the selection at a line end

Page::Place endOf(const Page::Line& line) {
  return line.letters.empty() ? Page::Place{line.from} : Page::Place{line.letters.back().to, true};
}

}  // namespace

const Page::Line& Page::lineOf(Place place) const {
  auto line = std::ranges::upper_bound(lines_, place.byte, {}, &Line::from) - 1;
  if (place.follows && line != lines_.begin() && line->from == place.byte)
    if (const auto& last = line[-1]; !last.letters.empty() && last.letters.back().to == place.byte) --line;
  return *line;
}

float Page::caretAt(Place place) const {
  const auto& line = lineOf(place);
  const auto next = std::ranges::find(line.letters, place.byte, &Letter::from);
  const auto last = std::ranges::find(line.letters, place.byte, &Letter::to);
  if (last != line.letters.end() && (place.follows || next == line.letters.end())) return last->ends;
  return next != line.letters.end() ? next->begins : line.begins;
}

Page::Place Page::placeAt(Vec2 point) const {
  const auto found = std::ranges::find_if(lines_, [&](const Line& line) { return point.y < line.bottom; });
  const auto& line = found != lines_.end() ? *found : lines_.back();
  const auto away = [&](const Letter& letter) {
    const auto [left, right] = std::minmax(letter.begins, letter.ends);
    return std::max({left - point.x, point.x - right, 0.0f});
  };
  const auto letter = std::ranges::min_element(line.letters, {}, away);
  if (letter == line.letters.end()) return {line.from};
  const bool isPast = std::abs(point.x - letter->ends) < std::abs(point.x - letter->begins);
  return isPast ? Place{letter->to, true} : Place{letter->from};
}

std::pair<Page::Place, Page::Place> Page::endsOf(Place place) const {
  const auto& line = lineOf(place);
  return {{line.from}, endOf(line)};
}

size_t Page::before(size_t byte) const {
  for (auto line = lines_.rbegin(); line != lines_.rend(); ++line) {
    if (line->from >= byte) continue;
    const auto& letters = line->letters;
    for (auto letter = letters.rbegin(); letter != letters.rend(); ++letter)
      if (letter->from < byte) return letter->to < byte ? letter->to : letter->from;
    return line->from;
  }
  return 0;
}

size_t Page::after(size_t byte) const {
  for (const auto& line : lines_) {
    if (line.from > byte) return line.from;
    for (const auto& letter : line.letters)
      if (letter.to > byte) return letter.to;
  }
  return byte;
}

// Letters that stand side by side share a box.
std::vector<Rect> Page::boxes(size_t from, size_t to) const {
  std::vector<Rect> all;
  for (const auto& line : lines_) {
    const auto add = [&](float begins, float ends) {
      const auto [left, right] = std::minmax(begins, ends);
      if (!all.empty() && all.back().top == line.top) {
        auto& last = all.back();
        if (last.right == left) return void(last.right = right);
        if (last.left == right) return void(last.left = left);
      }
      all.push_back({left, line.top, right, line.bottom});
    };
    for (const auto& letter : line.letters)
      if (letter.from >= from && letter.to <= to) add(letter.begins, letter.ends);
    if (const size_t end = endOf(line).byte; end >= from && end < to)
      add(line.ends, line.ends + (line.leftward ? -lineEnd : lineEnd));
  }
  return all;
}

}  // namespace engine
