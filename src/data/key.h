#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <utility>

namespace game {

// A member's name, prepared for fast comparison. Up to 15 bytes are packed into the two words, with their
// number in the last byte; of a longer name `high` holds a hash.
class Name {
 public:
  explicit Name(std::string_view text) : text(text) {
    const size_t size = text.size();
    const char* begin = text.data();
    if (size > near) {
      high = std::hash<std::string_view>{}(text) | longMark;
      return;
    }
    if (size >= 8) {
      low = load<uint64_t>(begin);
      if (size > 8) high = load<uint64_t>(begin + size - 8) >> (16 - size) * 8;
    } else if (size >= 4) {
      low = load<uint32_t>(begin) | uint64_t(load<uint32_t>(begin + size - 4)) << (size - 4) * 8;
    } else {
      for (size_t k = 0; k < size; ++k) low |= uint64_t(uint8_t(begin[k])) << k * 8;
    }
    high |= uint64_t(size) << 56;
  }

  bool isLong() const { return high >= longMark; }
  uint64_t hash() const { return mix(low, high); }

  static constexpr size_t near = 15;
  static constexpr uint64_t longMark = uint64_t(0xFF) << 56;
  static uint64_t mix(uint64_t low, uint64_t high) {
    const auto product = (unsigned __int128)(low ^ 0x9E3779B97F4A7C15u) * (high ^ 0xD6E8FEB86659FD93u);
    return uint64_t(product >> 64) ^ uint64_t(product);
  }

  std::string_view text;
  uint64_t low = 0, high = 0;

 private:
  template <class Word>
  static Word load(const char* from) {
    Word word;
    std::memcpy(&word, from, sizeof word);
    return word;
  }
};

// A member's name as the tree stores it. Only names over 15 bytes are allocated on the heap.
class Key {
 public:
  Key() = default;
  explicit Key(const Name& name) : low_(name.low), high_(name.high) {
    if (name.isLong()) low_ = reinterpret_cast<uint64_t>(new std::string(name.text));
  }
  Key(Key&& other) noexcept : low_(std::exchange(other.low_, 0)), high_(std::exchange(other.high_, 0)) {}
  Key& operator=(Key&& other) noexcept {
    std::swap(low_, other.low_);
    std::swap(high_, other.high_);
    return *this;
  }
  ~Key() {
    if (isLong()) delete far();
  }

  Key copy() const { return Key(Name(text())); }
  std::string_view text() const {
    return isLong() ? *far() : std::string_view(reinterpret_cast<const char*>(this), size_t(high_ >> 56));
  }
  bool is(const Name& name) const {
    return high_ == name.high && (name.isLong() ? *far() == name.text : low_ == name.low);
  }
  uint64_t hash() const { return Name::mix(isLong() ? 0 : low_, high_); }

 private:
  bool isLong() const { return high_ >= Name::longMark; }
  const std::string* far() const { return reinterpret_cast<const std::string*>(low_); }

  uint64_t low_ = 0, high_ = 0;
};

}  // namespace game
