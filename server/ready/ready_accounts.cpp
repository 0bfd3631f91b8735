#include "server/ready/ready_accounts.h"

#include <algorithm>

#include "data/durations.h"
#include "data/evolution_bonus.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/brotherhoods/council.h"
#include "server/map/thrones.h"
#include "server/sample/cities.h"
#include "server/sample/new_player.h"
#include "server/sample/settings.h"
#include "server/sample/tables.h"
#include "server/world.h"
#include "server/world_war.h"

namespace game::server {
namespace {

struct Ready {
  const char *name, *nation;
  int palace, barrack, vip;
  int64_t honour;
  int battles;  // fought so far
  int daysOld;  // a newcomer's first day is full of notices
  int notices;  // the guide's notices up to this number have been read
  int lessons;  // number of the guide's tasks that are finished
  int civilizations;
};
constexpr Ready readyAccounts[] = {
    {"settler", "US", 1, 2, 1, 100, 1, 0, 19, 10, 0},
    {"captain", "DE", 5, 10, 3, 1500, 80, 30, 39, 12, 16},
    {"emperor", "CN", palaceLevels, barrackLevels, vipLevels, 6000, 400, 30, 39, 12, 37}};

// Two of three battles were won.
void countBattles(const XSONObject& player, int battles) {
  const int won = battles - battles / 3;
  add(player["battles"], {{"battleCount", battles}, {"wonCount", won}});
  add(player["playerInfo"], {{"matchBattleCount", battles},
                             {"matchBattleWon", won},
                             {"matchBattleLost", battles - won},
                             {"campaignBattleCount", battles / 2},
                             {"campaignBattleWon", battles / 2}});
}

void finishGuide(const XSONObject& player, int notices, int lessons) {
  for (const auto& key : noticeKeys)
    if (std::atoi(key.c_str() + 1) <= notices)
      player["playerInfo"]["notice"].SetField(key + "Finished", true);
  for (int n = 1; n <= lessons; ++n)
    add(player["tasks"]["task" + std::to_string(n)], {{"assigned", 1}, {"done", 1}, {"rewarded", 1}});
}

Account& settle(World& world, const Ready& ready) {
  const auto& home = capitalOf(ready.nation);
  auto player = playerWithoutCity({.uuid = idFromText(ready.name + std::to_string(world.options.seed)),
                                   .username = ready.name,
                                   .nation = ready.nation,
                                   .latitude = home.latitude,
                                   .longitude = home.longitude,
                                   .now = world.now()},
                                  world.tables, world.settings);
  buildCity(player, world.tables, ready.palace, ready.barrack);
  auto info = player["playerInfo"];
  fillCamp(player["units"], info["maxPopulation"].n() * 80 / 100);
  info["currentPopulation"].SetNumber(info["maxPopulation"].n() * 80 / 100);
  for (const char* stock : {"money", "material", "timeSand", "civilizationRes"})
    info[stock]["curPoints"].SetNumber(info[stock]["maxPoints"].n() * 3 / 4);
  add(info, {{"tutorialFinished", true},
             {"1.0UpgradeNoticed", true},  // has seen the notice about the new version
             {"createTime", world.now() - ready.daysOld * dayMs},
             {"gem", 500 * ready.palace * ready.palace},
             {"prestige", 200 * 4 * ready.palace * ready.palace},
             {"prestigeLv", 2 * ready.palace}});
  info["vip"]["currentPoints"].SetNumber(std::max<int64_t>(1, vipPoints[ready.vip - 1]));
  player["battles"]["gloryMedals"].SetNumber(ready.honour);
  countBattles(player, ready.battles);
  finishGuide(player, ready.notices, ready.lessons);
  for (int n = 1; n <= ready.civilizations; ++n) {
    add(player["civilizations"]["civilization" + std::to_string(n)], {{"unlocked", 1}, {"curStat", 1}});
    addEvolutionBonus(player["units"], n);
  }
  return world.addAccount(player, std::string(defaultServer), "");
}

}  // namespace

void createReadyAccounts(World& world) {
  // If a damaged file has cost one of these accounts, the others are left as they are.
  if (std::ranges::any_of(readyAccounts, [&](const auto& one) { return world.accounts.byName(one.name); }))
    return;
  auto& settler = settle(world, readyAccounts[0]);
  auto& captain = settle(world, readyAccounts[1]);
  auto& emperor = settle(world, readyAccounts[2]);
  for (const char* scroll : {"scroll18", "scroll19"})  // of the settler's first unit
    add(settler.player()["scrolls"][scroll], {{"lv1Count", 10}, {"scrollStatus", 1}});
  captain.info()["rts"]["items"]["bomb2"].SetField("unlocked", 1);  // the captain owns none of them
  add(captain.info()["items"], {{"allAtk1Day", 1}, {"cavalryHealth7Day", 1}, {"box1", 1}});
  captain.info()["broCoin"].SetNumber(500);
  captain.info()["arena"]["arenaCoin"].SetNumber(500);
  addBelongings(world, emperor.player());

  // The captain and the emperor lead the brotherhood that holds most of the world.
  const auto brotherhood = world.brotherhoods->of(world.worldWar->brotherhoodRank()[0]["ubid"].str());
  world.brotherhoods->join(brotherhood, captain.uuid());
  brotherhood["members"][captain.uuid()].SetField("officer", 1);
  world.brotherhoods->join(brotherhood, emperor.uuid());
  world.brotherhoods->lead(brotherhood, emperor.uuid());
  brotherhood["brotherhoodNation"].SetString(emperor.info()["nation"].str());
  fillBrotherhood(world, brotherhood);

  world.worldWar->give(capitalOf("CN").id, {emperor.uuid()});
  world.thrones->place("World", "king", emperor.uuid());
  campaign(world, emperor);
  world.arena.put(emperor.uuid(), 2);
  world.arena.put(captain.uuid(), 70);  // the captain can beat the next ones above
  constexpr int64_t points = 230;       // enough for two stages of each mission
  for (const auto& [policy, mission] : emperor.player()["missions"])
    add(mission, {{"funcNum", world.council->current()["current"]["policies"][policy]["funcNum"].n()},
                  {"curPoints", points}});
  world.council->score("player", emperor.uuid(), points);
  world.council->score("brotherhood", emperor.ubid(), points);
  remember(world, emperor);
  addLetters(world, emperor);
}

}  // namespace game::server
