#include "engine/random.h"

#include <openssl/rand.h>

#include <cstdio>
#include <stdexcept>

namespace engine {
namespace {

uint64_t anywhere() {
  uint64_t seed = 0;
  for (unsigned char byte : secretBytes(sizeof seed)) seed = seed << 8 | byte;
  return seed;
}

}  // namespace

Random::Random() : source_(anywhere()) {}

int64_t Random::whole(int64_t from, int64_t below) {
  if (from == below) return from;
  if (from > below) throw std::invalid_argument("chance: the lower bound is above the upper one");
  const uint64_t range = uint64_t(below) - uint64_t(from);
  uint64_t draw = source_();
  if (draw < range)  // only the lowest draws can be among those that would favour small numbers
    for (const uint64_t unfair = -range % range; draw < unfair;) draw = source_();
  return int64_t(uint64_t(from) + draw % range);
}

double Random::fraction() { return double(source_() >> 11) * 0x1p-53; }

double Random::between(double from, double to) {
  return from + (to - from) * (double(source_() >> 11) / double((uint64_t(1) << 53) - 1));
}

Random& chance() {
  static Random chance;
  return chance;
}

std::string secretBytes(size_t count) {
  std::string bytes(count, '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(count)) != 1)
    throw std::runtime_error("the system gives no secure random bytes");
  return bytes;
}

std::string guid() {
  auto bytes = secretBytes(16);
  bytes[6] = char((bytes[6] & 0x0f) | 0x40);
  bytes[8] = char((bytes[8] & 0x3f) | 0x80);
  std::string text;
  for (size_t k = 0; k < bytes.size(); ++k) {
    if (k == 4 || k == 6 || k == 8 || k == 10) text += '-';
    char digits[3];
    std::snprintf(digits, sizeof digits, "%02x", static_cast<unsigned char>(bytes[k]));
    text += digits;
  }
  return text;
}

}  // namespace engine
