#include "server/world_war.h"

#include <set>

#include "battle/battle.h"
#include "data/city_rewards.h"
#include "data/durations.h"
#include "data/keep_last.h"
#include "server/brotherhoods.h"
#include "server/commands.h"
#include "server/field_army.h"
#include "server/world.h"
#include "server/world/cities.h"

namespace game::server {
namespace {

constexpr const char* file = "cities.json";
constexpr int64_t march = 30 * secondMs;
constexpr int historyKept = 20, raidsAWindow = 6;

std::string starOf(const std::string& ucid) { return "cityStar" + std::to_string(cityById(ucid)->star); }

}  // namespace

WorldWar::WorldWar(World& world) : world_(world), cities_(world.store.read(file)) {
  if (!cities_.exists()) create();
  world.store.put(file, cities_);
  for (const auto& [ucid, city] : cities_) {
    // While the server stood still, nobody fought: only a window in which somebody had is still to be closed.
    if (city["battleScore"].Count() == 0)
      while (city["pu2"].n() + windowOf(ucid) <= world.now()) city["pu2"].IncNumber(dayMs);
    expectWindow(ucid);
  }
}

void WorldWar::changed() { world_.store.changed(file); }

void WorldWar::create() {
  cities_ = obj();
  const auto people = world_.opponents.computers();
  const auto places = server::cities();
  for (size_t k = 0; k < places.size(); ++k) {
    const auto& city = places[k];
    // One window opens every ten minutes.
    cities_.SetField(city.id, obj({{"pu2", world_.now() + int64_t(k + 1) * 10 * minuteMs},
                                   {"lv", city.star},
                                   {"occupyTime3", 0},
                                   {"ownerList3", arr()},
                                   {"ownerInfo3", obj()},
                                   {"battleScore", obj()},
                                   {"battling", arr()},
                                   {"battleHistory", arr()}}));
    if (k % 3 == 0) give(city.id, people[people.size() - 1 - k]);
  }
}

void WorldWar::give(const std::string& ucid, const std::string& uuid) {
  auto info = world_.opponents.listed(uuid);
  if (const auto badge = info["brotherhood"]; badge.exists())
    info.SetField("brotherhoodNation", badge["brotherhoodNation"].str());
  add(cities_[ucid], {{"occupyTime3", world_.now()}, {"ownerList3", arr({uuid})}, {"ownerInfo3", info}});
}

XSONObject WorldWar::heldBy(const std::string& uuid, const std::string& ubid) const {
  auto held = obj();
  for (const auto& [ucid, city] : cities_)
    for (const auto& [none, owner] : city["ownerList3"])
      if (owner.str() == uuid || (!ubid.empty() && world_.brotherhoods->ubidOf(owner.str()) == ubid))
        held.SetField(ucid, city.clone());
  return held;
}

int64_t WorldWar::worthOf(const std::string& ucid) const {
  return world_.settings["worldDominationControl"]["st" + std::to_string(cityById(ucid)->star)].n();
}

XSONObject WorldWar::playerRank() const {
  std::map<std::string, int64_t> scores;
  for (const auto& [ucid, city] : cities_)
    for (const auto& [none, owner] : city["ownerList3"]) scores[owner.str()] += worthOf(ucid);
  auto rank = arr();
  for (const auto& [uuid, score] : bestFirst({scores.begin(), scores.end()})) {
    auto row = world_.opponents.listed(uuid);
    row.SetField("score", score);
    rank.Add(row);
  }
  return rank;
}

XSONObject WorldWar::brotherhoodRank() const {
  std::map<std::string, std::set<std::string>> occupied;
  for (const auto& [ucid, city] : cities_)
    for (const auto& [none, owner] : city["ownerList3"])
      occupied[world_.brotherhoods->ubidOf(owner.str())].insert(ucid);
  Points scores;
  for (const auto& ubid : world_.brotherhoods->all().keys()) {
    int64_t score = 0;
    for (const auto& ucid : occupied[ubid]) score += worthOf(ucid);
    scores.emplace_back(ubid, score);
  }
  auto rank = arr();
  for (const auto& [ubid, score] : bestFirst(std::move(scores))) {
    auto row = obj({{"ubid", ubid}});
    add(row, Brotherhoods::badge(world_.brotherhoods->of(ubid)));
    add(row, {{"score", score}, {"occupied", arr(Names(occupied[ubid].begin(), occupied[ubid].end()))}});
    rank.Add(row);
  }
  return rank;
}

int64_t WorldWar::windowOf(const std::string& ucid) const {
  const auto war = world_.settings["worldWarSettings"];
  const bool isSpecial = war["specialCityList"].HasField(ucid);
  return war[isSpecial ? "specialCityAttackWindow" : starOf(ucid) + "AttackWindow"].n() * secondMs;
}

void WorldWar::expectWindow(const std::string& ucid) {
  const auto opens = cities_[ucid]["pu2"].n(), lasts = windowOf(ucid);
  for (int k = 0; k < raidsAWindow; ++k)
    if (const auto time = opens + lasts * k / raidsAWindow; time > world_.now())
      world_.schedule.at(time, [this, ucid] { raid(ucid); });
  world_.schedule.at(opens + lasts + march, [this, ucid] { closeWindow(ucid); });
}

// Computer players fight for each other's cities, never for a person's.
void WorldWar::raid(const std::string& ucid) {
  const auto owners = cities_[ucid]["ownerList3"];
  for (const auto& [none, owner] : owners)
    if (!world_.opponents.isComputer(owner.str())) return;
  engine::Random chance(world_.options.seed ^ uint64_t(world_.now()));
  const auto people = world_.opponents.computers();
  const auto& raider = people[size_t(chance.whole(0, int64_t(people.size())))];
  if (owners.Count() == 0 || owners[0].str() != raider)
    send(ucid, raider, world_.opponents.record(raider)["units"]);
}

void WorldWar::send(const std::string& ucid, const std::string& uuid, const XSONObject& army) {
  cities_[ucid]["battling"].Add(obj({{"data", fighter(uuid)}, {"units", army.clone()}}));
  changed();
  world_.schedule.in(march, [this, ucid, uuid, army] { fight(ucid, uuid, army); });
}

XSONObject WorldWar::fighter(const std::string& uuid) const {
  auto shown = world_.opponents.listed(uuid);
  shown.SetField("palaceLv", world_.opponents.info(uuid)["palaceLv"].n());
  return shown;
}

void WorldWar::deploy(Account& account, const std::string& ucid, const XSONObject& units) {
  const auto city = cities_[ucid];
  const auto now = world_.now();
  if (!city.exists() || account.ubid().empty() || now < city["pu2"].n() ||
      now > city["pu2"].n() + windowOf(ucid))
    throw Refused("notAllowed");
  const auto sent = each(unitTypes, [&](int n) {
    const auto unit = units[unitTypes[size_t(n - 1)]];
    return obj({{"own", unit.exists() ? unit["own"].n() : 0}});
  });
  checkFromCamp(sent, account.info()["maxPopulation"].n());
  auto army = account.player()["units"].clone();
  army.SetField("broArmy", obj());
  for (const auto& [type, unit] : sent) army[type]["own"].SetNumber(unit["own"].n());
  send(ucid, account.uuid(), army);
}

void WorldWar::fight(const std::string& ucid, const std::string& uuid, const XSONObject& army) {
  const auto* account = world_.accounts.byId(uuid);
  const auto city = cities_[ucid], owners = city["ownerList3"];
  auto chance =
      account ? world_.chance(*account) : engine::Random(world_.options.seed ^ uint64_t(world_.now()));
  auto defenderInfo = obj({{"username", cityById(ucid)->name},
                           {"nation", cityById(ucid)->nation},
                           {"palaceLv", 2 * cityById(ucid)->star}});
  auto defender =
      obj({{"playerInfo", defenderInfo.clone()},
           {"strategies", obj()},
           {"buff", obj()},
           {"units", world_.settings["worldWarSettings"][starOf(ucid) + "Defense"]["units"].clone()}});
  if (owners.Count() > 0) {
    const auto owner = owners[chance.whole(0, owners.Count())].str();
    defender = world_.opponents.record(owner);
    defenderInfo = fighter(owner);
  }
  auto attacker = world_.opponents.record(uuid);
  attacker.SetField("units", army);
  Battle battle({.attacker = attacker,
                 .defender = defender,
                 .gameSettings = world_.settings,
                 .mode = "expedition",
                 .now = world_.now()},
                chance);
  battle.runBattleRounds();

  auto scores = city["battleScore"];
  scores.AddField(uuid, obj({{"score", 0}, {"data", fighter(uuid)}}));
  scores[uuid]["score"].IncNumber(battle.defender().lostValue());
  if (city["battling"].Count() > 0) city["battling"].RemoveAt(0);
  auto history = city["battleHistory"];
  history.Add(obj({{"stars", battle.stars()},
                   {"validTimestamp", world_.now()},
                   {"attackerPlayerInfo", fighter(uuid)},
                   {"defenderPlayerInfo", defenderInfo},
                   {"attackerUnits", army.clone()},
                   {"defenderUnits", defender["units"].clone()}}));
  keepLast(history, historyKept);
  changed();
}

// A city won by one of them brings something to all.
void WorldWar::tellBrotherhood(const Account& winner, const std::string& ucid) {
  for (auto* member : world_.brotherhoods->people(world_.brotherhoods->of(winner.ubid())))
    if (member != &winner)
      world_.mail(*member, obj({{"msgType", "BroCityRewards"},
                                {"ucid", ucid},
                                {"winnerName", winner.username()},
                                {"content", cityById(ucid)->name},
                                {"rewards", obj({{"money", 1000 * cityById(ucid)->star}})}}));
}

void WorldWar::closeWindow(const std::string& ucid) {
  const auto city = cities_[ucid], scores = city["battleScore"];
  Points points;
  for (const auto& [uuid, entry] : scores)
    if (entry["score"].n() > 0) points.emplace_back(uuid, entry["score"].n());
  const auto order = bestFirst(std::move(points));
  const auto war = world_.settings["worldWarSettings"];
  const auto most =
      war[war["specialCityList"].HasField(ucid) ? "specialMaxOwner" : starOf(ucid) + "MaxOwner"].n();
  auto owners = arr();
  for (const auto& [uuid, score] : order) {
    const bool holds = owners.Count() < most;
    if (holds) owners.Add(uuid);
    auto* account = world_.accounts.byId(uuid);
    if (!account) continue;
    const auto won = cityRewards(war, account->info()["palaceLv"].n(), score);
    world_.mail(*account, obj({{"msgType", holds ? "CityOccupied" : "CityRankRewards"},
                               {"ucid", ucid},
                               {"content", cityById(ucid)->name},
                               {"rewards", obj({{"money", won.money},
                                                {"material", won.material},
                                                {"timeSand", won.timeSand},
                                                {"civilizationRes", won.civilizationRes},
                                                {"chest", won.chests},
                                                {"gem", holds ? 5 * cityById(ucid)->star : 0}})}}));
    if (holds) tellBrotherhood(*account, ucid);
  }
  if (owners.Count() > 0) {
    give(ucid, order.front().first);
    add(cities_[ucid], {{"ownerList3", owners}});
  }
  add(cities_[ucid], {{"battleScore", obj()}, {"battling", arr()}, {"pu2", city["pu2"].n() + dayMs}});
  changed();
  expectWindow(ucid);
}

}  // namespace game::server
