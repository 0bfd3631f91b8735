#pragma once

#include <cstdint>
#include <string_view>

#include "data/unit_types.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Items that are bought or won and used later: boxes, and bonuses for all units or one type for some days.
// Packages take effect as soon as they are bought. Both are identified by their names in the settings.
class PlayerItems : public GameModule {
 public:
  int64_t getCount(std::string_view item) const;
  void incCount(std::string_view item, int64_t inc);
  bool use(std::string_view item);  // false without such an item, or when it can't be used by hand

  // The bonus of active items for units of a type, in percent, and the time left of one of them, a 7-day item
  // first. `what` is "Atk" or "Health".
  int getUnitItemBuff(UnitType type, std::string_view what) const;
  int64_t getUnitItemBuffCountdown(UnitType type, std::string_view what) const;  // milliseconds

  // Packages take effect at once: a bonus for some time, extended when it is active already, or a higher
  // palace.
  bool canActivate(std::string_view package) const;
  bool activate(std::string_view package);  // false, without any change, when it has no effect
  // Text key of a warning about what would be lost by buying the package now; empty for none.
  std::string_view getBuyWarning(std::string_view package) const;

  // Prices in gems. An item is cheaper the higher the barrack is, a package dearer with the palace.
  int64_t getPlayerItemPrice(std::string_view item) const;  // 0: not for sale
  int64_t getPlayerItemV2OrigionalPrice(std::string_view package) const;
  int64_t getPlayerItemV2SalePrice(std::string_view package) const;
  // Milliseconds, below 0 once it has ended.
  int64_t getPlayerItemV2Countdown(std::string_view package) const;
  int64_t getShadowCardPrice() const { return settings("ShadowCard")["gemPriceMax"].n(); }
  // For the return of the expedition's army, and for one illusion in the world war.
  int64_t getExpeditionResurrectPrice(int64_t armyValue) const;
  int64_t getWWIllusionPrice(int64_t armyValue) const;

 private:
  XSONObject settings(std::string_view item) const;
  int64_t packagePrice(std::string_view package, std::string_view price) const;
  int64_t armyPrice(int64_t armyValue, std::string_view most) const;
  void extendBuff(std::string_view item);
  static int64_t palaceLvOf(std::string_view package);  // 0 for other packages
};

}  // namespace game
