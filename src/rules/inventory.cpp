#include "rules/inventory.h"

#include <algorithm>

#include "battle/modes.h"
#include "data/analysis.h"
#include "data/database.h"
#include "data/numbers.h"
#include "data/scroll_power.h"
#include "engine/log.h"
#include "engine/random.h"
#include "rules/brotherhood.h"
#include "rules/ledger.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "rules/units.h"
#include "ui/badges.h"

namespace game {
namespace {

constexpr int highestNumber = 200, highestLootable = 100;  // of an id

// Calls with the kind, the id and the table's row of each scroll in the player's tree that belongs to a unit.
template <class Visit>
void eachUnitScroll(const XSONObject& db, Visit visit) {
  for (const auto* kind : {&scrollKind, &compoundScrollKind})
    for (const auto& id : numbered(kind->name, 1, highestLootable)) {
      const auto row = db[kind->table][id];
      if (row.exists() && row["unlockUnit"].str() != "null" && db[kind->section].HasField(id))
        visit(*kind, id, row);
    }
}

void addOnce(Names& names, const std::string& name) {
  if (std::ranges::find(names, name) == names.end()) names.push_back(name);
}

}  // namespace

std::string Inventory::getScrollIDByName(std::string_view scrollName) const {
  return idOf(scrolls_, {&scrollKind, &compoundScrollKind}, scrollName);
}
std::string Inventory::getItemIDByName(std::string_view itemName) const {
  return idOf(items_, {&itemKind}, itemName);
}

// Rebuilds the index when the table was replaced. Of two things with one name the lower number counts.
std::string Inventory::idOf(Index& index, std::initializer_list<const InventoryKind*> kinds,
                            std::string_view name) const {
  const auto tableOf = [this](const InventoryKind& kind) {
    return i->d->db[kind.hasLevels() ? kind.table : kind.section];
  };
  if (const auto table = tableOf(**kinds.begin()); !index.table.isSame(table)) {
    index = {table, {}};
    for (int n = 1; n <= highestNumber; ++n)
      for (const auto* kind : kinds) {
        const auto id = std::string(kind->name) + std::to_string(n);
        const auto row = tableOf(*kind)[id];
        if (row.exists()) index.ids.emplace(row[kind->hasLevels() ? "scrollName" : "itemName"].str(), id);
      }
  }
  const auto found = index.ids.find(name);
  return found == index.ids.end() ? "" : found->second;
}

// A compound scroll is represented by its two parts. For current and earlier units each scroll is equally
// likely.
Inventory::Candidates Inventory::scrollCandidates() const {
  Candidates found;
  eachUnitScroll(i->d->db, [&](const InventoryKind& kind, const std::string& id, const XSONObject& row) {
    const auto pieces = &kind == &scrollKind ? Names{id}
                                             : Names{getScrollIDByName(row["com1"].str()),
                                                     getScrollIDByName(row["com2"].str())};
    auto* group = groupOf(found, kind, id, row);
    for (const auto& piece : pieces) {
      if (!i->d->db[scrollKind.section].HasField(piece)) continue;  // it could not be booked
      if (group) addOnce(*group, piece);
      found.all.push_back(piece);
    }
  });
  return found;
}

// A material is listed once for each scroll that needs it, so it is drawn as often as it is needed.
Inventory::Candidates Inventory::itemCandidates() const {
  Candidates found;
  eachUnitScroll(i->d->db, [&](const InventoryKind& kind, const std::string& id, const XSONObject& row) {
    if (i->d->db[kind.section][id]["scrollStatus"].n() != 1) return;
    auto* group = groupOf(found, kind, id, row);
    for (const char* part : {"part1", "part2"}) {
      const auto piece = getItemIDByName(row[part].str());
      if (piece.empty()) continue;
      if (group) group->push_back(piece);
      found.all.push_back(piece);
    }
  });
  return found;
}

// Null for a scroll that is complete, or whose unit the player has not reached.
Names* Inventory::groupOf(Candidates& candidates, const InventoryKind& kind, std::string_view id,
                          const XSONObject& row) const {
  const auto& unit = row["unlockUnit"].str();
  if (i->d->db[kind.section][id]["power"].n() >= completeScrollPower) return nullptr;
  if (i->units->isUnitActive(unit)) return &candidates.current;
  return i->units->isUnitUnlocked(unit) ? &candidates.past : nullptr;
}

int Inventory::getDrawCount(std::string_view mode, int star) const {
  constexpr int more = 3;
  if (star < 1 || star > 3) return 0;
  const bool doubled =
      isRaid(mode) && i->d->serverTime <= i->d->db["playerInfo"]["advancedBuff"]["DoubleLoot"].n(0);
  return star + (mode == "campaign" || doubled ? more : 0);
}

XSONObject Inventory::draw(int count, std::initializer_list<const Names*> groups) const {
  auto drawn = XSONObject::arr();
  const auto group = std::ranges::find_if(groups, [](const Names* names) { return !names->empty(); });
  if (group == groups.end()) return drawn;
  for (int k = 0; k < count; ++k)
    drawn.Add((**group)[size_t(engine::chance().whole(0, int64_t((*group)->size())))]);
  return drawn;
}

XSONObject Inventory::getScroll(std::string_view mode, int star) const {
  const auto found = scrollCandidates();
  return draw(getDrawCount(mode, star), {&found.current, &found.past, &found.all});
}

XSONObject Inventory::getItem(std::string_view mode, int star) const {
  constexpr int anythingFrom = 22;  // the barrack's level
  const auto found = itemCandidates();
  const bool anything = i->d->db["buildings"]["barrackLv"].n() >= anythingFrom;
  return draw(getDrawCount(mode, star), {&found.current, &found.past, anything ? &found.all : &found.past});
}

int Inventory::add(const InventoryKind& kind, const XSONObject& ids, std::string_view event) {
  int added = 0;
  for (const auto& [unused, entry] : ids) {
    const auto& id = entry.str("");
    auto owned = i->d->db[kind.section][id];
    if (!owned.exists() || !owned[kind.count].exists()) {
      engine::log().error("inventory: nothing is called " + id + ", which was won");
      continue;
    }
    if (kind.hasLevels())
      owned.SetField("scrollStatus", 1);
    else
      owned["getCount"].IncNumber(1);
    incCount(kind, id, 1);
    i->analysis->analysisEvent(std::string(event) + id, "Add", "", 1);
    u->badges->newInventoryAdded = true;
    ++added;
  }
  return added;
}

int64_t Inventory::getCount(const InventoryKind& kind, std::string_view id, int lv) const {
  return numberIn(i->d->db, kind, id, kind.countOf(lv));
}

void Inventory::incCount(const InventoryKind& kind, std::string_view id, int64_t inc, int lv) {
  i->d->db[kind.section][id][kind.countOf(lv)].IncNumber(inc);
  mark(kind, id);
}

// Materials have the same price for every brotherhood, whatever the palace level of its president.
int64_t Inventory::getBroSellPrice(const InventoryKind& kind, std::string_view id, int lv,
                                   int64_t amount) const {
  const auto settings = i->d->db["gameSettings"];
  if (!kind.hasLevels()) return settings["itemSellBase"].n() * amount;
  const float share = float(settings["scrollSellRatio"].n()) / 100;
  return (int64_t(1) << (std::clamp(lv, 1, 5) - 1)) * amount *
         truncated(share * float(i->d->db[kind.table][id]["money"].n()));
}

int64_t Inventory::getSellPrice(const InventoryKind& kind, std::string_view id, int lv,
                                int64_t amount) const {
  const auto palaceLv = std::max<int64_t>(1, i->d->db["buildings"]["palaceLv"].n());
  return getBroSellPrice(kind, id, lv, amount) * (kind.hasLevels() ? 1 : palaceLv);
}

bool Inventory::sellInventoryItem(const InventoryKind& kind, std::string_view id, int lv, int64_t amount) {
  if (amount < 1 || !i->d->db[kind.section][id].exists() || getCount(kind, id, lv) < amount) return false;
  const auto price = getSellPrice(kind, id, lv, amount);
  incCount(kind, id, -amount, lv);
  i->resources->award("money", price);
  return true;
}

bool Inventory::sellBroInventoryItem(const InventoryKind& kind, std::string_view id, int lv, int64_t amount) {
  if (amount < 1 || !i->brotherhood->isPresident()) return false;
  const auto price = getBroSellPrice(kind, id, lv, amount);
  const auto sale = BSONObject::obj({{"itemType", kind.name},
                                     {"itemIndex", id},
                                     {"itemLv", lv},
                                     {"sellAmount", amount},
                                     {"sellMoney", price}});
  const auto store = "brotherhood." + std::string(kind.section) + "." + std::string(id) + ".";
  return i->ledger->order({.command = "brotherhoodSellItem",
                           .parameter = sale,
                           .entries = {{store + kind.countOf(lv), -amount}, {"brotherhood.money", price}}});
}

void Inventory::unlockReachedScrolls() {
  eachUnitScroll(i->d->db, [&](const InventoryKind& kind, const std::string& id, const XSONObject& row) {
    auto status = i->d->db[kind.section][id]["scrollStatus"];
    if (status.n() != 0 || !i->units->isUnitUnlocked(row["unlockUnit"].str())) return;
    status.SetNumber(1);
    mark(kind, id);
  });
}

void Inventory::mark(const InventoryKind& kind, std::string_view id) {
  if (kind.name == scrollKind.name)
    i->sync->setScroll(id);
  else if (kind.name == compoundScrollKind.name)
    i->sync->setCompoundScroll(id);
  else
    i->sync->setItem(id);
}

}  // namespace game
