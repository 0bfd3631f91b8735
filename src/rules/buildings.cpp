#include "rules/buildings.h"

#include <algorithm>

#include "data/building_kinds.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "rules/buff_manager.h"
#include "rules/chests.h"
#include "rules/gem_offers.h"
#include "rules/guide.h"
#include "rules/inventory.h"
#include "rules/king.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "rules/units.h"

namespace game {
namespace {

int64_t down(float coordinate) { return int64_t(std::floor(coordinate)); }

}  // namespace

// Sorted by id. Loops over the records and not up to `buildingCount`, which comes from outside and may be
// huge.
std::vector<Buildings::Standing> Buildings::all() const {
  const auto section = i->d->db["buildings"];
  const auto count = section["buildingCount"].n();
  std::vector<std::pair<int64_t, Standing>> found;
  for (const auto& [name, record] : section) {
    const auto number = numberAfter("", name);
    if (number >= 1 && number <= count && record.exists()) found.push_back({number, {name, record}});
  }
  std::ranges::sort(found, {}, &std::pair<int64_t, Standing>::first);
  std::vector<Standing> standing;
  for (auto& [number, building] : found) standing.push_back(std::move(building));
  return standing;
}

XSONObject Buildings::operator[](std::string_view id) const { return i->d->db["buildings"][id]; }

XSONObject Buildings::row(std::string_view type, int64_t lv) const {
  return buildingRow(i->d->db["Buildings"], type, lv);
}

int64_t Buildings::total(std::string_view type, std::string_view column) const {
  int64_t total = 0;
  for (const auto& [id, record] : all())
    if (const auto lv = record["lv"].n(); lv > 0 && record["type"].str() == type)
      total += row(type, lv)[column].n();
  return total;
}

std::string Buildings::initSetting(std::string_view type, Vec3 at) {
  const auto kind = buildingKind(type);
  if (!kind) return {};
  auto section = i->d->db["buildings"];
  const auto most = mostBuildings(i->d->db["Buildings"], *kind, section["palaceLv"].n());
  if (section[kind->number()].n() >= most) return {};
  const auto first = row(type, 1);
  const auto record =
      newBuilding(*kind, i->d->serverTime + first["buildTime"].n() * 1000, down(at.x), down(at.y));
  auto id = addBuilding(section, *kind, record);
  renewGifts(i->d->db, i->d->db["Buildings"], *kind);
  i->sync->setBuilding();
  if (type == "Barrack") i->sync->setUnits();
  return id;
}

Buildings::Price Buildings::getPrice(std::string_view type) const {
  const auto first = row(type, 1), section = i->d->db["buildings"];
  const auto kind = buildingKind(type);
  if (!kind || !first.exists()) return {};
  const auto palaceLv = section["palaceLv"].n();
  Price price{.material = first["buildMaterial"].n(),
              .palaceLv = kind->name == "Palace" ? 0 : first["unlockPalaceLv"].n(),
              .standing = section[kind->number()].n(),
              .most = mostBuildings(i->d->db["Buildings"], *kind, palaceLv)};
  price.materialCheck = i->d->get("playerInfo.material.curPoints").n() >= price.material;
  price.palaceCheck = palaceLv >= price.palaceLv;
  return price;
}

bool Buildings::buy(std::string_view type) {
  const auto price = getPrice(type);
  if (!price.isPossible() || hasOpenPurchase()) return false;
  const auto material = i->d->get("playerInfo.material");
  const auto most = std::max(material["curPoints"].n(), material["maxPoints"].n());
  i->d->db["playerInfo"].SetField(
      "openPurchase", XSONObject::obj({{"type", type}, {"material", price.material}, {"most", most}}));
  i->resources->decMaterial(price.material);
  return true;
}

bool Buildings::hasOpenPurchase() const {
  const auto purchase = i->d->db["playerInfo"]["openPurchase"];
  return purchase.exists() && purchase.HasField("type");
}

void Buildings::giveBack() {
  if (!hasOpenPurchase()) return;
  const auto purchase = i->d->db["playerInfo"]["openPurchase"];
  const auto material = i->d->get("playerInfo.material");
  auto has = material["curPoints"];
  const auto back = purchase["material"].n(),
             most = std::max(purchase["most"].n(), material["maxPoints"].n());  // the store may have grown
  i->d->db["playerInfo"].SetField("openPurchase", XSONObject::obj());
  has.SetNumber(std::max(has.n(), std::min(has.n() + back, most)));
}

std::string Buildings::build(Vec3 at) {
  if (!hasOpenPurchase()) return {};
  auto id = initSetting(i->d->db["playerInfo"]["openPurchase"]["type"].str(), at);
  if (id.empty())
    giveBack();
  else
    i->d->db["playerInfo"].SetField("openPurchase", XSONObject::obj());
  i->tasks->needUpdate();
  return id;
}

std::optional<Buildings::Upgrade> Buildings::getUpgrade(std::string_view id) const {
  const auto db = i->d->db;
  const auto record = (*this)[id];
  if (!record.exists()) return {};
  const auto type = record["type"].str();
  const auto next = row(type, record["lv"].n() + 1);
  if (!next.exists()) return {};
  const bool isPalace = type == "Palace";
  Upgrade upgrade{
      .material = rounded(float(next["buildMaterial"].n()) * i->bm->getUpgradeResourceFactor(type)),
      .seconds = rounded(float(next["buildTime"].n()) * i->bm->getUpgradeTimeFactor(type)),
      .level = next[isPalace ? "unlockPres" : "unlockPalaceLv"].n(),
      .civilization = isPalace ? 0 : next["unlockCiv"].n(0)};
  upgrade.materialCheck = db["playerInfo"]["material"]["curPoints"].n() >= upgrade.material;
  upgrade.levelCheck =
      (isPalace ? i->resources->getCurrentLvNumber() : db["buildings"]["palaceLv"].n()) >= upgrade.level;
  if (upgrade.civilization != 0) {
    const auto civilization = db["civilizations"]["civilization" + std::to_string(upgrade.civilization)];
    upgrade.civilizationCheck = civilization.exists() && civilization["curStat"].n() == 1;
  }
  if (const auto now = row(type, record["lv"].n()); type == "Barrack" && now.exists()) {
    upgrade.unit = now["unlockUnit"].str();
    upgrade.stars = now["starNeed"].n();
    const auto own = db["units"][db["Units"][upgrade.unit]["unitType"].str()];
    upgrade.starsCheck = own["star"].n(upgrade.stars) >= upgrade.stars;
  }
  return upgrade;
}

bool Buildings::upgrade(std::string_view id) {
  const auto next = getUpgrade(id);
  auto record = (*this)[id];
  if (!next || !next->isPossible() || record["upgrading"].b() || getBuildingUpgradeQuota() < 1) return false;
  i->resources->decMaterial(next->material);
  record.SetField("upgrading", true);
  record.SetField("upgradeUntil", i->d->serverTime + next->seconds * secondMs);
  i->sync->setBuilding();
  return true;
}

int64_t Buildings::getBuildingMaxUpgrade() const { return i->d->db["buildings"]["maxUpgrade"].n(); }

int64_t Buildings::getBuildingUpgradeQuota() const {
  return getBuildingMaxUpgrade() - std::ranges::count_if(all(), [](const auto& standing) {
           return standing.record["upgrading"].b(false);
         });
}

void Buildings::frame() {
  for (const auto& [id, record] : all())
    if (record["upgrading"].b(false) && record["upgradeUntil"].n(0) <= i->d->serverTime) finishNow(id);
}

bool Buildings::finishNow(std::string_view id) {
  const auto record = (*this)[id];
  if (!record.exists() || !record["upgrading"].b()) return false;
  reach(record, record["lv"].n() + 1);
  return true;
}

void Buildings::gemRequestFinishBuilding(std::string_view buildingID) {
  const std::string id(buildingID);
  const auto record = (*this)[id];
  if (!record.exists()) return;
  i->gemOffers->offer({.event = "gemFinishBuilding",
                       .text = text("GemRequestBuilding"),
                       .price = i->gemOffers->calcTimeToGem(record["upgradeUntil"].n() - i->d->serverTime),
                       .isWanted = [=, this] { return (*this)[id].exists() && (*this)[id]["upgrading"].b(); },
                       .grant = [=, this] { finishNow(id); },
                       .subject = id});
}

bool Buildings::directUpgardePalaceToLv(int64_t lv) {
  for (const auto& [id, record] : all()) {
    if (record["type"].str() != "Palace") continue;
    if (record["lv"].n() >= lv || !row("Palace", lv).exists()) return false;
    reach(record, lv);
    return true;
  }
  return false;
}

// The table's row is read first and may be missing: tables can change during a construction.
void Buildings::reach(XSONObject record, int64_t lv) {
  const auto type = record["type"].str();
  const auto reached = row(type, lv);
  const auto exp = reached.exists() ? reached["expGained"].n() : 0;
  record.SetField("lv", lv);
  record.SetField("upgrading", false);
  record.SetField("upgradeUntil", 0);
  i->sync->setBuilding();
  applyLevel(i->d->db, i->d->db["Buildings"], record);
  i->d->db["playerInfo"]["prestige"].IncNumber(exp);
  if (type == "Barrack" && reached.exists()) {
    if (i->units->unlockUnit(reached["unlockUnit"].str())) i->inventory->unlockReachedScrolls();
    i->units->updateCurrentPopulation();  // a later unit may take more room
    i->sync->setUnits();
  }
  if (type == "Palace") {
    i->king->checkKingSlotUnlock();
    i->chests->checkChestSlotUnlock();
    if (lv == 2) i->guide->did("raisePalace");
  }
  i->tasks->needUpdate();
}

int64_t Buildings::barrackLvToPalaceLv() const {
  return std::clamp<int64_t>(i->d->db["buildings"]["barrackLv"].n() / 2, 1, 10);
}

void Buildings::savePosition(std::string_view id, Vec3 at) {
  auto record = (*this)[id];
  record.SetField("x", down(at.x));
  record.SetField("y", down(at.y));
  i->sync->setBuilding();
}

void Buildings::destroyBuildingTotally(std::string_view id) {
  const auto kind = buildingKind((*this)[id]["type"].str());
  if (!kind) return;
  auto section = i->d->db["buildings"];
  section[kind->number()].IncNumber(-1);
  if (kind->name == "Palace" || kind->name == "EvolutionLab") section.SetField(kind->level(), 0);
  section.RemoveField(id);
  renewGifts(i->d->db, i->d->db["Buildings"], *kind);
  i->sync->setBuilding();
}

}  // namespace game
