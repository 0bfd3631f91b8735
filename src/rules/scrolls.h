#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/inventory_kinds.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Activating a scroll uses up copies and materials, takes its time, and then makes a kind of units stronger
// for good. The scroll's own power grows with it, and with the power of all scrolls of a unit its stars.
// Magic scrolls have nothing to do with it.
class Scrolls : public GameModule {
 public:
  int64_t getScrollPower(const InventoryKind& kind, std::string_view id) const;  // 0 for an unknown one

  // One thing that an activation takes: copies of a "scroll", pieces of an "item", "money" or "timeSand".
  struct Need {
    std::string type, id;
    int64_t needed, owned;
    int64_t missing() const { return needed > owned ? needed - owned : 0; }
  };
  enum class Owner { player, brotherhood };
  std::vector<Need> getActivateNeeds(const InventoryKind& kind, std::string_view id,
                                     Owner owner = Owner::player) const;
  bool isActivateAllowed(const InventoryKind& kind, std::string_view id) const;  // all is there

  // Pays and begins, or tells the player why not.
  bool useScroll(const InventoryKind& kind, std::string_view id);
  // The same from his brotherhood's store and for its army, as its president: it is done at once.
  bool useBroScroll(const InventoryKind& kind, std::string_view id);

  bool isScrollActivating(const InventoryKind& kind, std::string_view id) const;
  int64_t getScrollActivateCountdown(const InventoryKind& kind, std::string_view id) const;  // milliseconds
  void checkScrollActivate();  // each second: ends all that are due

  // For gems: the rest of the time, and all that is missing at once.
  void gemRequestFinishScrollActivate(const InventoryKind& kind, std::string_view id);
  void gemRequestBuyScrollMaterial(const InventoryKind& kind, std::string_view id);

  // For developers: names in the tables that lead nowhere.
  void updateDBID();

 private:
  XSONObject row(const InventoryKind& kind, std::string_view id) const;
  XSONObject entry(const InventoryKind& kind, std::string_view id) const;
  void change(const Need& need, int64_t by);
  int64_t worth(const Need& missing) const;
  void begin(const InventoryKind& kind, std::string_view id, const std::vector<Need>& needs);
  void finishScrollActivate(const InventoryKind& kind, std::string_view id);
  void updateStars(const std::string& unitName);
  bool strengthenBroUnit(const InventoryKind& kind, std::string_view id, const std::vector<Need>& needs);
  bool refuse(std::string_view why, const std::string& unit = {}) const;
};

}  // namespace game
