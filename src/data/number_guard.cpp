#include "data/number_guard.h"

#include <cstring>

#include "data/ciphers.h"
#include "data/node.h"
#include "engine/random.h"

namespace game {

MaskedNumber::Mask::Mask() {
  const auto bytes = engine::secretBytes(sizeof bits);
  std::memcpy(&bits, bytes.data(), sizeof bits);
}

// Made before all global value trees, whose numbers need it.
__attribute__((init_priority(101))) const MaskedNumber::Mask MaskedNumber::mask;

std::string NumberGuard::digestOf(int64_t value, int64_t key) {
  return md5(std::to_string(value) + ":" + std::to_string(key));
}

void NumberGuard::seal(const void* number, int64_t value) { seals_[number] = {key_, digestOf(value, key_)}; }

void NumberGuard::check(const void* number, int64_t value) {
  const auto& [key, digest] = seals_.at(number);
  if (digest == digestOf(value, key)) return;
  edited_ = true;
  seal(number, value);
}

bool NumberGuard::takeReport() { return std::exchange(edited_, false); }

NumberGuard& numberGuard() {
  static NumberGuard guard;
  return guard;
}

void editInMemory(const XSONObject& number, int64_t value) { XSONObject::Node::of(number)->n = value; }

}  // namespace game
