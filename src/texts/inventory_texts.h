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

// How a thing looks that can be owned, won, given or needed.
struct ThingLook {
  std::string picture = "none";
  std::string quality = {};  // the colour of its tile; empty for a plain one
  std::string name = {};

  ItemShown tile(std::optional<int64_t> count = std::nullopt) const { return {picture, quality, count}; }
};

// What belongs to the player and how it reads: scrolls, materials, the king's goods, resources, and things to
// be used later.
class InventoryTexts : public GameModule {
 public:
  // By the kind that records and messages name: "money", "scroll", "item", "policyItem", "sceptre" ... Which
  // scroll, material or good it is says the id, and the king's goods have a quality. All screens ask here.
  //
  //   tile->fill(u->inventoryTexts->getLook("policyItem", "wood", "Green").tile(12));
  ThingLook getLook(std::string_view kind, std::string_view id = "", std::string_view quality = "") const;
  ThingLook getLook(const Reward& reward) const;

  std::string getInventoryItemDesc(const InventoryKind& kind, std::string_view itemID) const;

  // What an activation at this quality adds to an attribute of the units: +1,200, or nothing.
  std::string getScrollAttrBonus(const InventoryKind& kind, std::string_view itemID, int quality,
                                 std::string_view attrName) const;

  // How often copies of a level have strengthened the player's army, and may: 2/5, red once that is all. His
  // scrolls are activated as long as their power grows, whatever these counts say.
  std::string getScrollActiveTimes(const InventoryKind& kind, std::string_view id, int lv) const;
  bool getScrollActiveTimesCheck(const InventoryKind& kind, std::string_view id, int lv) const;
  bool getScrollActiveStorageCheck(const InventoryKind& kind, std::string_view id, int lv) const;
  std::string getScrollActiveMaxTimes(int lv) const;

  // What an advantage of the king brings: "Main bonus : Money production + 5%", the number in green.
  std::string getKingAdvantageMainAttrDesc(std::string_view slotType, std::string_view id) const;
  std::string getKingAdvantageAttachAttrDesc(std::string_view slotType, std::string_view id) const;

  // Strength for some days: "Cavalry Bonus", and what exactly it does.
  std::string getPlayerItemTitle(std::string_view item) const;
  std::string getPlayerItemDesc(std::string_view item, bool isOnDark = false) const;

 private:
  int64_t timesUsed(const InventoryKind& kind, std::string_view id, int lv) const;
  ThingLook ofInventory(const InventoryKind& kind, std::string_view id) const;
  std::string getScope(std::string_view item) const;

  mutable std::set<std::string> missing_;  // screens ask in each frame, and it is told once
};

}  // namespace game
