#include "rules/scrolls.h"

#include <algorithm>

#include "battle/army.h"
#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "data/scroll_power.h"
#include "engine/log.h"
#include "engine/sprites.h"
#include "rules/bro_army.h"
#include "rules/brotherhood.h"
#include "rules/buff_manager.h"
#include "rules/gem_offers.h"
#include "rules/inventory.h"
#include "rules/ledger.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "rules/units.h"

namespace game {
namespace {

constexpr std::string_view forLockedUnits = "scroll90";

bool isResource(const Scrolls::Need& need) { return need.id.empty(); }

}  // namespace

XSONObject Scrolls::row(const InventoryKind& kind, std::string_view id) const {
  return i->d->db[kind.table][id];
}
XSONObject Scrolls::entry(const InventoryKind& kind, std::string_view id) const {
  return i->d->db[kind.section][id];
}

int64_t Scrolls::getScrollPower(const InventoryKind& kind, std::string_view id) const {
  return numberIn(i->d->db, kind, id, "power");
}

std::vector<Scrolls::Need> Scrolls::Needs::all() const {
  auto all = scrolls;
  all.insert(all.end(), items.begin(), items.end());
  all.insert(all.end(), {money, timeSand});
  return all;
}

bool Scrolls::Needs::areMet() const {
  return std::ranges::all_of(all(), [](const Need& need) { return need.missing() == 0; });
}

Scrolls::Needs Scrolls::getActivateNeeds(const InventoryKind& kind, std::string_view id, Owner owner) const {
  const bool isPlayer = owner == Owner::player;
  const auto store = isPlayer ? i->d->db : i->d->db["brotherhood"];
  const auto scroll = row(kind, id);
  const auto quality = scrollPowerToQuality(numberIn(store, kind, id, "power"));
  const auto [copies, materials, costs] = isPlayer ? scrollNeeds(quality) : broScrollNeeds(quality);

  const auto pieces = [&](const InventoryKind& piece, const std::string& pieceID, int count) -> Need {
    return {std::string(piece.name), pieceID, count, numberIn(store, piece, pieceID, piece.count)};
  };
  const auto item = [&](const char* part) {
    return pieces(itemKind, i->inventory->getItemIDByName(scroll[part].str()), materials);
  };
  const auto resource = [&](const char* name) -> Need {
    return {name, "", scroll[name].n() * costs,
            isPlayer ? store["playerInfo"][name]["curPoints"].n() : store[name].n()};
  };
  Needs needs{.scrolls = {},
              .items = {item("part1"), item("part2")},
              .money = resource("money"),
              .timeSand = resource("timeSand")};
  if (kind.name == scrollKind.name)
    needs.scrolls = {pieces(scrollKind, std::string(id), copies)};
  else
    for (const char* part : {"com1", "com2"})
      needs.scrolls.push_back(
          pieces(scrollKind, i->inventory->getScrollIDByName(scroll[part].str()), copies));
  return needs;
}

bool Scrolls::isActivateAllowed(const InventoryKind& kind, std::string_view id) const {
  return entry(kind, id).exists() && getScrollPower(kind, id) < completeScrollPower &&
         !isScrollActivating(kind, id) && getActivateNeeds(kind, id).areMet();
}

bool Scrolls::refuse(std::string_view why, const std::string& unit) const {
  u->say(why, {unit}, Tone::bad);
  return false;
}

bool Scrolls::useScroll(const InventoryKind& kind, std::string_view id) {
  if (!isActivateAllowed(kind, id)) return refuse("ScrollFailedDemand");
  const auto unit = row(kind, id)["unlockUnit"].str();
  if (id != forLockedUnits && !i->units->isUnitUnlocked(unit)) return refuse("ScrollFailedUnit", text(unit));
  begin(kind, id, getActivateNeeds(kind, id));
  u->say("ScrollActivateBegins", Tone::good);
  return true;
}

bool Scrolls::useBroScroll(const InventoryKind& kind, std::string_view id) {
  const auto needs = getActivateNeeds(kind, id, Owner::brotherhood);
  const auto scroll = i->d->db["brotherhood"][kind.section][id];
  if (!needs.areMet() || !i->brotherhood->isPresident() || !scroll.exists() ||
      scroll["power"].n(0) >= completeScrollPower)
    return refuse("ScrollFailedDemand");
  const auto unit = row(kind, id)["unlockUnit"].str();
  if (!i->broArmy->isBroUnitUnlocked(unit)) return refuse("ScrollFailedUnit", text(unit));
  if (!strengthenBroUnit(kind, id, needs)) return false;
  u->say("ScrollActivateSuccess2", Tone::good);
  return true;
}

// Power may exceed 100. Stars are stored only for the brotherhood's current unit of the type, but always sent
// to the server.
bool Scrolls::strengthenBroUnit(const InventoryKind& kind, std::string_view id, const Needs& needs) {
  const auto own = i->d->db["brotherhood"], table = row(kind, id);
  const auto power = own[kind.section][id]["power"].n(0), inc = getScrollPowerInc(power);
  const auto& unitName = table["unlockUnit"].str();
  const auto& type = i->d->db["Units"][unitName]["unitType"].str();
  const auto unit = "brotherhood.units." + type + ".";
  const bool isCompound = kind.name == compoundScrollKind.name;

  auto parameter =
      BSONObject::obj({{"type", kind.name}, {isCompound ? "compoundScrollIndex" : "scrollIndex", id}});
  if (isCompound)
    for (size_t k = 0; k < 2; ++k)
      parameter.SetField("com" + std::to_string(k + 1) + "ID", needs.scrolls[k].id);
  parameter.Merge(
      BSONObject::obj({{"scrollNeed", needs.scrolls.front().needed}, {"powerInc", inc}, {"unitType", type}}));
  Entries entries{{"brotherhood." + std::string(kind.section) + "." + std::string(id) + ".power", inc},
                  {unit + "power", inc}};
  for (const auto attribute : unitAttributeNames) {
    const auto gain = table[attribute].n() * scrollPowerToQuality(power);
    parameter.SetField(attribute, gain);
    entries.emplace_back(unit + std::string(attribute), gain);
  }
  auto all = unitPower(i->d->db, own, unitName);
  all.current += inc;
  const auto star = getUnitStarByPercent(all.fraction());
  parameter.SetField("star", star);
  if (i->units->isBrotherhoodUnitTypeActive(unitName))
    entries.emplace_back(unit + "star", star - own["units"][type]["star"].n(0));

  for (const auto& need : needs.all()) {
    const auto* thing = inventoryKind(need.type);
    const auto stock =
        thing ? std::string(thing->section) + "." + need.id + "." + std::string(thing->count) : need.type;
    entries.emplace_back("brotherhood." + stock, -need.needed);
  }
  for (size_t k = 0; k < needs.items.size(); ++k) {
    const auto name = "itemPart" + std::to_string(k + 1);
    parameter.SetField(name + "ID", needs.items[k].id);
    parameter.SetField(name + "Nr", needs.items[k].needed);
  }
  parameter.SetField("money", needs.money.needed);
  parameter.SetField("timeSand", needs.timeSand.needed);
  return i->ledger->order({"brotherhoodActivateScroll", parameter, entries, "BroFaster"});
}

// The activation takes a second for each grain of time sand, less with a bonus.
void Scrolls::begin(const InventoryKind& kind, std::string_view id, const Needs& needs) {
  for (const auto& need : needs.all()) change(need, -need.needed);
  const auto duration = float(needs.timeSand.needed * secondMs) * i->bm->getScrollActTimeBuff();
  auto scroll = entry(kind, id);
  scroll.SetField("activatingUntil", i->d->serverTime + rounded(duration));
  scroll.SetField("activating", true);
  i->inventory->mark(kind, id);
  i->tasks->incDailyTaskNumber(daily::activateScroll, 1);

  const auto copies = needs.scrolls.front().needed;
  const auto event = std::string(kind.name == scrollKind.name ? "scrollAct" : "compoundscrollAct").append(id);
  for (const auto& cost : {needs.timeSand, needs.money})
    i->analysis->analysisEvent(event + "scrollNeed" + std::to_string(copies), "", cost.type, cost.needed);
  i->analysis->analysisEvent(event, "", "scrollNeed", copies);
}

void Scrolls::change(const Need& need, int64_t by) {
  if (isResource(need))
    i->d->db["playerInfo"][need.type]["curPoints"].IncNumber(by);
  else
    i->inventory->incCount(*inventoryKind(need.type), need.id, by);
}

bool Scrolls::isScrollActivating(const InventoryKind& kind, std::string_view id) const {
  const auto scroll = entry(kind, id);
  return scroll.exists() && scroll["activating"].b(false);
}

int64_t Scrolls::getScrollActivateCountdown(const InventoryKind& kind, std::string_view id) const {
  return entry(kind, id)["activatingUntil"].n() - i->d->serverTime;
}

void Scrolls::checkScrollActivate() {
  for (const auto* kind : {&scrollKind, &compoundScrollKind})
    for (const auto& [id, unused] : i->d->db[kind->table])
      if (isScrollActivating(*kind, id) && getScrollActivateCountdown(*kind, id) <= 0)
        finishScrollActivate(*kind, id);
}

void Scrolls::finishScrollActivate(const InventoryKind& kind, std::string_view id) {
  auto scroll = entry(kind, id);
  scroll.SetField("activating", false);  // first, so that it can't end twice, or fail for ever
  scroll.SetField("activatingUntil", 0);
  const auto power = getScrollPower(kind, id), inc = getScrollPowerInc(power);
  const auto table = row(kind, id);
  const auto unitName = table["unlockUnit"].str();
  auto unit = i->d->db["units"][i->d->db["Units"][unitName]["unitType"].str()];

  scroll.SetField("power", power + inc);
  i->inventory->mark(kind, id);
  for (auto attribute : unitAttributeNames)
    unit[attribute].IncNumber(table[attribute].n() * scrollPowerToQuality(power));
  unit.AddField("power", 0);
  unit["power"].IncNumber(inc);
  updateStars(unitName);
  updateUnitPrice(i->d->db["units"]);  // stronger units cost more
  i->tasks->needUpdate();
  i->sync->setUnits();
}

// Only the current unit of a type has stars.
void Scrolls::updateStars(const std::string& unitName) {
  if (!i->units->isUnitActive(unitName)) return;
  const auto power = unitPower(i->d->db, i->d->db, unitName);
  auto unit = i->d->db["units"][i->d->db["Units"][unitName]["unitType"].str()];
  unit.SetField("currentPowerMax", power.most);
  unit.SetField("currentPower", power.current);
  unit.SetField("currentPowerPercent", rounded(power.fraction() * 100));
  unit.SetField("star", getUnitStarByPercent(power.fraction()));
}

void Scrolls::gemRequestFinishScrollActivate(const InventoryKind& kind, std::string_view id) {
  i->gemOffers->offer(
      {.event = "finishScrollActivate",
       .text = text("GemRequestUpgrade"),
       .price = i->gemOffers->calcTimeToGem(getScrollActivateCountdown(kind, id)),
       .isWanted = [this, &kind, id = std::string(id)] { return isScrollActivating(kind, id); },
       .grant = [this, &kind, id = std::string(id)] { finishScrollActivate(kind, id); }});
}

// Nothing is sold when the player's tree lacks the scroll or something that its activation takes.
void Scrolls::gemRequestBuyScrollMaterial(const InventoryKind& kind, std::string_view id) {
  const auto needs = getActivateNeeds(kind, id);
  const auto isKnown = [this](const Need& need) {
    const auto* thing = inventoryKind(need.type);
    return !thing || entry(*thing, need.id).exists();
  };
  if (!entry(kind, id).exists() || !std::ranges::all_of(needs.all(), isKnown))
    return u->say("ScrollFailedDemand", Tone::bad);
  int64_t value = 0;
  for (const auto& need : needs.all()) value += worth(need);
  i->gemOffers->offer(
      {.event = "buyScrollMaterial",
       .text = text("GemRequestBuyItem"),
       .price = i->gemOffers->calcResourceToGem(value, "money"),
       .isWanted = [this, &kind, id = std::string(id)] { return !getActivateNeeds(kind, id).areMet(); },
       .grant =
           [this, needs] {
             for (const auto& need : needs.all()) change(need, need.missing());
           }});
}

// The value of what is missing, in money.
int64_t Scrolls::worth(const Need& need) const {
  constexpr int64_t grain = 3;
  const auto missing = need.missing();
  if (need.type == "scroll") return row(scrollKind, need.id)["money"].n() * missing;
  if (need.type == "timeSand") return grain * missing;
  if (need.type == "money") return missing;
  return i->d->db["gameSettings"]["itemGemRatio"].n() *
         std::max<int64_t>(1, i->d->db["buildings"]["palaceLv"].n()) * missing;
}

void Scrolls::updateDBID() {
  for (const auto* kind : {&scrollKind, &compoundScrollKind})
    for (const auto& id : numbered(kind->name, 1, kind == &scrollKind ? 100 : 50)) {
      auto scroll = row(*kind, id);
      if (!scroll.exists()) continue;
      engine::sprite(scroll["scrollName"].str());  // logs a missing picture
      for (const char* part : {"part1", "part2", "com1", "com2"}) {
        const auto name = scroll[part];
        if (!name.exists()) continue;
        const bool isItem = part[0] == 'p';
        const auto found =
            isItem ? i->inventory->getItemIDByName(name.str()) : i->inventory->getScrollIDByName(name.str());
        if (found.empty())
          engine::log().error("scrolls: " + id + " needs " + name.str() + " as " + part +
                              ", which is nowhere");
        else
          scroll.SetField(std::string(part) + "ID", getNumberFromString(found));
      }
    }
  for (const auto& [id, item] : i->d->db["items"]) engine::sprite(item["itemName"].str());
}

}  // namespace game
