#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>

#include "data/inventory_kinds.h"
#include "data/name_lists.h"
#include "game/hubs.h"

namespace game {

// The player's scrolls and materials with their counts, and which of them battles and chests bring.
//
//   i->inventory->addScroll(i->inventory->getScroll("campaign", 2));  // five, for the player's units
//   i->inventory->incCount(scrollKind, "scroll18", -3);               // three copies are used up
//
// Changes are marked for the server, and saved at the end of the frame.
class Inventory : public GameModule {
 public:
  // Ids by the names that the tables use; empty for an unknown name. Compound scrolls are found, too.
  std::string getScrollIDByName(std::string_view scrollName) const;
  std::string getItemIDByName(std::string_view itemName) const;

  // Draws what a battle with so many stars brings, as a list of ids: for the player's current units; if there
  // is nothing for them, for earlier units, then for any (materials only from barrack level 22 on). For a
  // chest `mode` is empty.
  XSONObject getScroll(std::string_view mode, int star) const;
  XSONObject getItem(std::string_view mode, int star) const;

  // Adds one piece for each id of a list; scrolls come at the first level. Skips unknown ids, and returns how
  // many were added.
  int addScroll(const XSONObject& ids) { return add(scrollKind, ids, "AddScroll"); }
  int addItem(const XSONObject& ids) { return add(itemKind, ids, "AddItem"); }

  // How many there are of one thing: copies of one level, or pieces of a material, which has no levels.
  int64_t getCount(const InventoryKind& kind, std::string_view id, int lv = 1) const;
  void incCount(const InventoryKind& kind, std::string_view id, int64_t inc, int lv = 1);

  // Sells at once. A scroll brings a part of its value, doubled with each level; the price of materials rises
  // with the player's palace. The president can also sell from the brotherhood's store, for its money. False
  // when there are too few.
  int64_t getSellPrice(const InventoryKind& kind, std::string_view id, int lv, int64_t amount) const;
  bool sellInventoryItem(const InventoryKind& kind, std::string_view id, int lv, int64_t amount);
  int64_t getBroSellPrice(const InventoryKind& kind, std::string_view id, int lv, int64_t amount) const;
  bool sellBroInventoryItem(const InventoryKind& kind, std::string_view id, int lv, int64_t amount);

  // Call when the player has got a new unit: makes its scrolls available.
  void unlockReachedScrolls();

  // Marks another change of a scroll or a material for the server.
  void mark(const InventoryKind& kind, std::string_view id);

 private:
  struct Index {
    XSONObject table;  // from which `ids` was made
    std::map<std::string, std::string, std::less<>> ids;
  };
  std::string idOf(Index& index, std::initializer_list<const InventoryKind*> kinds,
                   std::string_view name) const;

  // Ids that may be drawn: for the player's current units, for earlier ones, and all. An id that is listed
  // several times is drawn more often.
  struct Candidates {
    Names current, past, all;
  };
  Candidates scrollCandidates() const;
  Candidates itemCandidates() const;
  Names* groupOf(Candidates& candidates, const InventoryKind& kind, std::string_view id,
                 const XSONObject& row) const;
  int getDrawCount(std::string_view mode, int star) const;
  XSONObject draw(int count, std::initializer_list<const Names*> groups) const;  // first non-empty one
  int add(const InventoryKind& kind, const XSONObject& ids, std::string_view event);

  mutable Index scrolls_, items_;
};

}  // namespace game
