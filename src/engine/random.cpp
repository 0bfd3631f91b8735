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

Random::Random() : state_(anywhere()) {}

double Random::between(double from, double to) {
  return from + (to - from) * (double(draw() >> 11) / double((uint64_t(1) << 53) - 1));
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
