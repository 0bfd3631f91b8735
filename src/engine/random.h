#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>

namespace engine {

// A generator of random numbers. The same seed gives the same numbers on every machine.
class Random {
 public:
  Random();  // with a random seed
  explicit Random(uint64_t seed) : state_(seed) {}

  // A whole number from `from` to `below` - 1. Equal bounds give `from`, reversed ones throw.
  int64_t whole(int64_t from, int64_t below) {
    if (from == below) return from;
    if (from > below) throw std::invalid_argument("chance: the lower bound is above the upper one");
    const uint64_t range = uint64_t(below) - uint64_t(from);
    uint64_t drawn = draw();
    if (drawn < range)  // `unfair` is below `range`; draws below it would favour small results
      for (const uint64_t unfair = -range % range; drawn < unfair;) drawn = draw();
    return int64_t(uint64_t(from) + drawn % range);
  }
  double fraction() { return double(draw() >> 11) * 0x1p-53; }  // in [0, 1)
  double between(double from, double to);                       // both ends included

 private:
  // SplitMix64: fast, and cheap to seed. A battle draws thousands of numbers, and many generators serve only
  // one event.
  uint64_t draw() {
    uint64_t x = state_ += 0x9E3779B97F4A7C15;
    x = (x ^ x >> 30) * 0xBF58476D1CE4E5B9;
    x = (x ^ x >> 27) * 0x94D049BB133111EB;
    return x ^ x >> 31;
  }
  uint64_t state_;
};

// The generator of the main thread.
Random& chance();

// Both use the system's secure random source. Any thread may call.
std::string secretBytes(size_t count);
std::string guid();

}  // namespace engine
