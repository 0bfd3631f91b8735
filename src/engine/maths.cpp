#include "engine/maths.h"

#include <sstream>

namespace engine {
namespace {

std::optional<Colour> readHexadecimal(std::string_view digits) {
  if (digits.size() != 6 && digits.size() != 8) return std::nullopt;
  float channels[4] = {0, 0, 0, 1};
  for (size_t k = 0; k < digits.size(); k += 2) {
    int value = 0;
    for (char c : digits.substr(k, 2)) {
      if (!std::isxdigit(static_cast<unsigned char>(c))) return std::nullopt;
      value = value * 16 + (std::isdigit(static_cast<unsigned char>(c)) ? c - '0' : (c | 32) - 'a' + 10);
    }
    channels[k / 2] = float(value) / 255;
  }
  return Colour{channels[0], channels[1], channels[2], channels[3]};
}

// A pseudorandom number, 0..1, that is always the same for a point of the lattice.
float corner(int x, int y) {
  uint32_t mix = uint32_t(x) * 0x8da6b343u ^ uint32_t(y) * 0xd8163841u;
  mix = (mix ^ mix >> 15) * 0x2c1b3c6du;
  mix = (mix ^ mix >> 12) * 0x297a2d39u;
  return float((mix ^ mix >> 15) & 0xffffff) / float(0xffffff);
}

float eased(float t) { return t * t * (3 - 2 * t); }

}  // namespace

std::optional<Colour> readColour(std::string_view text) {
  if (text.starts_with('#')) return readHexadecimal(text.substr(1));
  std::istringstream numbers{std::string(text)};
  double r, g, b, a;
  if (!(numbers >> r >> g >> b >> a) || !(numbers >> std::ws).eof()) return std::nullopt;
  return Colour{ratio(r), ratio(g), ratio(b), ratio(a)};
}

float lerp(float from, float to, double way) { return from + (to - from) * ratio(way); }
Vec3 lerp(Vec3 from, Vec3 to, double way) { return from + (to - from) * ratio(way); }
Colour lerp(Colour from, Colour to, double way) {
  return {lerp(from.r, to.r, way), lerp(from.g, to.g, way), lerp(from.b, to.b, way), lerp(from.a, to.a, way)};
}

float noise(float x, float y) {
  const int left = int(std::floor(x)), low = int(std::floor(y));
  const float across = eased(x - float(left)), up = eased(y - float(low));
  return lerp(lerp(corner(left, low), corner(left + 1, low), across),
              lerp(corner(left, low + 1), corner(left + 1, low + 1), across), up);
}

}  // namespace engine
