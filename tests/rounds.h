#pragma once

#include <source_location>
#include <stdexcept>
#include <string>

namespace game {

// Counts the rounds of a loop that ends when the game has done what it should, and ends the test if that
// never happens:
//
//   for (Rounds rounds; isFought(place); ++rounds) pass(21);
class Rounds {
 public:
  explicit Rounds(std::source_location where = std::source_location::current()) : where_(where) {}
  void operator++() {
    constexpr int most = 1000;
    if (++count_ > most)
      throw std::runtime_error(std::string(where_.file_name()) + ":" + std::to_string(where_.line()) +
                               ": this does not end");
  }

 private:
  std::source_location where_;
  int count_ = 0;
};

}  // namespace game
