#include "data/durations.h"
#include "data/numbers.h"
#include "data/scroll_power.h"
#include "server/ready/ready_accounts.h"
#include "server/sample/tables.h"
#include "server/world.h"

namespace game::server {
namespace {

void setAll(const XSONObject& table, const char* member, int64_t value) {
  for (const auto& [id, entry] : table)
    if (entry.IsObject()) entry[member].SetNumber(value);
}

// Gives the player half of every scroll's power; one of the scrolls is being activated.
void addScrolls(const World& world, const XSONObject& player) {
  for (const char* section : {"scrolls", "compoundScrolls"}) {
    setAll(player[section], "lv1Count", 60);
    setAll(player[section], "lv3Count", 5);
    setAll(player[section], "scrollStatus", 1);
    setAll(player[section], "power", 50);
  }
  add(player["scrolls"]["scroll61"], {{"activating", true}, {"activatingUntil", world.now() + 6 * hourMs}});
  const auto table = world.tables["Units"];
  for (const auto& type : unitTypes) {
    int64_t all = 0;
    for (const auto& [name, row] : table)
      if (row["unitType"].str() == type) all += unitPower(world.tables, player, name).current;
    const auto unit = player["units"][type];
    const auto own = unitPower(world.tables, player, unitName(table, type, unit["unitPhase"].n()));
    add(unit, {{"power", all},
               {"star", getUnitStarByPercent(own.fraction())},
               {"currentPower", own.current},
               {"currentPowerMax", own.most},
               {"currentPowerPercent", rounded(own.fraction() * 100)}});
  }
}

// Puts six policies and six pieces of equipment of rising levels into use. The fourth of each has an extra
// bonus, and so has the last, with the highest levels of all.
void addAdvantages(const World& world, const XSONObject& king) {
  for (const char* stock : {"policyItems", "equipmentItems"})
    for (auto [id, number] : king[stock]) number.SetNumber(100);
  for (const auto& quality : qualities) king["sceptre" + quality].SetNumber(50);
  for (const auto& [kind, ids] : {std::pair{"policy", policyIds}, {"equipment", equipmentIds}}) {
    const auto bonuses = world.settings[std::string(kind) + "Config"]["buffTypes"];
    auto slots = arr();
    for (size_t k = 0; k < 6; ++k) {
      king[kind][ids[k]]["mainLv"].SetNumber(int64_t(3 + 4 * k));
      slots.Add(ids[k]);
    }
    king[kind].SetField("slotData", slots);
    add(king[kind][ids[3]], {{"attachBuffType", bonuses[1].str()}});
    add(king[kind][ids[5]], {{"mainLv", 25}, {"attachLv", 5}, {"attachBuffType", bonuses[0].str()}});
  }
}

// Fills the chest slots: one chest waits, one is opening, one is ready, and so is the special chest.
void addChests(const World& world, const XSONObject& chest) {
  struct Chest {
    const char* type;
    bool isReady;
  };
  constexpr Chest chests[] = {
      {"matchChest", false}, {"campaignChest", false}, {"vipChest", true}, {"specialChest", true}};
  auto slots = arr();
  for (const auto& [type, isReady] : chests) {
    auto made = world.settings["dailyChestControl"][type].clone();
    add(made, {{"type", type}, {"canActivate", isReady}});
    slots.Add(made);
  }
  add(chest, {{"slotData", slots},
              {"openingChest", true},
              {"openingChestID", 1},
              {"openingChestUntil", world.now() + 1000 * slots[1]["openTime"].n()}});
}

// Adds finished quests with unclaimed prizes, and one finished daily task.
void addTasks(const World& world, const XSONObject& player) {
  for (const char* id : {"task14", "task19", "task21"})
    add(player["tasks"][id], {{"assigned", 1}, {"done", 1}});
  player["tasks"]["task13"].SetField("assigned", 1);
  const auto info = player["playerInfo"];
  info.GetField("dailyNoticeUntil").SetNumber(world.now() + 20 * hourMs);
  info["dailyTask"]["task1"].SetField("current", world.settings["dailyTask"]["task1"]["target"].n());
}

}  // namespace

void addBelongings(const World& world, const XSONObject& player) {
  const auto info = player["playerInfo"];
  addScrolls(world, player);
  addAdvantages(world, info["king"]);
  addChests(world, info["king"]["chest"]);
  addTasks(world, player);
  setAll(player["items"], "count", 200);
  for (const auto& [id, strategy] : player["strategies"]) add(strategy, {{"raw", 300}, {"strength", 300}});
  for (auto [id, number] : info["items"]) number.SetNumber(5);
  info["items"]["box3"].SetNumber(0);  // the game never gives this box
  for (const auto& [id, item] : info["rts"]["items"]) add(item, {{"unlocked", 1}, {"own", 10}});
  info["broCoin"].SetNumber(5000);
  info["arena"]["arenaCoin"].SetNumber(5000);
}

}  // namespace game::server
