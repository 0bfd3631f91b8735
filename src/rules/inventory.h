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

// The scrolls and materials that the player holds, counted, and which of them battles and chests bring.
//
//   i->inventory->addScroll(i->inventory->getScroll("campaign", 2));  // five, for his units
//   i->inventory->incCount(scrollKind, "scroll18", -3);               // three copies are used up
//
// What changes is marked for the server; whoever calls saves.
class Inventory : public GameModule {
 public:
  // Ids by the names that the tables use; empty for a name that nothing has. Both kinds of scrolls are looked
  // through.
  std::string getScrollIDByName(std::string_view scrollName) const;
  std::string getItemIDByName(std::string_view itemName) const;

  // What a battle with so many stars brings: a list of ids, drawn at random. They belong to the units that
  // the player has now; when there are none, to those that he had before, then to any. A chest asks without a
  // mode.
  XSONObject getScroll(std::string_view mode, int star) const;
  XSONObject getItem(std::string_view mode, int star) const;

  // Books one piece for each id of a list; scrolls come at the first level. An unknown id stays away alone:
  // gives how many were booked.
  int addScroll(const XSONObject& ids) { return add(scrollKind, ids, "AddScroll"); }
  int addItem(const XSONObject& ids) { return add(itemKind, ids, "AddItem"); }

  // How many there are of one thing: copies of one level, or pieces of a material, which has no levels.
  int64_t getCount(const InventoryKind& kind, std::string_view id, int lv = 1) const;
  void incCount(const InventoryKind& kind, std::string_view id, int64_t inc, int lv = 1);

  // Sold at once, for a share of what a scroll is worth and twice as much for each level, or at the price of
  // materials. A brotherhood's president sells from its store, for its money. False when there are too few.
  int64_t getSellPrice(const InventoryKind& kind, std::string_view id, int lv, int64_t amount) const;
  bool sellInventoryItem(const InventoryKind& kind, std::string_view id, int lv, int64_t amount);
  int64_t getBroSellPrice(const InventoryKind& kind, std::string_view id, int lv, int64_t amount) const;
  bool sellBroInventoryItem(const InventoryKind& kind, std::string_view id, int lv, int64_t amount);

  // The player has got a new unit: what belongs to it is available.
  void unlockReachedScrolls();

  // Something else about a scroll or a material has changed.
  void mark(const InventoryKind& kind, std::string_view id);

 private:
  struct Index {
    XSONObject table;  // that was read
    std::map<std::string, std::string, std::less<>> ids;
  };
  std::string idOf(Index& index, std::initializer_list<const InventoryKind*> kinds,
                   std::string_view name) const;

  // What may be drawn, by whose units it belongs to. Names that come several times are drawn more often.
  struct Candidates {
    Names current, past, all;
  };
  Candidates scrollCandidates() const;
  Candidates itemCandidates() const;
  Names* groupOf(Candidates& candidates, const InventoryKind& kind, std::string_view id,
                 const XSONObject& row) const;
  int getDrawCount(std::string_view mode, int star) const;
  XSONObject draw(int count, std::initializer_list<const Names*> groups) const;  // from the first with any
  int add(const InventoryKind& kind, const XSONObject& ids, std::string_view event);

  mutable Index scrolls_, items_;
};

}  // namespace game
