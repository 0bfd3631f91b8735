#include "server/sample/settings.h"

namespace game::server {
namespace {

// Slots by palace and VIP level, the same for policies, equipment and chests.
XSONObject slots() {
  constexpr int palace[] = {3, 3, 4, 4, 5, 5, 6, 6, 7, 8}, vip[] = {0, 0, 1, 1, 1, 2, 2, 2, 3, 3};
  return byLevels([&](int p) { return XSONObject(palace[p - 1]); },
                  [&](int v) { return XSONObject(vip[v - 1]); });
}

XSONObject chests(Pace pace) {
  const auto opens = [&](int64_t seconds) { return obj({{"openTime", pace(seconds)}}); };
  auto special = opens(28800);
  add(special, {{"lastSeconds", 10},
                {"maxClickPerSecond", 5},
                {"maxItemRound", 2},
                {"maxKingAdvantageRound", 2},
                {"vipPrice", 100},
                {"vipOperations", 1}});
  return obj({{"slotUnlockCondition", slots()},
              {"campaignChest", opens(3600)},
              {"matchChest", opens(7200)},
              {"worldWarChest", opens(14400)},
              {"shareChest", opens(1800)},
              {"vipChest", opens(3600)},
              {"specialChest", special}});
}

// The settings of policies or of equipment: each of the `ids` needs three of the six `items` and has one of
// the `buffs`.
XSONObject advantages(std::string_view list, const Names& ids, const Names& items, const Names& buffs,
                      const std::string& stone, const char* stoneLimit, Pace pace) {
  auto mainLevels = each(numbered("lv", 1, 25), [&](int n) {
    return obj({{"quality", qualities[size_t((n - 1) / 5)]},
                {"effect", n},
                {"time", pace(grown(60, 1.35, n))},
                {"unlockPalace", 1 + (n - 1) * 9 / 24},
                {"needSceptreNumber", 2 + (n - 1) % 5},
                {"needItemNumber", 5 + 5 * ((n - 1) % 5)}});
  });
  auto secondLevels = each(numbered("lv", 1, 5), [&](int n) {
    return obj({{"itemType", stone}, {"needNumber", 10 * n}, {"time", pace(3600 * n)}, {"effect", 20 * n}});
  });
  auto all = each(ids, [&](int n) {
    const auto item = [&](int step) { return items[size_t(n + step) % items.size()]; };
    return obj({{"itemType1", item(0)},
                {"itemType2", item(1 + n / 6)},
                {"itemType3", item(4)},
                {"fixedBuff", buffs[size_t(n - 1) % buffs.size()]}});
  });
  return obj({{"slotUnlockCondition", slots()},
              {"mainAttrLv", mainLevels},
              {"secondAttrLv", secondLevels},
              {list, all},
              {"buffTypes", arr(buffs)},
              {"itemArray", arr(items)},
              {"randomBuffPrice", 20},
              {"attachBuffMinLv", 6},
              {"exchangeRate", 5},
              {"dailyLootControl", byPalace([](int p) { return XSONObject(500 * p); })},
              {stoneLimit,
               byLevels([](int p) { return XSONObject(10 * p); }, [](int v) { return XSONObject(5 * v); })}});
}

XSONObject loot() {
  return each(numbered("star", 1, 5), [](int n) {
    auto row = byQuality("", {100 - 15 * n, 10 * n, 5 * n, 2 * n, n - 1});
    add(row, {{"minValue", 50 * n},
              {"maxValue", 100 * n},
              {"minPearl", 0},
              {"maxPearl", 3 * n},
              {"minObsidian", 0},
              {"maxObsidian", 3 * n},
              {"minSceptre", 0},
              {"maxSceptre", 3 * n},
              {"sceptreQuality", arr(Names(qualities.begin(), qualities.begin() + n))},
              {"maxLoot", 3}});
    return row;
  });
}

}  // namespace

XSONObject kingSettings(Pace pace) {
  return obj({{"dailyChestControl", chests(pace)},
              {"policyConfig", advantages("policies", policyIds, policyItems, policyBuffs, "pearl",
                                          "PearlDailyLootControl", pace)},
              {"equipmentConfig", advantages("equipments", equipmentIds, equipmentItems, equipmentBuffs,
                                             "obsidian", "ObsidianDailyLootControl", pace)},
              {"sceptreDailyControl", byLevels(
                                          [](int) {
                                            return byQuality("", {50, 100, 40, 15, 5});
                                          },
                                          [](int) {
                                            return byQuality("", {0, 0, 0, 0, 0});
                                          })},
              {"sceptreTotalMax", byQuality("", {5000, 2000, 800, 300, 100})},
              {"kingLootConfig", loot()}});
}

}  // namespace game::server
