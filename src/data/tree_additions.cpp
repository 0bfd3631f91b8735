#include "data/tree_additions.h"

#include "data/durations.h"
#include "data/lng_manager.h"
#include "data/member_at.h"
#include "data/name_lists.h"

namespace game {
namespace {

XSONObject obj(std::initializer_list<std::pair<std::string_view, XSONObject>> members = {}) {
  return XSONObject::obj(members);
}

// The record of the king's policies or equipment; `stone` is the material that raises their second attribute.
XSONObject advantages(const std::string& stone, const Names& ids) {
  auto all = obj({{"unlockedSlot", 3}, {"gemBoughtSlot", 0}, {"slotData", XSONObject::arr()}});
  fill(all, {"upgrading", "attachUpgrading"}, false);
  fill(all, {"harvestID", "attachHarvestID"}, "");
  fill(all, {"harvestLv", "attachHarvestLv"}, 1);
  fill(all,
       {"upgradeUntil", "attachUpgradeUntil", "dailyLoot", "nextLootReset", "daily" + stone + "Loot",
        "next" + stone + "LootReset"},
       0);
  fill(all, ids, obj({{"mainLv", 1}, {"attachLv", 1}, {"attachBuffType", ""}}));
  return all;
}

XSONObject stock(const Names& items, std::string_view stone) {
  auto all = filled(joined(items, qualities), 0);
  all.SetField(stone, 0);
  return all;
}

XSONObject king() {
  auto policy = advantages("Pearl", policyIds);
  const Names nations = {"CN", "",   "",   "US", "GR", "IT", "UK", "TR",
                         "FR", "DE", "JP", "RU", "ES", "IN", "MN"};
  for (size_t k = 0; k < nations.size(); ++k)
    if (!nations[k].empty()) policy[policyIds[k]].SetField("nation", nations[k]);
  policy["arabicCiv"].SetField("lng", "AR");

  auto chest = obj({{"unlockedSlot", 3},
                    {"slotData", XSONObject::arr()},
                    {"nextChestReset", 0},
                    {"openingChest", false},
                    {"openingChestID", 0},
                    {"openingChestUntil", 0}});
  fill(chest, joined({"campaign", "match", "worldWar", "special", "share"}, {"ChestGot"}), false);
  fill(chest, joined({"campaign", "match", "worldWar", "special"}, {"ChestOpened"}), false);

  auto all = obj({{"occupiedCitiesData", obj()},
                  {"nextSceptreReset", 0},
                  {"policy", policy},
                  {"policyItems", stock(policyItems, "pearl")},
                  {"equipment", advantages("Obsidian", equipmentIds)},
                  {"equipmentItems", stock(equipmentItems, "obsidian")},
                  {"chest", chest}});
  fill(all, joined({"sceptre"}, qualities), 0);
  fill(all, joined(joined({"dailySceptre", "totalSceptre"}, qualities), {"Loot"}), 0);
  return all;
}

XSONObject dailyRewards(int64_t now) {
  auto all = filled(joined({"donate", "campaign", "match", "arena", "worldWar", "broWar", "train", "trainSpy",
                            "upgradeBuilding", "checkMission", "checkCouncil", "checkShop", "checkShield",
                            "checkBuilding", "checkInventory", "checkBroUI"},
                           {"Rewarded"}),
                    false);
  all.SetField("nextReset", now + 20 * hourMs);
  return all;
}

XSONObject pvpData(int64_t now) {
  auto all = filled(numbered("s", 1, 9, "Rewarded"), false);
  fill(all, {"maxAddon", "usedStamina"}, 0);
  all.SetField("currentStamina", 100);
  all.SetField("nextReset", now + gameDayMs);
  return all;
}

XSONObject mapStock() {
  auto items = filled(mapItems, obj({{"unlocked", 0}, {"own", 0}, {"cd", 0}}));
  items.SetField("accelerate1", obj({{"unlocked", 1}, {"own", 20}, {"cd", 0}}));
  items.SetField("bomb1", obj({{"unlocked", 1}, {"own", 3}, {"cd", 0}}));
  return items;
}

TreeAddition info(std::string_view name, XSONObject value) {
  return {"playerInfo", name, obj({{name, std::move(value)}})};
}

}  // namespace

bool TreeAddition::addTo(const XSONObject& player) const {
  auto where = memberAt(player, record);
  if (where.HasField(marker)) return false;
  for (const auto& [name, value] : members) where.SetField(name, value);
  return true;
}

std::vector<TreeAddition> treeAdditions(int64_t now) {
  const auto none = obj({{"own", 0}});
  const Names types(unitTypeNames.begin(), unitTypeNames.end());
  const Names tongues(languages.begin(), languages.end());
  return {
      info("firstPurchased", false),
      info("smallGemPkgPurchased", false),
      info("midGemPkgPurchased", false),
      info("bigGemPkgPurchased", false),
      info("superGemPkgPurchased", false),
      info("megaGemPkgPurchased", false),
      info("dailyTask", filled(numbered("task", 1, 19), obj({{"current", 0}, {"rewarded", false}}))),
      info("notice", obj()),
      {"playerInfo.notice", "n34Finished", filled(numbered("n", 25, 34, "Finished"), false)},
      info("nextShareNotice", 0),
      {"playerInfo", "storeReviewed",
       obj({{"storeReviewed", false},
            {"storeReviewDeclined", 0},
            {"storeReviewNextNotice", now + 2 * minuteMs}})},
      info("fbImageCache", XSONObject::arr()),
      info("vip", obj({{"currentPoints", 1},
                       {"matchWinStreak", 0},
                       {"winNations", XSONObject::arr()},
                       {"vipBetLeft", 0},
                       {"vipNextRefresh", 0}})),
      info("winRate", 65),
      info("rateBattles", XSONObject::arr()),
      info("king", king()),
      info("arena", obj({{"searchTimes", 1},
                         {"attackTimes", 1},
                         {"arenaCoin", 0},
                         {"arenaNextReward", 0},
                         {"nextReset", now + 20 * hourMs}})),
      info("helpDisable", obj()),
      info("dailyRewards", dailyRewards(now)),
      info("pvpData", pvpData(now)),
      info("broCoin", 0),
      info("lastWarHeard", now),
      info("expedition", obj({{"units", filled(types, none)},
                              {"nextAvailable", now},
                              {"nextReset", now + gameDayMs},
                              {"gemResetTimes", 0}})),
      info("lngVersions", filled(joined(tongues, {"Version"}), 0)),
      info("translationHelped", false),
      info("items", filled(together({"ShadowCard", "box1", "box2", "box3"}, timedItems), 0)),
      {"buff", timedItems.front(), filled(timedItems, 0)},
      {"units", "broArmy", obj({{"broArmy", obj()}})},
      {"playerInfo", "nextFreeChatReset",
       obj({{"nextFreeChatReset", now + gameDayMs}, {"chatWorldSend", 0}, {"chatNationSend", 0}})},
      info("honorNextReward", now),
      {"playerInfo.king.policy", "gemBoughtSlot", obj({{"gemBoughtSlot", 0}})},
      {"playerInfo.king.equipment", "gemBoughtSlot", obj({{"gemBoughtSlot", 0}})},
      info("advancedBuff", filled(advancedItems, 0)),
      info("rts", obj()),
      {"playerInfo.rts", "maxPopulation", obj({{"maxPopulation", 0}})},
      {"playerInfo.rts", "units", obj({{"currentPopulation", 0}, {"units", filled(types, none)}})},
      {"playerInfo.rts", "items", obj({{"items", mapStock()}})},
      info("syncKeys", obj()),
      {"battles", "arenaReports", obj({{"arenaReports", obj()}})},
      info("thronePositions", obj()),
  };
}

XSONObject dailyResourceControl(const XSONObject& gameSettings, int64_t palaceLv, int64_t nextRefresh) {
  auto control = filled(joined({"money", "material", "civRes", "timeSand"}, {"Production", "Loot"}), 0);
  control.SetField("nextRefresh", nextRefresh);
  const auto limits = gameSettings["resControlv2"]["th" + std::to_string(std::max<int64_t>(1, palaceLv))];
  for (const auto& name :
       joined({"money", "material"}, {"Limit", "Supress", "SupressRatio", "Max", "MaxRatio"}))
    if (const auto limit = limits[name]; limit.exists()) control.SetField(name, limit.n());
  return control;
}

}  // namespace game
