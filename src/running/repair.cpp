#include "running/repair.h"

#include <algorithm>
#include <array>

#include "battle/army.h"
#include "data/building_kinds.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/inventory_kinds.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "data/tree_additions.h"
#include "data/unit_types.h"
#include "engine/log.h"
#include "net/remote_database_x.h"
#include "rules/brotherhood.h"
#include "rules/buildings.h"
#include "rules/sync.h"
#include "rules/units.h"

namespace game {

// Scrolls to migrate: those with the number `first` or higher, which strengthen units.
struct Repair::ScrollKind : InventoryKind {
  int first;
  std::array<std::string_view, 3> kept;  // scrolls whose pieces are not used up
  void (Sync::*mark)(std::string_view);
};
const Repair::ScrollKind Repair::scrollKinds[] = {
    {inventoryKinds[0], firstUnitScroll, {"scroll39", "scroll40", "scroll41"}, &Sync::setScroll},
    {inventoryKinds[1], 0, {"compoundScroll12", "compoundScroll13"}, &Sync::setCompoundScroll}};

namespace {

constexpr int lastScroll = 100;

// Additions that must be marked for the server; the others are sent anyway, or the server has no use for
// them.
struct Mark {
  std::string_view record, marker;
  void (Sync::*mark)();
};
constexpr Mark marks[] = {{"playerInfo", "king", &Sync::setKingData},
                          {"playerInfo", "arena", &Sync::setArenaData},
                          {"playerInfo", "dailyRewards", &Sync::setDailyRewards},
                          {"playerInfo", "expedition", &Sync::setExpedition},
                          {"playerInfo", "items", &Sync::setPlayerItems},
                          {"buff", "lightInfantryAtk1Day", &Sync::setBuff},
                          {"playerInfo.rts", "items", &Sync::setRTSItems}};

bool isBuilding(const XSONObject& record) {
  return record.IsObject() && record["type"].IsString() && record["lv"].IsNumber();
}

int64_t highestLevel(const XSONObject& table, std::string_view kind) {
  int64_t lv = 0;
  while (buildingRow(table, kind, lv + 1).exists()) ++lv;
  return lv;
}

void lower(XSONObject lv, int64_t most) {
  if (lv.exists() && lv.n() > most) lv.SetNumber(most);
}

// Stars that a unit needs before the barrack may leave this level.
int starNeed(int barrackLv) { return barrackLv < 3 ? 2 : barrackLv < 6 ? 3 : barrackLv < 10 ? 4 : 5; }

}  // namespace

void Repair::addMissing() {
  for (const auto& addition : treeAdditions(i->d->serverTime))
    engine::guarded("old save", [&] {
      if (!addition.addTo(i->d->db)) return;
      for (const auto& [record, marker, mark] : marks)
        if (record == addition.record && marker == addition.marker) ((*i->sync).*mark)();
    });
}

void Repair::mendBuildings(const XSONObject& player) {
  auto section = player["buildings"];
  const auto before = section.clone();
  for (const auto& id : section.keys())
    if (numberAfter("", id) > 0 && !isBuilding(section[id])) section.RemoveField(id);
  for (const auto& kind : buildingKinds) {
    const auto highest = highestLevel(player["Buildings"], kind.name);
    int64_t standing = 0;
    for (const auto& [id, building] : section) {
      if (!building.IsObject() || building["type"].str() != kind.name) continue;
      ++standing;
      lower(building["lv"], highest);
    }
    lower(section[kind.level()], highest);
    section.SetField(kind.number(), standing);
  }
  if (section.Equals(before)) return;
  engine::log().error("repair: the buildings were " + before.ToString());
  i->sync->setBuilding();
}

void Repair::noteMissingField(const std::string& where) {
  constexpr int enough = 10;
  if (++failureCounts_[where] != enough) return;
  i->d->db["playerInfo"].SetField(failingField, where);
  i->d->syncLocalDB();
}

void Repair::dbVersionCheck() {
  auto db = i->d->db;
  const auto step = [](auto&& work) { engine::guarded("old save", work); };
  addMissing();
  i->sync->setPVPData();
  step([&] {
    auto info = db["playerInfo"];
    if (!info.HasField("dailyResourceControl"))
      info.SetField("dailyResourceControl",
                    dailyResourceControl(db["gameSettings"], db["buildings"]["palaceLv"].n(),
                                         i->d->serverTime + gameDayMs));
  });
  step([&] {
    if (i->buildings->row("Barrack", 1).HasField("starNeed")) return;
    for (int lv = 1; lv <= 22; ++lv) i->buildings->row("Barrack", lv).SetField("starNeed", starNeed(lv));
  });
  inventoryUpgrade();
  step([&] { addCurrentPower(); });
  step([&] {
    // In old saves, scrolls did not raise the price of units.
    const auto isStale = [units = db["units"]](UnitType type) {
      const auto unit = units[nameOf(type)];
      return unit["price"].n() < calculatePrice(unit["atk"].n(), unit["health"].n());
    };
    if (std::ranges::any_of(unitTypes, isStale)) updateUnitPrice(db["units"]);
  });
  step([&] {
    if (i->brotherhood->isPresident() && !db["brotherhood"].HasField("inventoryV2"))
      i->r->queue("brotherhoodUpgradeInventoryV2");
  });
}

void Repair::inventoryUpgrade() {
  for (const auto& kind : scrollKinds)
    for (const auto& id : numbered(kind.name, kind.first, lastScroll))
      engine::guarded("old scroll", [&] {
        const auto scroll = i->d->db[kind.section][id];
        if (scroll.exists() && !scroll.HasField("scrollUpgraded")) upgradeScroll(kind, id, scroll);
      });
  i->sync->setUnits();
}

// In old saves a scroll had pieces of five levels, each good for five uses. This uses up what is left of the
// higher levels, and turns all uses into the scroll's power: 100 when it is complete.
void Repair::upgradeScroll(const ScrollKind& kind, const std::string& id, const XSONObject& scroll) {
  auto upgraded = scroll.clone();
  int64_t power = 0, strength = 0;
  for (int lv = 1; lv <= 5; ++lv) {
    const auto name = "lv" + std::to_string(lv);
    auto used = scroll[name + "Used"].n(0);
    if (lv > 1 && std::ranges::find(kind.kept, id) == kind.kept.end()) {
      const auto pieces = std::max<int64_t>(0, scroll[name + "Count"].n(0));
      strength += lv * pieces;
      used = std::min<int64_t>(5, used + pieces);
      upgraded.SetField(name + "Used", used);
      upgraded.SetField(name + "Count", 0);
    }
    power += (lv + 1) * used;
  }
  upgraded.SetField("scrollUpgraded", true);
  upgraded.SetField("power", power);
  upgraded.SetField("activating", false);
  upgraded.SetField("activatingUntil", 0);

  const auto row = i->d->db[kind.table][id];
  auto unit = i->d->db["units"][i->d->db["Units"][row["unlockUnit"].str()]["unitType"].str()];
  PerUnitAttribute<int64_t> attributes;
  for (size_t k = 0; k < attributes.size(); ++k)
    attributes.at(k) = unit[unitAttributeNames.at(k)].n() + row[unitAttributeNames.at(k)].n() * strength;

  i->d->db[kind.section].SetField(id, upgraded);
  for (size_t k = 0; k < attributes.size(); ++k) unit.SetField(unitAttributeNames.at(k), attributes.at(k));
  unit.SetField("power", unit["power"].n(0) + power);
  ((*i->sync).*kind.mark)(id);
}

// Stores how much power the current unit of each type has from its scrolls, and how much it can have.
void Repair::addCurrentPower() {
  const auto db = i->d->db;
  if (db["units"]["lightInfantry"].HasField("currentPower")) return;
  PerUnitType<int64_t> power{}, most{};
  for (const auto& kind : scrollKinds)
    for (const auto& id : numbered(kind.name, std::max(1, kind.first), lastScroll)) {
      const auto row = db[kind.table][id];
      if (!row.exists()) continue;
      const auto name = row["unlockUnit"].str("");
      const auto unit = db["Units"][name];
      if (!unit.exists() || !i->units->isUnitActive(name)) continue;
      const auto type = unitTypeNamed(unit["unitType"].str());
      const auto own = db[kind.section][id];
      if (!type) continue;
      power[*type] += own.exists() ? own["power"].n(0) : 0;
      most[*type] += 100;
    }
  for (UnitType type : unitTypes) {
    auto unit = db["units"][nameOf(type)];
    unit.SetField("currentPowerMax", most[type]);
    unit.SetField("currentPower", power[type]);
    unit.SetField("currentPowerPercent",
                  most[type] == 0 ? 0 : rounded(float(power[type]) / float(most[type]) * 100.0f));
  }
}

void Repair::dbFix() {
  mendBuildings(i->d->db);
  for (const auto& [id, building] : i->buildings->all()) {
    const auto type = building["type"].str("");
    if (!buildingKind(type)) return engine::log().error("buildings: " + id + " is of no known kind: " + type);
    const auto lv = building["lv"].n();
    if (type == "Barrack" && lv > 0 && i->units->unlockUnit(i->buildings->row(type, lv)["unlockUnit"].str()))
      i->sync->setUnits();
  }
  const auto db = i->d->db;
  for (const auto& kind : buildingKinds)
    for (const auto& gift : kind.gifts) {
      if (!gift.addsUp) continue;
      auto limit = i->d->get(gift.member);
      const auto now = giftAmount(db, db["Buildings"], kind, gift);
      if (limit.n() == now) continue;
      engine::log().info("repair: " + std::string(gift.member) + " was " + std::to_string(limit.n()) +
                         ", is " + std::to_string(now));
      limit.SetNumber(now);
    }
}

}  // namespace game
