#pragma once

#include <array>
#include <string>
#include <string_view>

namespace game {

// What a player keeps of one kind, and how it is counted.
struct InventoryKind {
  std::string_view name;     // in messages; its ids are scroll1, scroll2, ...
  std::string_view section;  // the player's, with an entry for each id
  std::string_view count;    // of the entry: how many there are
  std::string_view table;    // what each id is; the items need none

  constexpr bool hasLevels() const { return !table.empty(); }
  std::string countOf(int lv) const {  // the copies of one level
    return hasLevels() ? "lv" + std::to_string(lv) + "Count" : std::string(count);
  }
};

inline constexpr std::array inventoryKinds{
    InventoryKind{"scroll", "scrolls", "lv1Count", "Scrolls"},
    InventoryKind{"compoundScroll", "compoundScrolls", "lv1Count", "CompoundScrolls"},
    InventoryKind{"item", "items", "count", ""}};
inline constexpr const InventoryKind &scrollKind = inventoryKinds[0], &compoundScrollKind = inventoryKinds[1],
                                     &itemKind = inventoryKinds[2];

// The number of scroll18 is 18; 0 for an id without one.
constexpr int getNumberFromString(std::string_view id) {
  int number = 0;
  for (char c : id)
    if (c >= '0' && c <= '9') number = number * 10 + (c - '0');
  return number;
}

// Null for a name that is none of the three.
constexpr const InventoryKind* inventoryKind(std::string_view name) {
  for (const auto& kind : inventoryKinds)
    if (kind.name == name) return &kind;
  return nullptr;
}

}  // namespace game
