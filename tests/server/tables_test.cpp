#include "server/sample/tables.h"

#include <gtest/gtest.h>

#include <set>

#include "battle/battle.h"
#include "data/lng_manager.h"
#include "engine/files.h"
#include "server/opponents.h"
#include "server/sample/cities.h"
#include "server/sample/new_player.h"
#include "server/sample/settings.h"
#include "tests/folder.h"
#include "tests/words.h"

namespace game::server {
namespace {

// What clients rely on in the tables and settings, to be checked after every change of these.
class TablesTest : public testing::Test {
 protected:
  // The number of members name1, name2, ... up to the first gap.
  static int countOf(const XSONObject& table, const std::string& prefix, const std::string& ending = "",
                     int from = 1) {
    int count = 0;
    while (table.HasField(prefix + std::to_string(from + count) + ending)) ++count;
    return count;
  }

  static void expectNoNull(const XSONObject& node) {
    EXPECT_TRUE(node.exists()) << node.path();
    if (node.Count() > 0)
      for (const auto& [name, child] : node) expectNoNull(child);
  }

  XSONObject tables = staticTables(Pace(1)), settings = gameSettings(Pace(1));
  XSONObject player =
      newPlayer({.uuid = "u", .username = "n", .nation = "US", .now = 1000}, tables, settings);
};

TEST_F(TablesTest, FamiliesHaveNoGapsAndNoNulls) {
  expectNoNull(tables);
  expectNoNull(settings);
  expectNoNull(player);
  for (const auto& [kind, levels] : tables["Buildings"])
    EXPECT_EQ(countOf(levels, "lv"), levels.Count() - (kind == "Palace")) << kind;
  for (const char* table :
       {"battleTS", "resRobPercent", "civRobPercent", "resControlv2", "sceptreDailyControl"})
    EXPECT_EQ(countOf(settings[table], "th"), palaceLevels) << table;
  EXPECT_EQ(countOf(settings["battleTS"], "th", "Match"), palaceLevels);
  EXPECT_EQ(countOf(settings["vip"], "v"), vipLevels);
  EXPECT_EQ(countOf(settings["pvpControl"], "maxHonor", "", 0), barrackLevels + 1);
  EXPECT_EQ(countOf(settings["RTSControl"], "barrack", "Honor", 0), barrackLevels + 1);
}

TEST_F(TablesTest, RangesTouchAndRise) {
  const auto check = [](auto min, auto max, int count, int64_t open) {
    for (int n = 1; n < count; ++n) {
      EXPECT_EQ(max(n) + 1, min(n + 1)) << n;
      EXPECT_LE(min(n), max(n)) << n;
    }
    EXPECT_EQ(max(count), open);
  };
  const auto honour = settings["honorControl"];
  check([&](int n) { return honour[std::to_string(n)]["min"].n(); },
        [&](int n) { return honour[std::to_string(n)]["max"].n(); }, 30, 99999);
  check([&](int n) { return honour["group" + std::to_string(n)]["min"].n(); },
        [&](int n) { return honour["group" + std::to_string(n)]["max"].n(); }, 10, 0);
  for (const auto& ranks : {settings["honorRewardControl"], settings["arenaControl"]["rewardControl"]})
    check([&](int n) { return ranks["rank" + std::to_string(n) + "Min"].n(); },
          [&](int n) { return ranks["rank" + std::to_string(n) + "Max"].n(); }, 16, 999999);
  for (int v = 2; v <= vipLevels; ++v)
    EXPECT_GT(settings["vip"]["v" + std::to_string(v)]["points"].n(),
              settings["vip"]["v" + std::to_string(v - 1)]["points"].n());
  for (const std::string package : {"ReduceScrollTime", "ReduceWWTS"})  // the second replaces the first
    EXPECT_GT(settings["itemControlV2"][package + "2"]["effect"].n(),
              settings["itemControlV2"][package]["effect"].n());
  int64_t last = 0;
  for (const auto kind : mapWeapons)
    for (const char* level : {"1", "2", "3", "4", "5"}) {
      const auto damage = settings["RTSControl"][std::string(kind) + level]["damage"].n();
      EXPECT_GT(damage, std::exchange(last, damage)) << kind << level;
    }
  for (const auto& [name, row] : settings["resControlv2"])
    if (row.IsObject())
      for (const std::string resource : {"money", "material"}) {
        EXPECT_LT(row[resource + "Limit"].n(), row[resource + "Supress"].n());
        EXPECT_LT(row[resource + "Supress"].n(), row[resource + "Max"].n());
      }
}

TEST_F(TablesTest, DivisorsAreNeverZero) {
  const auto pvp = settings["pvpControl"];
  for (const char* name : {"BWinDivisor", "BLoseDivisor", "RWinDivisor", "RLoseDivisor1", "RLoseDivisor2",
                           "slowHonorLimit", "staminaRecMin"})
    EXPECT_GT(pvp[name].n(), 0) << name;
  EXPECT_GT(settings["constControl"]["VALID_RATIO_BASE"].n(), 0);
  EXPECT_GT(settings["broControl"]["donationPerCoin"].n(), 0);
  for (const auto& [name, value] : settings["missionControl"]["donate"]) EXPECT_GT(value.n(), 0) << name;
  for (const auto& [name, task] : settings["dailyTask"]) EXPECT_GT(task["target"].n(), 0) << name;
  for (const auto& [name, unit] : tables["Units"]) EXPECT_GT(unit["population"].n(), 0) << name;
}

TEST_F(TablesTest, IdsAndNamesExistInTheirTables) {
  for (const auto& [table, section] : {std::pair{"Scrolls", "scrolls"},
                                       {"CompoundScrolls", "compoundScrolls"},
                                       {"Tasks", "tasks"},
                                       {"Civilizations", "civilizations"}})
    for (const auto& [id, row] : tables[table]) EXPECT_TRUE(player[section].HasField(id)) << id;

  std::set<std::string> items, scrolls;
  for (const auto& [id, item] : player["items"]) items.insert(item["itemName"].str());
  for (const char* table : {"Scrolls", "CompoundScrolls"})
    for (const auto& [id, row] : tables[table]) {
      EXPECT_TRUE(scrolls.insert(row["scrollName"].str()).second) << id;
      EXPECT_NE(row["part1"].str(), row["part2"].str()) << id;
      EXPECT_TRUE(items.contains(row["part1"].str()) && items.contains(row["part2"].str())) << id;
      EXPECT_TRUE(row["unlockUnit"].str() == "null" || tables["Units"].HasField(row["unlockUnit"].str()))
          << id;
    }
  std::set<std::string> plain;
  for (const auto& [id, row] : tables["Scrolls"]) plain.insert(row["scrollName"].str());
  for (const auto& [id, row] : tables["CompoundScrolls"]) {
    EXPECT_TRUE(plain.contains(row["com1"].str()) && plain.contains(row["com2"].str())) << id;
    EXPECT_NE(row["com1"].str(), row["com2"].str()) << id;
  }

  // Each barrack level unlocks the next phase of a type. The first unit of each type comes at the level that
  // the hints name.
  std::map<std::string, int64_t> phases, first;
  for (int level = 1; level <= barrackLevels; ++level) {
    const auto unit =
        tables["Units"][tables["Buildings"]["Barrack"]["lv" + std::to_string(level)]["unlockUnit"].str()];
    EXPECT_EQ(unit["unitPhase"].n(), ++phases[unit["unitType"].str()]);
    first.emplace(unit["unitType"].str(), level);
  }
  EXPECT_EQ(first, (std::map<std::string, int64_t>{{"heavyInfantry", 1},
                                                   {"lightInfantry", 2},
                                                   {"cavalry", 3},
                                                   {"longRange", 4},
                                                   {"navy", 5},
                                                   {"airForce", 19}}));
  std::set<int64_t> campaigns;
  for (const auto& [id, battle] : tables["Campaigns"]) campaigns.insert(battle["unlockBarrackLv"].n());
  EXPECT_EQ(campaigns.size(), 21u);
}

TEST_F(TablesTest, TasksAskForWhatIsCounted) {
  const auto isCounted = [&](const std::string& name) {
    return name == "ubid" || player["buildings"].HasField(name) || player["battles"].HasField(name) ||
           player["playerInfo"].HasField(name) || player["strategies"].HasField(name);
  };
  for (const auto& [id, task] : tables["Tasks"]) {
    const auto category = task["category"].str(), unlock = task["unlockObj"].str(),
               target = task["targetObj"].str();
    if (category == "scrolls" || category == "compoundScrolls") {
      const auto row = category == "scrolls" ? tables["Scrolls"]["scroll" + target]
                                             : tables["CompoundScrolls"]["compoundScroll" + target];
      EXPECT_EQ(row["unlockUnit"].str(""), unlock) << id;
    } else if (category == "civilizations") {
      EXPECT_TRUE(tables["Civilizations"].HasField("civilization" + target)) << id;
    } else {
      EXPECT_TRUE(isCounted(unlock) && (target == "press" || isCounted(target))) << id;
    }
  }
}

TEST_F(TablesTest, CampaignsAreNamedAsPlayersReadThem) {
  engine::setAssetFolder(projectFolder() / "assets");
  const auto texts = engine::assetText("texts/EN/campaigns.txt");
  for (const auto& [id, battle] : tables["Campaigns"])
    EXPECT_NE(texts.find("\n" + id + "Name = " + battle["battleName"].str() + "\n"), texts.npos) << id;
}

// The cost of the next level must fit into the stores of this one, or players would be stuck.
TEST_F(TablesTest, TheNextLevelCanBePaid) {
  const auto buildings = tables["Buildings"];
  for (int palace = 1; palace < palaceLevels; ++palace) {
    const auto now = "lv" + std::to_string(palace), next = "lv" + std::to_string(palace + 1);
    const auto material =
        50000 + buildings["Palace"][now]["maxWarehouse"].n() * buildings["Warehouse"][now]["maxMaterial"].n();
    for (const auto& [kind, levels] : buildings)
      EXPECT_TRUE(kind == "Barrack" || levels[next]["buildMaterial"].n() <= material) << kind << next;
    for (const auto& [id, row] : tables["Civilizations"])
      EXPECT_TRUE(row["evolutionLabLv"].n() != palace ||
                  row["civilizationRes"].n() <= buildings["EvolutionLab"][now]["maxCivRes"].n())
          << id;
  }
  for (const auto& [kind, levels] : buildings)
    for (const auto& [level, row] : levels) {
      EXPECT_LT(row["buildTime"].n(), 2'147'483) << kind << level;
      EXPECT_LE(row["unlockPalaceLv"].n(0), palaceLevels) << kind << level;
    }
}

// Strategies and magic change attributes by a percentage, so these must not be 0 at the beginning.
TEST_F(TablesTest, StrategiesAndMagicChangeBattles) {
  const auto other = computerPlayer("o", "Other", "US", 2, 0, 70);
  const auto lossesWith = [&](const char* section, std::string_view name) {
    auto me = computerPlayer("m", "Mei", "CN", 2, 0, 80);
    for (const auto& strategy : strategyNames) me["strategies"][strategy].SetField("strength", 0);
    if (!name.empty()) me[section].SetField(name, obj({{"strength", 500}, {"valid", 1}, {"until", 1000}}));
    int64_t lost = 0;
    for (uint64_t seed = 0; seed < 20; ++seed) {
      engine::Random chance(seed);
      Battle battle({.attacker = me, .defender = other, .gameSettings = settings, .mode = "normal"}, chance);
      battle.runBattleRounds();
      lost += battle.defender().lostValue() - battle.attacker().lostValue();
    }
    return lost;
  };
  const auto plain = lossesWith("buff", "");
  for (const auto& name : strategyNames) EXPECT_GT(lossesWith("strategies", name), plain) << name;
  for (const auto& name : skillNames)  // except for one, which only undoes a higher speed
    EXPECT_TRUE(name == "WinterComing" || lossesWith("buff", name) > plain) << name;
}

TEST_F(TablesTest, EveryNationHasItsCities) {
  std::set<std::string> ids;
  for (const auto& city : cities()) {
    EXPECT_TRUE(ids.insert(city.id).second) << city.name;
    EXPECT_EQ(city.id.size(), 36u);
  }
  EXPECT_EQ(ids.size(), 5 * nations().size());
  EXPECT_EQ(capitalOf("JP").name, "Tokyo");
}

TEST_F(TablesTest, EachCityHasItsNameInAllLanguages) {
  for (const auto language : languages) {
    const auto words = wordsOf(std::string(language));
    for (const auto& city : cities()) EXPECT_TRUE(words.contains(city.id)) << language << ": " << city.name;
  }
}

}  // namespace
}  // namespace game::server
