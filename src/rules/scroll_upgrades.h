#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/inventory_kinds.h"
#include "game/hubs.h"

namespace game {

// Three copies of a scroll may become one of the next level, with luck and after a while; two scrolls of the
// first level become a compound one at once.
class ScrollUpgrades : public GameModule {
 public:
  static constexpr int highestLv = 5, copies = 3;

  struct Upgrade {
    int64_t money, seconds;
    bool moneyCheck, copiesCheck;
  };
  Upgrade getUpgrade(const InventoryKind& kind, std::string_view id, int lv) const;
  static float getChance(int64_t lv);  // of success for copies of this level, 0 to 1
  // Pays and begins; only one runs at a time.
  bool scrollUpgrade(const InventoryKind& kind, std::string_view id, int lv);
  bool isUpgrading() const;
  int64_t getUpgradeCountdown() const;  // milliseconds
  void checkScrollUpgrade();            // each frame
  void gemRequestFinishScrollUpgrading();

  struct Craft {
    int64_t money = 0, timeSand = 0;
    std::string com1ID = {}, com2ID = {};
    bool moneyCheck = false, timeSandCheck = false, com1Check = false, com2Check = false;
    bool isPossible() const { return moneyCheck && timeSandCheck && com1Check && com2Check; }
  };
  Craft getCraft(std::string_view craftID, int craftNumber = 1) const;
  bool scrollCraft(std::string_view craftID, int craftNumber = 1);
};

}  // namespace game
