#include "ui/qualities.h"

#include <algorithm>
#include <cmath>

#include "data/name_lists.h"
#include "engine/scene.h"

namespace game {
namespace {

bool isQuality(std::string_view name) { return std::ranges::find(qualities, name) != qualities.end(); }

}  // namespace

engine::Colour getQualityColor(std::string_view quality) {
  return isQuality(quality) ? engine::colourNamed("quality" + std::string(quality)) : engine::Colour{};
}

std::string getQualityText(std::string_view quality, std::string_view text) {
  return isQuality(quality) ? getColourText("quality" + std::string(quality), text) : "";
}

std::string getColourText(std::string_view name, std::string_view text) {
  const auto colour = engine::colourNamed(name);
  std::string tag = "<color=#";
  for (const float channel : {colour.r, colour.g, colour.b}) {
    constexpr char digits[] = "0123456789abcdef";
    const auto value = size_t(std::lround(channel * 255));
    tag += {digits[value / 16], digits[value % 16]};
  }
  return tag + ">" + std::string(text) + "</color>";
}

}  // namespace game
