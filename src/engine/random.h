#pragma once

#include <cstdint>
#include <random>
#include <string>

namespace engine {

// A source of chance. The same seed gives the same draws on every machine.
class Random {
 public:
  Random();  // begins anywhere
  explicit Random(uint64_t seed) : source_(seed) {}

  int64_t whole(int64_t from, int64_t below);  // without `below`; equal bounds give `from`, reversed ones throw
  double fraction();                           // in [0, 1)
  double between(double from, double to);      // both ends included

 private:
  std::mt19937_64 source_;
};

// The main thread's own.
Random& chance();

// From the system's secure source; any thread.
std::string secretBytes(size_t count);
std::string guid();

}  // namespace engine
