#include "server/sample/settings.h"

#include "data/daily_tasks.h"
#include "server/sample/tables.h"

namespace game::server {
namespace {

XSONObject constants() {
  auto all = obj({{"AI_MAXTIMES_PERDAY", 10},
                  {"AI_EXP_TIMES", 50},
                  {"AI_RES_TIMES", 10},
                  {"VALID_RATIO_BASE", 6},
                  {"ARMOR_EFFECT_MAX", 75},
                  {"SHIELD_CD", 12},
                  {"COUNCIL_TRIBUTE_CD", 8},
                  {"GEM_TIME_EXPONENT", 70},
                  {"GEM_TIME__TIMES", 5},
                  {"EXP_BOOST_1_20", 100},
                  {"EXP_BOOST_21_30", 50},
                  {"EXP_BOOST_31_40", 25},
                  {"EXP_BOOST_41_50", 10}});
  for (const char* resource : {"MONEY", "MATERIAL", "TIMESAND", "CIVILIZATIONRES"}) {
    const auto name = std::string("SHOP_RES_") + resource;
    add(all, {{name + "_EXPONENT", 70}, {name + "_TIMES", 3}});
  }
  add(all, {{"MISSION_NATION_1ST", 100},
            {"MISSION_NATION_2ND", 50},
            {"MISSION_NATION_3RD", 20},
            {"MISSION_NATION_REWARD", "gem"},
            {"MISSION_BROTHERHOOD_1ST", 50000},
            {"MISSION_BROTHERHOOD_2ND", 20000},
            {"MISSION_BROTHERHOOD_3RD", 10000},
            {"MISSION_BROTHERHOOD_REWARD1", "money"},
            {"MISSION_BROTHERHOOD_REWARD2", "material"},
            {"MISSION_PLAYER_1ST", 60},
            {"MISSION_PLAYER_2ND", 50},
            {"MISSION_PLAYER_3RD", 40},
            {"MISSION_PLAYER_4_10", 30},
            {"MISSION_PLAYER_11_50", 15},
            {"MISSION_PLAYER_51_100", 5},
            {"MISSION_PLAYER_REWARD", "gem"}});
  return all;
}

XSONObject vip() {
  auto all = byVip([](int v) {
    return obj({{"points", vipPoints[v - 1]},
                {"shopBonus", 5 * (v - 1)},
                {"extraCampaign", v - 1},
                {"vipBet", v / 2},
                {"vipShield", v <= 2 ? 0 : 2 * v + (v < 5 ? 2 : 4)},  // never a length that everybody can buy
                {"streakMax", v + 1},
                {"chatColor", v > 4}});
  });
  add(all, each(numbered("streak", 1, 11), [](int n) { return XSONObject(5 * n); }));
  return all;
}

// How much a player can gain a day before further gains are reduced.
XSONObject dailyResources() {
  return byPalace([](int p) {
    auto row = obj();
    for (const char* resource : {"money", "material"}) {
      const std::string name(resource);
      add(row, {{name + "Limit", 20000 * p},
                {name + "Supress", 60000 * p},
                {name + "SupressRatio", 60},
                {name + "Max", 120000 * p},
                {name + "MaxRatio", 20}});
    }
    return row;
  });
}

XSONObject dailyTasks() {
  struct Daily {
    std::string_view name;
    int target = 1;
    std::string_view unlock = "any";
  };
  constexpr Daily tasks[] = {{daily::train, 50},
                             {daily::activateScroll, 3},
                             {daily::raid, 3},
                             {daily::campaign, 5},
                             {daily::arena, 3, "arenaUnlockPalaceLv"},
                             {daily::cityWar, 1, "wwUnlockPalaceLv"},
                             {daily::expedition, 1, "expeditionUnlockPalaceLv"},
                             {daily::joinBrotherhood},
                             {daily::earnBroCoins, 10},
                             {daily::borrow, 1, "inbro"},
                             {daily::brotherhoodChat, 1, "inbro"},
                             {daily::worldChat},
                             {daily::payRespect},
                             {daily::trainSpies, 5},
                             {daily::shield},
                             {daily::betMoney, 1, "casinoUnlockPalaceLv"},
                             {daily::betGems, 1, "casinoUnlockPalaceLv"},
                             {daily::printMoney},
                             {daily::revenge}};
  auto all = obj();
  for (const auto& [name, target, unlock] : tasks)
    all.SetField(name, obj({{"target", target}, {"unlock", unlock}}));
  return all;
}

XSONObject missions() {
  struct Stage {
    const char* name;
    int points, reward, number;
  };
  constexpr Stage stages[] = {{"s1", 50, 3, 10000}, {"s2", 200, 6, 3000}, {"s3", 500, 1, 10}};
  auto mission = obj();
  for (const auto& stage : stages)
    mission.SetField(
        stage.name,
        obj({{"neededPoints", stage.points}, {"rewardType", stage.reward}, {"rewardNumber", stage.number}}));
  auto all = filled({"policy4", "policy8", "policy14"}, mission);
  add(all, {{"battle", obj({{"pvp", 10}, {"pve", 5}})},
            {"bet", obj({{"gold", 1}, {"gem", 2}})},
            {"donate",
             obj({{"money", 10000}, {"material", 10000}, {"timeSand", 5000}, {"civilizationRes", 1000}})}});
  return all;
}

}  // namespace

XSONObject byQuality(const std::string& prefix, const std::vector<int64_t>& values) {
  auto all = obj();
  for (size_t k = 0; k < qualities.size(); ++k) all.SetField(prefix + qualities[k], values[k]);
  return all;
}

int vipLevel(int64_t points) {
  int level = 1;
  while (level < vipLevels && points >= vipPoints[level]) ++level;
  return level;
}

XSONObject gameSettings(Pace pace) {
  auto settings = obj({{"version", 1},  // raised by `World::updateSettingsVersion`
                       {"hotfix", arr()},
                       {"enableMD5", true},
                       {"messageTrim", 50},
                       {"maxAtkReports", 50},
                       {"maxDefenseReports", 50},
                       {"scrollSellRatio", 20},
                       {"itemSellBase", 100},
                       {"itemGemRatio", 200},
                       {"brotherhoodPirce", 10000},
                       {"maxCouncilGem", 50},
                       {"wwTSRatio", 20},
                       {"spyTSRatio", 120},
                       {"spyTSMax", 20000},
                       {"maxSingleBuff", 50},
                       {"translationGem", 20},
                       {"worldChatPrice", 10},
                       {"nationChatPrice", 5},
                       {"maxFreeWorldChat", 5},
                       {"maxFreeNationChat", 10},
                       {"rtsSecToGem", 5},
                       {"policySlotPrice", 200},
                       {"equipmentSlotPrice", 200},
                       {"sceptreDownRatio", 4},
                       {"sceptreUpRatio", 5},
                       {"reviewGem", 50},
                       {"reviewValueRMB", 6},
                       {"reviewValueDollar", 5}});
  add(settings, byQuality("reviewSceptre", {20, 10, 5, 2, 1}));

  auto marchSpeed = obj();
  for (const auto& unit : units()) marchSpeed.SetField(unit.name, pace.speed(unit.marchSpeed));
  add(settings, {{"marchSpeed", marchSpeed},
                 {"strategyControl", each(strategyNames, [](int n) { return XSONObject(n); })},
                 {"battleTS", byPalace([](int p) { return XSONObject(50 * p); })},
                 {"resRobPercent", byPalace([](int) { return XSONObject(10); })},
                 {"civRobPercent", byPalace([](int) { return XSONObject(5); })}});
  add(settings["battleTS"],
      each(numbered("th", 1, palaceLevels, "Match"), [](int p) { return XSONObject(20 * p); }));

  auto resources = dailyResources();
  add(resources, {{"tsLimit", 5000},
                  {"tsSupress", 20000},
                  {"tsMax", 50000},
                  {"tsSupressRatio", 60},
                  {"tsMaxRatio", 20}});
  add(settings, {{"resControlv2", resources},
                 {"constControl", constants()},
                 {"vip", vip()},
                 {"dailyTask", dailyTasks()},
                 {"missionControl", missions()},
                 {"broControl", obj({{"borrowRatio", 20},
                                     {"revengeMulti", 10},
                                     {"moneyMulti", 1},
                                     {"materialMulti", 1},
                                     {"civResMulti", 10},
                                     {"timeSandMulti", 3},
                                     {"scrollMulti", 500},
                                     {"itemMulti", 100},
                                     {"donationPerCoin", 1000}})}});
  add(settings, battleSettings());
  add(settings, kingSettings(pace));
  add(settings, shopSettings());
  add(settings, mapSettings(pace));
  return settings;
}

}  // namespace game::server
