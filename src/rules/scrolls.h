#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/inventory_kinds.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Activating a scroll uses up copies and materials, takes some time, and then makes a type of units stronger
// for good. It also raises the scroll's power; the power of all scrolls of a unit decides its stars. Magic
// scrolls are part of `Research`.
class Scrolls : public GameModule {
 public:
  int64_t getScrollPower(const InventoryKind& kind, std::string_view id) const;  // 0 for an unknown one

  // One thing that an activation takes: copies of a "scroll", pieces of an "item", "money" or "timeSand".
  struct Need {
    std::string type, id;
    int64_t needed, owned;
    int64_t missing() const { return needed > owned ? needed - owned : 0; }
  };
  struct Needs {
    std::vector<Need> scrolls;  // the scroll itself; for a compound scroll the two that it is made of
    std::array<Need, 2> items;  // "part1" and "part2" of the scroll's row
    Need money, timeSand;
    std::vector<Need> all() const;  // in this order
    bool areMet() const;
  };
  enum class Owner { player, brotherhood };
  Needs getActivateNeeds(const InventoryKind& kind, std::string_view id, Owner owner = Owner::player) const;
  bool isActivateAllowed(const InventoryKind& kind, std::string_view id) const;

  // Pays and begins, or tells the player why not.
  bool useScroll(const InventoryKind& kind, std::string_view id);
  // The same for the brotherhood's army, paid from its store. Only the president can do this, and it takes
  // effect at once.
  bool useBroScroll(const InventoryKind& kind, std::string_view id);

  bool isScrollActivating(const InventoryKind& kind, std::string_view id) const;
  int64_t getScrollActivateCountdown(const InventoryKind& kind, std::string_view id) const;  // milliseconds
  void checkScrollActivate();  // each second: ends all that are due

  // Offers for gems: to finish an activation, and to buy everything that is missing for one.
  void gemRequestFinishScrollActivate(const InventoryKind& kind, std::string_view id);
  void gemRequestBuyScrollMaterial(const InventoryKind& kind, std::string_view id);

  // For developers: logs names in the scroll tables that don't exist.
  void updateDBID();

 private:
  XSONObject row(const InventoryKind& kind, std::string_view id) const;
  XSONObject entry(const InventoryKind& kind, std::string_view id) const;
  void change(const Need& need, int64_t by);
  int64_t worth(const Need& missing) const;
  void begin(const InventoryKind& kind, std::string_view id, const Needs& needs);
  void finishScrollActivate(const InventoryKind& kind, std::string_view id);
  void updateStars(const std::string& unitName);
  bool strengthenBroUnit(const InventoryKind& kind, std::string_view id, const Needs& needs);
  bool refuse(std::string_view why, const std::string& unit = {}) const;
};

}  // namespace game
