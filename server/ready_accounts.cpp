#include "server/ready_accounts.h"

#include "data/durations.h"
#include "server/arenas.h"
#include "server/battles.h"
#include "server/brotherhoods.h"
#include "server/thrones.h"
#include "server/world.h"
#include "server/world/cities.h"
#include "server/world/new_player.h"
#include "server/world/settings.h"
#include "server/world/tables.h"
#include "server/world_war.h"

namespace game::server {
namespace {

struct Ready {
  const char *name, *nation;
  int palace, barrack, vip;
  int64_t honour;
};
constexpr Ready readyAccounts[] = {{"settler", "US", 1, 2, 1, 100},
                                   {"captain", "DE", 5, 10, 3, 1500},
                                   {"emperor", "CN", palaceLevels, barrackLevels, vipLevels, 6000}};

void setAll(const XSONObject& table, const char* member, int64_t value) {
  for (const auto& [id, entry] : table)
    if (entry.IsObject()) entry[member].SetNumber(value);
}

Account& settle(World& world, const Ready& ready) {
  const auto& home = capitalOf(ready.nation);
  auto player = playerWithoutCity({.uuid = idOf(ready.name + std::to_string(world.options.seed)),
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
  add(info, {{"gem", 500 * ready.palace * ready.palace},
             {"prestige", 200 * 4 * ready.palace * ready.palace},
             {"prestigeLv", 2 * ready.palace}});
  info["vip"]["currentPoints"].SetNumber(std::max<int64_t>(1, vipPoints[ready.vip - 1]));
  info["notice"]["n3Finished"].SetBool(true);
  player["battles"]["gloryMedals"].SetNumber(ready.honour);
  for (int n = 1; n <= 4 * (ready.palace - 1); ++n)
    if (const auto civilization = player["civilizations"]["civilization" + std::to_string(n)];
        civilization.exists())
      add(civilization, {{"unlocked", 1}, {"curStat", 1}});
  return world.addAccount(player, std::string(defaultServer), "");
}

// Something of everything that can be owned.
void enrich(const XSONObject& player) {
  const auto info = player["playerInfo"], king = info["king"];
  for (const char* section : {"scrolls", "compoundScrolls"}) {
    setAll(player[section], "lv1Count", 60);
    setAll(player[section], "lv3Count", 5);
    setAll(player[section], "scrollStatus", 1);
    setAll(player[section], "power", 48);
  }
  setAll(player["items"], "count", 200);
  for (const auto& [id, civilization] : player["civilizations"])
    add(civilization, {{"unlocked", 1}, {"curStat", 1}});
  for (const auto& [id, strategy] : player["strategies"])
    add(strategy, {{"raw", 300}, {"strength", 300}, {"valid", 1}});
  for (const auto& [type, unit] : player["units"])
    if (unit["star"].exists())
      add(unit, {{"star", 3}, {"currentPower", 144}, {"currentPowerMax", 300}, {"currentPowerPercent", 48}});
  for (auto [id, number] : info["items"]) number.SetNumber(5);
  for (const auto& [id, item] : info["rts"]["items"]) add(item, {{"unlocked", 1}, {"own", 10}});
  for (const char* stock : {"policyItems", "equipmentItems"})
    for (auto [id, number] : king[stock]) number.SetNumber(100);
  for (const auto& quality : qualities) king["sceptre" + quality].SetNumber(50);
  for (const auto& [kind, ids] : {std::pair{"policy", policyIds}, {"equipment", equipmentIds}}) {
    auto slots = arr();
    for (size_t k = 0; k < 6; ++k) {
      king[kind][ids[k]]["mainLv"].SetNumber(int64_t(3 + 4 * k));
      slots.Add(ids[k]);
    }
    king[kind].SetField("slotData", slots);
  }
  info["broCoin"].SetNumber(5000);
  info["arena"]["arenaCoin"].SetNumber(5000);
}

// An attack and a defence of each kind, as if they had been fought on the day before.
void remember(World& world, Account& account) {
  auto chance = world.chance(account);
  const auto rivals = world.opponents.computers();
  for (const char* mode : {"normal", "target", "arena", "broWar", "campaign"}) {
    const auto id = rivals[size_t(chance.whole(int64_t(rivals.size()) / 2, int64_t(rivals.size())))];
    const auto self = account.player(), other = world.opponents.record(id);
    for (const bool attacks : {true, false}) {
      if (!attacks && std::string_view(mode) == "campaign") continue;
      auto defender = (attacks ? other : world.opponents.record(account.uuid())).clone();
      defender.SetField("aiArmyValue", 10'000);
      defender["playerInfo"].SetField("battleID", "battle60");
      auto report = fight(world,
                          {.mode = mode,
                           .attacker = attacks ? self : other,
                           .defender = defender,
                           .stakes = {.oppID = attacks ? id : account.uuid(), .barrackLv = barrackLevels}},
                          chance);
      add(report, {{"handled", true}, {"validTimestamp", world.now() - chance.whole(hourMs, dayMs)}});
      Opponents::append(account.battles()[attacks ? "attackReports" : "defenseReports"], report);
    }
  }
}

void writeTo(World& world, Account& account) {
  const auto city = capitalOf("CN").id;
  const auto rewards = obj({{"money", 5000}, {"gem", 10}});
  const std::pair<const char*, XSONObject> letters[] = {
      {"SoloMission", obj({{"rank", 3}})},
      {"BroMission", obj({{"rank", 2}, {"moneyRewards", 20000}, {"materialRewards", 20000}})},
      {"CityOccupied", obj({{"ucid", city}})},
      {"CityRankRewards", obj({{"ucid", city}})},
      {"BroCityRewards", obj({{"ucid", city}, {"winnerName", "captain"}})},
      {"BroPurchaseRewards", obj({{"username", "captain"}, {"productID", "midGemPkg"}})},
      {"AcceptInvitation", obj()},
      {"InvitePlayer", obj()},
      {"PromoteToOfficer", obj()},
      {"PromoteToLeader", obj()},
      {"BroJoined", obj()},
      {"News", obj({{"title", "A new season"}})}};
  for (const auto& [type, members] : letters) {
    auto letter = obj({{"msgType", type},
                       {"content", "Welcome to the throne. The messengers bring good news."},
                       {"rewards", rewards.clone()}});
    add(letter, members);
    world.mail(account, letter);
  }
}

}  // namespace

void settleReadyAccounts(World& world) {
  if (world.accounts.byName("emperor")) return;
  settle(world, readyAccounts[0]);
  auto& captain = settle(world, readyAccounts[1]);
  auto& emperor = settle(world, readyAccounts[2]);
  enrich(emperor.player());

  // The two lead the brotherhood that holds most of the world.
  const auto brotherhood = world.brotherhoods->of(world.worldWar->brotherhoodRank()[0]["ubid"].str());
  world.brotherhoods->join(brotherhood, captain.uuid());
  brotherhood["members"][captain.uuid()].SetField("officer", 1);
  world.brotherhoods->join(brotherhood, emperor.uuid());
  world.brotherhoods->lead(brotherhood, emperor.uuid());
  world.brotherhoods->contribute(brotherhood, emperor.uuid(), 50'000);
  world.worldWar->give(capitalOf("CN").id, emperor.uuid());
  world.thrones->place("World", "king", emperor.uuid());
  for (const auto& [none, room] : world.arenas->rooms())
    if (room["arenaType"].str() == "World") world.arenas->join(emperor.uuid(), room["uaid"].str());
  remember(world, emperor);
  writeTo(world, emperor);
}

}  // namespace game::server
