#include "rules/scroll_upgrades.h"

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "engine/log.h"
#include "engine/random.h"
#include "rules/gem_offers.h"
#include "rules/inventory.h"
#include "rules/resources.h"

namespace game {

ScrollUpgrades::Upgrade ScrollUpgrades::getUpgrade(const InventoryKind& kind, std::string_view id,
                                                   int lv) const {
  const auto row = i->d->db[kind.table][id];
  const int64_t factor = lv * lv, money = row["money"].n() * factor;
  return {money, row["timeSand"].n() * factor, i->d->db["playerInfo"]["money"]["curPoints"].n() >= money,
          i->inventory->getCount(kind, id, lv) >= copies};
}

float ScrollUpgrades::getChance(int64_t lv) {
  constexpr float chances[] = {1, 0.8f, 0.6f, 0.5f};
  return lv >= 1 && lv < highestLv ? chances[lv - 1] : 0.5f;
}

bool ScrollUpgrades::scrollUpgrade(const InventoryKind& kind, std::string_view id, int lv) {
  if (isUpgrading() || lv < 1 || lv >= highestLv || !i->d->db[kind.table][id].exists()) return false;
  const auto [money, seconds, moneyCheck, copiesCheck] = getUpgrade(kind, id, lv);
  if (!moneyCheck || !copiesCheck) return false;

  i->resources->decMoney(money);
  i->inventory->incCount(kind, id, -copies, lv);
  auto slot = i->d->db["scrolls"];
  slot.SetField("upgrading", true);
  slot.SetField("harvestTime", i->d->serverTime + seconds * secondMs);
  slot.SetField("harvestScrollType", kind.name);
  slot.SetField("harvestScrollID", id);
  slot.SetField("harvestScrollLv", lv + 1);
  slot.SetField("fallbackScrollLv", lv);

  const auto event = "UpgradeScroll" + std::string(id);
  i->analysis->analysisEvent(event, "Upgrade", "money", money);
  i->analysis->analysisEvent(event, "Upgrade", "harvestScrollLv", lv + 1);
  i->analysis->analysisEvent(event, "Upgrade", "time", seconds);
  return true;
}

bool ScrollUpgrades::isUpgrading() const { return i->d->db["scrolls"]["upgrading"].b(); }

int64_t ScrollUpgrades::getUpgradeCountdown() const {
  return i->d->db["scrolls"]["harvestTime"].n() - i->d->serverTime;
}

// When the upgrade fails, the copies are given back.
void ScrollUpgrades::checkScrollUpgrade() {
  if (!isUpgrading() || getUpgradeCountdown() > 0) return;
  auto slot = i->d->db["scrolls"];
  slot.SetField("upgrading", false);
  slot.SetField("harvestTime", 0);
  const auto* kind = inventoryKind(slot["harvestScrollType"].str());
  const auto id = slot["harvestScrollID"].str();
  if (!kind || !i->d->db[kind->section][id].exists())
    return engine::log().error("scrolls: one was upgraded that nobody knows: " + id);

  const auto lv = slot["fallbackScrollLv"].n();
  if (engine::chance().fraction() <= getChance(lv)) {
    i->inventory->incCount(*kind, id, 1, int(slot["harvestScrollLv"].n()));
    u->say("ScrollUpgradeSuccess", Tone::good);
  } else {
    i->inventory->incCount(*kind, id, copies, int(lv));
    u->say("ScrollUpgradeFailed", Tone::bad);
  }
}

void ScrollUpgrades::gemRequestFinishScrollUpgrading() {
  i->gemOffers->offer({.event = "gemFinishScrollUpgrading",
                       .text = text("GemRequestUpgrade"),
                       .price = i->gemOffers->calcTimeToGem(getUpgradeCountdown()),
                       .isWanted = [this] { return isUpgrading(); },
                       .grant = [this] { i->d->db["scrolls"].SetField("harvestTime", 0); }});
}

ScrollUpgrades::Craft ScrollUpgrades::getCraft(std::string_view craftID, int craftNumber) const {
  const auto row = i->d->db["CompoundScrolls"][craftID], playerInfo = i->d->db["playerInfo"];
  const auto enough = [&](const std::string& id) {
    return i->inventory->getCount(scrollKind, id) >= craftNumber;
  };
  Craft craft{.money = row["money"].n() * craftNumber,
              .timeSand = row["timeSand"].n() * craftNumber,
              .com1ID = i->inventory->getScrollIDByName(row["com1"].str()),
              .com2ID = i->inventory->getScrollIDByName(row["com2"].str())};
  craft.moneyCheck = playerInfo["money"]["curPoints"].n() >= craft.money;
  craft.timeSandCheck = playerInfo["timeSand"]["curPoints"].n() >= craft.timeSand;
  craft.com1Check = enough(craft.com1ID);
  craft.com2Check = enough(craft.com2ID);
  return craft;
}

bool ScrollUpgrades::scrollCraft(std::string_view craftID, int craftNumber) {
  const auto& db = i->d->db;
  if (craftNumber < 1 || !db["CompoundScrolls"].HasField(craftID) || !db["compoundScrolls"].HasField(craftID))
    return false;
  const auto craft = getCraft(craftID, craftNumber);
  if (!craft.isPossible()) return false;
  i->resources->decMoney(craft.money);
  i->resources->decTimeSand(craft.timeSand);
  for (const auto& id : {craft.com1ID, craft.com2ID}) i->inventory->incCount(scrollKind, id, -craftNumber);
  i->d->db["compoundScrolls"][craftID].SetField("scrollStatus", 1);
  i->inventory->incCount(compoundScrollKind, craftID, craftNumber);
  const auto event = "CraftScroll" + std::string(craftID);
  i->analysis->analysisEvent(event, "Craft", "money", craft.money);
  i->analysis->analysisEvent(event, "Craft", "timeSand", craft.timeSand);
  return true;
}

}  // namespace game
