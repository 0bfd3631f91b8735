#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace game {

class XSONObject;

// A number as it stands in memory: masked, so that nobody finds the player's gems by looking for their count.
// The mask is drawn once a run.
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

// Notices when a number that it watches was changed by somebody else than the game. Main thread only.
class NumberGuard {
 public:
  void setKey(int64_t memoryKey) { key_ = memoryKey; }  // the player's

  void seal(const void* number, int64_t value);  // this is its value from now on
  void forget(const void* number) { seals_.erase(number); }
  void check(const void* number, int64_t value);

  bool takeReport();  // true once after something was changed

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

// Changes a number as a foreign hand does it: the guard hears of it only when somebody reads the number.
void editInMemory(const XSONObject& number, int64_t value);

}  // namespace game
