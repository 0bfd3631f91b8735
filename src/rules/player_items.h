#pragma once

#include <cstdint>
#include <string_view>

#include "data/unit_types.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Things that are bought or won and used later: boxes, and strength for all units or one kind for some days.
// Packages work from the moment they are bought. All are known by their names in the settings.
class PlayerItems : public GameModule {
 public:
  int64_t getCount(std::string_view item) const;
  void incCount(std::string_view item, int64_t inc);
  bool use(std::string_view item);  // false for one that is not there, or works by itself

  // How many percent stronger running items make a kind of units, and for how long: "Atk" or "Health".
  int getUnitItemBuff(UnitType type, std::string_view what) const;
  int64_t getUnitItemBuffCountdown(UnitType type, std::string_view what) const;  // milliseconds

  // A package that works from now on: a bonus for some time, longer when it runs already, or a higher palace.
  bool canActivate(std::string_view package) const;
  bool activate(std::string_view package);  // false, and nothing changes, for one that brings nothing
  // What its buyer would lose just now: the key of a sentence, or nothing.
  std::string_view getLossBy(std::string_view package) const;

  // Prices in gems. An item is cheaper the higher the barrack is, a package dearer with the palace.
  int64_t getPlayerItemPrice(std::string_view item) const;  // 0: not for sale
  int64_t getPlayerItemV2OrigionalPrice(std::string_view package) const;
  int64_t getPlayerItemV2SalePrice(std::string_view package) const;
  // Milliseconds, below 0 once it has ended.
  int64_t getPlayerItemV2Countdown(std::string_view package) const;
  int64_t getShadowCardPrice() const { return settings("ShadowCard")["gemPriceMax"].n(); }
  // Of an army that returns to the expedition, and of one that only seems to be there.
  int64_t getExpeditionResurrectPrice(int64_t armyValue) const;
  int64_t getWWIllusionPrice(int64_t armyValue) const;

 private:
  XSONObject settings(std::string_view item) const;
  int64_t packagePrice(std::string_view package, std::string_view price) const;
  int64_t armyPrice(int64_t armyValue, std::string_view most) const;
  void extendBuff(std::string_view item);
  static int64_t palaceLvOf(std::string_view package);  // 0 for another package
};

}  // namespace game
