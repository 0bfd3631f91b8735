#include "server/brotherhoods/brotherhood_wars.h"

#include "data/durations.h"
#include "data/keep_last.h"
#include "server/base/refused.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/map/battlefields.h"
#include "server/world.h"

namespace game::server {
namespace {

constexpr int64_t chances = 5;
constexpr int pointsAStar = 10, matched = 3, reportsKept = 20;
constexpr int atWar = 2;  // a brotherhood's warStatus

// The `oppBro` that a brotherhood keeps of its enemy until its own side of the war is settled.
XSONObject kept(const XSONObject& enemy) {
  auto other = obj({{"ubid", enemy["ubid"].str()}, {"proPoints", enemy["proPoints"].n()}});
  add(other, Brotherhoods::badge(enemy));
  return other;
}

}  // namespace

BrotherhoodWars::BrotherhoodWars(World& world) : world_(world) {
  for (const auto& [ubid, brotherhood] : world.brotherhoods->all())
    if (brotherhood["warStatus"].n() == atWar) scheduleWar(ubid);
}

void BrotherhoodWars::scheduleWar(const std::string& ubid) {
  const auto own = world_.brotherhoods->of(ubid);
  const auto until = own["warUntil"].n();
  // Hours during which the server was off are made up for, too.
  for (auto hour = own["warHours"].n() + 1; hour < dayMs / hourMs; ++hour)
    world_.schedule.at(until - dayMs + hour * hourMs, [this, ubid, until] { skirmish(ubid, until); });
  world_.schedule.at(until, [this, ubid] { settle(ubid); });
}

// Some of the brotherhood's computer players use one of their attacks.
void BrotherhoodWars::skirmish(const std::string& ubid, int64_t until) {
  constexpr int percent = 15, mostStars = 3;
  const auto own = world_.brotherhoods->of(ubid);
  if (!own.exists() || own["warStatus"].n() != atWar || own["warUntil"].n() != until) return;
  own["warHours"].IncNumber(1);
  engine::Random chance(world_.options.seed ^ uint64_t(world_.now()) ^ std::hash<std::string>()(ubid));
  for (const auto& uuid : own["members"].keys())
    if (world_.opponents.isComputer(uuid) && own["members"][uuid]["chanceLeft"].n() > 0 &&
        chance.whole(0, 100) < percent)
      score(own, uuid, chance.whole(0, mostStars + 1));
}

void BrotherhoodWars::score(const XSONObject& own, const std::string& uuid, int64_t stars) {
  const auto member = own["members"][uuid], enemy = enemyOf(own);
  member["chanceLeft"].IncNumber(-1);
  member["warPoints"].IncNumber(stars * pointsAStar);
  own["proPoints"].IncNumber(stars * pointsAStar);
  if (enemy.exists() && enemy["oppBro"].exists())
    enemy["oppBro"]["proPoints"].SetNumber(own["proPoints"].n());
}

XSONObject BrotherhoodWars::enemyOf(const XSONObject& brotherhood) const {
  if (!brotherhood.exists() || brotherhood["warStatus"].n() != atWar) return {};
  return world_.brotherhoods->of(brotherhood["oppBro"]["ubid"].str());
}

void BrotherhoodWars::declare(const std::string& ubid) {
  auto& all = *world_.brotherhoods;
  auto own = all.of(ubid);
  if (own["warStatus"].n() == atWar) throw Refused("atWar");
  const auto honour = all.gloryMedals(own);
  Points near;
  for (const auto& [other, brotherhood] : all.all())
    if (other != ubid && brotherhood["warStatus"].n() != atWar)
      near.emplace_back(other, -std::abs(all.gloryMedals(brotherhood) - honour));
  if (near.empty()) throw Refused("matchNotFound");
  auto enemy = all.of(bestFirst(std::move(near)).front().first);
  const auto until = world_.now() + dayMs;
  for (auto side : {own, enemy}) {
    add(side, {{"warStatus", atWar}, {"warUntil", until}, {"warHours", 0}, {"proPoints", 0}});
    for (const auto& [uuid, member] : side["members"])
      add(member, {{"warPoints", 0}, {"chanceLeft", allowedAttacks(uuid, side["ubid"].str())}});
  }
  own.SetField("oppBro", kept(enemy));
  enemy.SetField("oppBro", kept(own));
  scheduleWar(ubid);
  scheduleWar(enemy["ubid"].str());
  world_.battlefields->open(obj({{"arenaType", "BroWar"},
                                 {"bro1Info", Brotherhoods::badge(own)},
                                 {"bro2Info", Brotherhoods::badge(enemy)},
                                 {"until", until}}));
}

XSONObject BrotherhoodWars::opponents(const std::string& uuid) const {
  const auto enemy = enemyOf(world_.brotherhoods->of(world_.brotherhoods->ubidOf(uuid)));
  if (!enemy.exists()) throw Refused("noWar");
  const auto honour = world_.opponents.gloryMedals(uuid);
  Points near;
  for (const auto& id : enemy["members"].keys())
    near.emplace_back(id, -std::abs(world_.opponents.gloryMedals(id) - honour));
  near = bestFirst(std::move(near));
  near.resize(std::min<size_t>(near.size(), matched));
  auto found = obj();
  for (const auto& [id, none] : near) found.SetField(id, world_.opponents.record(id));
  found.SetField("validUntil", world_.now() + Opponents::reservedFor);
  return found;
}

bool BrotherhoodWars::mayAttack(const std::string& uuid, const std::string& opponent) const {
  const auto own = world_.brotherhoods->of(world_.brotherhoods->ubidOf(uuid)), enemy = enemyOf(own);
  return enemy.exists() && enemy["members"].HasField(opponent) && own["members"][uuid]["chanceLeft"].n() > 0;
}

// How many attacks a member has in a war. Those made for another brotherhood within a day are subtracted.
int64_t BrotherhoodWars::allowedAttacks(const std::string& uuid, const std::string& ubid) const {
  auto left = chances;
  if (const auto* account = world_.accounts.byId(uuid))
    for (const auto& [none, attack] : account->record["warAttacks"])
      left -= attack["ubid"].str() != ubid && attack["time"].n() > world_.now() - dayMs;
  return std::max<int64_t>(0, left);
}

void BrotherhoodWars::fought(const Account& account, const XSONObject& report) {
  auto attacks = account.record["warAttacks"];
  attacks.Add(obj({{"ubid", account.ubid()}, {"time", world_.now()}}));
  keepLast(attacks, chances);
  score(world_.brotherhoods->of(account.ubid()), account.uuid(), report["stars"].n());
}

XSONObject BrotherhoodWars::report(const XSONObject& enemy, int64_t ownPoints, int64_t enemyPoints,
                                   int64_t time) {
  const int result = ownPoints > enemyPoints ? 1 : ownPoints < enemyPoints ? 2 : 3;
  const auto prize = result == 1 ? 50'000 : 10'000;
  auto other = Brotherhoods::badge(enemy);
  other.SetField("proPoints", enemyPoints);
  return obj(
      {{"warResult", result},
       {"proBro", obj({{"proPoints", ownPoints}})},
       {"oppBro", other},
       {"rewards", obj({{"moneyRewards", prize}, {"materialRewards", prize}, {"civResRewards", prize / 10}})},
       {"timeStamp", time}});
}

void BrotherhoodWars::endWarsAgainst(const std::string& enemy) {
  for (const auto& [ubid, brotherhood] : world_.brotherhoods->all())
    if (brotherhood["warStatus"].n() == atWar && brotherhood["oppBro"]["ubid"].str() == enemy) settle(ubid);
}

void BrotherhoodWars::settle(const std::string& ubid) {
  auto own = world_.brotherhoods->of(ubid);
  if (!own.exists() || own["warStatus"].n() != atWar ||
      (own["warUntil"].n() > world_.now() && enemyOf(own).exists()))
    return;
  const auto enemy = own["oppBro"];
  // Each side is settled separately, so both keep their copy of the enemy's points until then.
  const auto warReport = report(enemy, own["proPoints"].n(), enemy["proPoints"].n(), world_.now());
  auto reports = own["warReports"];
  reports.Add(warReport);
  keepLast(reports, reportsKept);
  for (const auto& [stock, prize] : {std::pair{"money", "moneyRewards"},
                                     {"material", "materialRewards"},
                                     {"civilizationRes", "civResRewards"}})
    own[stock].IncNumber(warReport["rewards"][prize].n());
  own["warStatus"].SetNumber(0);
  for (const auto& [uuid, member] : own["members"]) member["chanceLeft"].SetNumber(0);
  own.RemoveField("oppBro");
}

}  // namespace game::server
