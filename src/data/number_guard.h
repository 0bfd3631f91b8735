#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace game {

class XSONObject;

// A number that is masked in memory, so that cheating tools cannot find the player's gems by searching for
// their amount. The mask is random for each run.
class MaskedNumber {
 public:
  MaskedNumber(int64_t value = 0) : hidden_(uint64_t(value) ^ mask.bits) {}
  operator int64_t() const { return int64_t(hidden_ ^ mask.bits); }

 private:
  struct Mask {
    Mask();
    uint64_t bits;
  };
  static const Mask mask;

  uint64_t hidden_;
};

// Detects when a watched number was changed in memory from outside the game. Main thread only.
class NumberGuard {
 public:
  void setKey(int64_t memoryKey) { key_ = memoryKey; }  // the key that the server gave the player

  void seal(const void* number, int64_t value);  // from now on, `number` must have this value
  void forget(const void* number) { seals_.erase(number); }
  void check(const void* number, int64_t value);

  bool takeReport();  // true once after a change from outside

 private:
  struct Seal {
    int64_t key;
    std::string digest;
  };
  static std::string digestOf(int64_t value, int64_t key);

  int64_t key_ = 0;
  std::map<const void*, Seal> seals_;
  bool edited_ = false;
};

NumberGuard& numberGuard();

// Changes a number in memory as a cheating tool does: the guard notices it when the number is read next.
void editInMemory(const XSONObject& number, int64_t value);

}  // namespace game
