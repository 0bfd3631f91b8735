#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "game/hubs.h"

namespace game {

// The king's advantages lie in two rows of slots: "policy" and "equipment". A slot holds one of them, by its
// id, or nothing.
class King : public GameModule {
 public:
  // White 1 .. Orange 5; anything else counts as White.
  static int qualityStrToInt(std::string_view baseQuality);
  static std::string qualityIntToStr(int quality);

  // After the palace or the VIP level has risen, or a slot was bought. No slot is ever taken away.
  void checkKingSlotUnlock();
  int64_t getKingUnlockedSlotCount(std::string_view slotType) const;

  // What would unlock more slots: higher levels, and gems.
  struct UnlockCondition {
    enum class Type { palaceLv, vipLv, gem } unlockType;
    int64_t value;  // the level, or the price
  };
  std::vector<UnlockCondition> getUnlockConditions(std::string_view slotType) const;

  // An advantage leaves the slot that it was in.
  void changeSlotData(std::string_view slotType, int slotIndex, std::string_view newID);
  std::string getSlotID(std::string_view slotType, int slotIndex) const;
};

}  // namespace game
