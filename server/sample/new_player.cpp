#include "server/sample/new_player.h"

#include "data/building_kinds.h"
#include "data/durations.h"
#include "data/tree_additions.h"
#include "server/sample/tables.h"

namespace game::server {
namespace {

XSONObject resource(int64_t points, int64_t most) {
  return obj({{"curPoints", points}, {"maxPoints", most}, {"doubleUntil", 0}});
}

XSONObject playerInfo(const Newcomer& who, const XSONObject& settings) {
  const auto now = who.now;
  auto info = obj({{"uuid", who.uuid},
                   {"username", who.username},
                   {"isAuto", who.isAuto},
                   {"nation", who.nation},
                   {"createTime", now},
                   {"serverTime", now},
                   {"lastServerTime", now},
                   {"location", obj({{"allowLocation", false},
                                     {"latitude", who.latitude},
                                     {"longitude", who.longitude},
                                     {"sunRise", 6},
                                     {"sunSet", 18}})},
                   {"money", resource(20000, 50000)},
                   {"material", resource(20000, 50000)},
                   {"timeSand", resource(5000, 10000)},
                   {"civilizationRes", resource(500, 5000)},
                   {"gem", 500}});
  fill(info,
       {"prestige", "prestigeLv", "palaceLv", "support", "maxPopulation", "currentPopulation",
        "militaryReduce", "broDonation"},
       0);
  add(info, {{"activeNationToken", ""},
             {"councilTributeUntil", 0},
             {"dailyNoticeUntil", 0},
             {"tutorialFinished", false},
             {"notice", obj({{"n3Finished", false}})},
             {"goldenEra", obj({{"timeUntil", 0}})},
             {"dailyResourceControl", dailyResourceControl(settings, 1, 0)}});
  fill(info, joined({"matchBattle", "campaignBattle", "broBattle", "wwBattle"}, {"Count", "Won", "Lost"}), 0);
  return info;
}

XSONObject intelligence() {
  auto all = obj({{"time", true}});
  fill(all,
       {"intelligenceLv", "blackSuiteLv", "latitude", "longitude", "maxAtkTimes", "realAtk", "realDef",
        "realMoneyLoot", "realMaterialLoot", "fakeAtk", "fakeDef", "fakeMoneyLoot", "fakeMaterialLoot"},
       0);
  for (const auto& strategy : strategyNames)
    if (!strategy.starts_with("Wind")) all.SetField("is" + strategy, 0);
  fill(all,
       joined({"is"}, {"AgileRage", "WinterComing", "BattleTrance", "FogofWar", "WarofGod", "PrimalRoar",
                       "FanaticsArmor", "ShadowofFear"}),
       0);
  return all;
}

// An object that has, for each id of a table, what `make` returns for its row.
template <class Make>
XSONObject entries(const XSONObject& table, Make make) {
  auto all = obj();
  for (const auto& [id, row] : table) all.SetField(id, make(row));
  return all;
}

XSONObject scrollEntry() {
  auto entry = obj({{"scrollStatus", 0},
                    {"power", 0},
                    {"scrollUpgraded", true},
                    {"activating", false},
                    {"activatingUntil", 0}});
  fill(entry, joined(numbered("lv", 1, 5), {"Count"}), 0);
  fill(entry, joined(numbered("lv", 1, 5), {"Used"}), 0);
  return entry;
}

// Positions of the buildings in sample cities: beside the roads, from the palace in the middle outwards, but
// not in the corners of the screen when the city is first shown.
constexpr std::pair<int, int> places[] = {
    {0, 0},       {140, -50},   {-150, -44},  {-30, -122},  {100, 106},  {-180, 52},  {210, 28},
    {190, -134},  {-230, -122}, {20, -206},   {-320, -2},   {330, -56},  {310, 106},  {-320, 112},
    {-180, -206}, {-370, -86},  {400, 22},    {260, -212},  {-50, -284}, {400, -134}, {-460, 34},
    {140, -290},  {-390, -188}, {-250, -284}, {-510, -50},  {480, 124},  {-500, 124}, {530, -56},
    {560, 46},    {0, -368},    {290, -320},  {-530, -152}, {-70, 382},  {540, -170}, {-200, -368},
    {130, 382},   {150, -398},  {560, 202},   {-560, 208},  {-270, 382}};

}  // namespace

void build(XSONObject player, const XSONObject& tables, std::string_view name, int count, int level) {
  const auto& kind = *buildingKind(name);
  auto section = player["buildings"];
  for (int k = 0; k < count; ++k) {
    const auto [x, y] = places[size_t(section["buildingCount"].n()) % std::size(places)];
    auto record = newBuilding(kind, 0, x, y);
    record.SetField("upgrading", false);
    addBuilding(section, kind, record);
    for (int lv = 1; lv <= level; ++lv) {
      record.SetField("lv", lv);
      applyLevel(player, tables["Buildings"], record);
    }
  }
  if (name == "Barrack") player.SetField("units", unitsOfBarrack(level));
}

void buildCity(const XSONObject& player, const XSONObject& tables, int palaceLevel, int barrackLevel) {
  // One building of each kind a round, so that the kinds stand mixed.
  for (int round = 0; round < 6; ++round)
    for (const auto& kind : buildingKinds) {
      const auto first = buildingRow(tables["Buildings"], kind.name, 1);
      if (kind.name != "Palace" && first["unlockPalaceLv"].n() > palaceLevel) continue;
      if (round < mostBuildings(tables["Buildings"], kind, palaceLevel))
        build(player, tables, kind.name, 1, kind.name == "Barrack" ? barrackLevel : palaceLevel);
    }
}

XSONObject newPlayer(const Newcomer& who, const XSONObject& tables, const XSONObject& settings) {
  const auto player = playerWithoutCity(who, tables, settings);
  for (const char* kind : {"Palace", "Barrack", "Bank", "Camp"}) build(player, tables, kind, 1, 1);
  player["playerInfo"].SetField("tutorialFinished", true);
  return player;
}

XSONObject playerWithoutCity(const Newcomer& who, const XSONObject& tables, const XSONObject& settings) {
  auto scrolls = obj({{"upgrading", false},
                      {"harvestTime", 0},
                      {"harvestScrollType", ""},
                      {"harvestScrollID", ""},
                      {"harvestScrollLv", 1},
                      {"fallbackScrollLv", 1}});
  add(scrolls, entries(tables["Scrolls"], [](const XSONObject&) { return scrollEntry(); }));
  auto compound = entries(tables["CompoundScrolls"], [](const XSONObject& row) {
    auto entry = obj({{"scrollName", row["scrollName"].str()}});
    add(entry, scrollEntry());
    return entry;
  });
  auto civilizations = entries(tables["Civilizations"], [](const XSONObject&) {
    return obj({{"unlocked", 0}, {"curStat", 0}, {"upgrading", false}, {"upgradeUntil", 0}});
  });
  civilizations["civilization1"].SetField("unlocked", 1);
  auto buildings = obj({{"buildingCount", 0}, {"maxUpgrade", 2}});
  for (const auto& kind : buildingKinds) fill(buildings, {kind.number(), kind.level()}, 0);
  auto mission = obj({{"funcNum", 0},
                      {"curPoints", 0},
                      {"inc", 0},
                      {"s1Claimed", false},
                      {"s2Claimed", false},
                      {"s3Claimed", false}});

  const auto player = obj(
      {{"playerInfo", playerInfo(who, settings)},
       {"interact", obj({{"ubid", ""},
                         {"invited", 0},
                         {"kingCoin", 0},
                         {"sendTrops", 0},
                         {"usedCoin", 0},
                         {"messages", arr()},
                         {"friendRequests", obj()},
                         {"friendGifts", obj()}})},
       {"units", unitsOfBarrack(0)},
       {"bet", filled({"goldBet", "gemBet"}, obj({{"inputSum", 0}, {"outputSum", 0}}))},
       {"scrolls", scrolls},
       {"campaigns", obj()},
       {"tasks", entries(tables["Tasks"],
                         [](const XSONObject&) {
                           return obj({{"assigned", 0}, {"done", 0}, {"rewarded", 0}});
                         })},
       {"strategies",
        filled(strategyNames,
               obj({{"raw", 0}, {"strength", 0}, {"valid", 1}, {"upgrading", false}, {"upgradeUntil", 0}}))},
       {"citiesCache", obj({{"ts", obj()},
                            {"nearby", obj()},
                            {"occupied", arr()},
                            {"major", arr()},
                            {"favList", arr()},
                            {"fav", obj()}})},
       {"intel", intelligence()},
       {"compoundScrolls", compound},
       {"missions", filled({"policy4", "policy8", "policy14"}, mission)},
       {"buildings", buildings},
       {"battles", obj({{"gloryMedals", 100},
                        {"battleCount", 0},
                        {"matchBattling", false},
                        {"matchBattlingTime", 10000},
                        {"matchBattlingUntil", 0},
                        {"aiNextAvaiable", 0},
                        {"aiBattleCount", 0},
                        {"maxAtkTimes", 5},
                        {"lootMoney", 0},
                        {"lootMaterial", 0},
                        {"expeditionCount", 0},
                        {"wonCount", 0},
                        {"protected", true},
                        {"protectUntil", who.now + dayMs},
                        {"shieldNextAvaiable", 0},
                        {"attackReports", arr()},
                        {"defenseReports", arr()},
                        {"arenaReports", arr()}})},
       {"items",
        each(numbered("item", 1, int(materialNames.size())),
             [](int n) {
               return obj({{"itemName", materialNames[size_t(n - 1)]}, {"count", 3}, {"getCount", 0}});
             })},
       {"buff", filled(skillNames, obj({{"valid", 0}, {"until", 0}}))},
       {"civilizations", civilizations}});
  for (const auto& addition : treeAdditions(who.now)) addition.addTo(player);
  for (const char* kind : {"policy", "equipment"})  // the three slots that everybody has
    player["playerInfo"]["king"][kind].SetField("slotData", arr({"", "", ""}));
  return player;
}

}  // namespace game::server
