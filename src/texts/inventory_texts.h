#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>

#include "data/inventory_kinds.h"
#include "game/hubs.h"
#include "rules/reward.h"
#include "ui/item_tile.h"

namespace game {

// Picture and name of anything that can be owned, won, given or needed.
struct ThingLook {
  std::string picture = "none";
  std::string quality = {};  // the colour of its tile; empty for a plain one
  std::string name = {};

  ItemShown tile(std::optional<int64_t> count = std::nullopt) const { return {picture, quality, count}; }
};

// Texts and pictures of what the player can own: scrolls, materials, the king's goods, resources, and items
// for later use.
class InventoryTexts : public GameModule {
 public:
  // `kind` is a name from records and messages: "money", "scroll", "item", "policyItem", "sceptre" ... `id`
  // tells which scroll, material or good; only the king's goods have a `quality`. All screens use this
  // function.
  //
  //   tile->fill(u->inventoryTexts->getLook("policyItem", "wood", "Green").tile(12));
  ThingLook getLook(std::string_view kind, std::string_view id = "", std::string_view quality = "") const;
  ThingLook getLook(const Reward& reward) const;

  std::string getInventoryItemDesc(const InventoryKind& kind, std::string_view itemID) const;

  // The gain of an activation at this quality for an attribute of the units: +1,200; empty for none.
  std::string getScrollAttrBonus(const InventoryKind& kind, std::string_view itemID, int quality,
                                 std::string_view attrName) const;

  // How often copies of this level have strengthened the player's army, and how often they may: 2/5, red at
  // the maximum. These counts limit nothing: a scroll can be activated as long as its power grows.
  std::string getScrollActiveTimes(const InventoryKind& kind, std::string_view id, int lv) const;
  bool getScrollActiveTimesCheck(const InventoryKind& kind, std::string_view id, int lv) const;
  bool getScrollActiveStorageCheck(const InventoryKind& kind, std::string_view id, int lv) const;
  std::string getScrollActiveMaxTimes(int lv) const;

  // The bonus of one of the king's advantages: "Main bonus : Money production + 5%", the number in green.
  std::string getKingAdvantageMainAttrDesc(std::string_view slotType, std::string_view id) const;
  std::string getKingAdvantageAttachAttrDesc(std::string_view slotType, std::string_view id) const;

  // Title ("Cavalry Bonus") and effect of an item that strengthens units for some days.
  std::string getPlayerItemTitle(std::string_view item) const;
  std::string getPlayerItemDesc(std::string_view item, bool isOnDark = false) const;

 private:
  int64_t timesUsed(const InventoryKind& kind, std::string_view id, int lv) const;
  ThingLook ofInventory(const InventoryKind& kind, std::string_view id) const;
  std::string getScope(std::string_view item) const;

  mutable std::set<std::string> missing_;  // already logged: screens ask in each frame
};

}  // namespace game
