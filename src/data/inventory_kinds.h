#pragma once

#include <array>
#include <string>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// One of the three kinds of things in a player's inventory, and where they are counted.
struct InventoryKind {
  std::string_view name;     // as messages call it; its ids are scroll1, scroll2, ...
  std::string_view section;  // of the player's tree, with an entry for each id
  std::string_view count;    // member of the entry that says how many there are
  std::string_view table;    // static table that describes each id; "item" needs none

  constexpr bool hasLevels() const { return !table.empty(); }
  std::string countOf(int lv) const {  // the member that counts the copies of one level
    return hasLevels() ? "lv" + std::to_string(lv) + "Count" : std::string(count);
  }
};

inline constexpr std::array inventoryKinds{
    InventoryKind{"scroll", "scrolls", "lv1Count", "Scrolls"},
    InventoryKind{"compoundScroll", "compoundScrolls", "lv1Count", "CompoundScrolls"},
    InventoryKind{"item", "items", "count", ""}};
inline constexpr const InventoryKind &scrollKind = inventoryKinds[0], &compoundScrollKind = inventoryKinds[1],
                                     &itemKind = inventoryKinds[2];

// A number of one thing in the store of a player or a brotherhood. 0 for a thing that the store lacks: the
// tables may list scrolls that are newer.
inline int64_t numberIn(const XSONObject& store, const InventoryKind& kind, std::string_view id,
                        std::string_view member) {
  const auto thing = store[kind.section][id];
  return thing.exists() ? thing[member].n(0) : 0;
}

// The number of the first scroll that strengthens a kind of unit. Scrolls below it are magic.
inline constexpr int firstUnitScroll = 18;

// The digits of an id as a number: 18 for scroll18; 0 for an id without digits.
constexpr int getNumberFromString(std::string_view id) {
  int number = 0;
  for (char c : id)
    if (c >= '0' && c <= '9') number = number * 10 + (c - '0');
  return number;
}

// Null when no kind has this name.
constexpr const InventoryKind* inventoryKind(std::string_view name) {
  for (const auto& kind : inventoryKinds)
    if (kind.name == name) return &kind;
  return nullptr;
}

}  // namespace game
