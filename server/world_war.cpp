#include "server/world_war.h"

#include <set>

#include "battle/battle.h"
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
constexpr int historyKept = 20;

std::string starOf(const std::string& ucid) { return "cityStar" + std::to_string(cityById(ucid)->star); }

}  // namespace

WorldWar::WorldWar(World& world) : world_(world), cities_(world.store.read(file)) {
  if (!cities_.exists()) create();
  world.store.put(file, cities_);
  for (const auto& ucid : cities_.keys()) expectWindowsEnd(ucid);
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

void WorldWar::expectWindowsEnd(const std::string& ucid) {
  world_.schedule.at(cities_[ucid]["pu2"].n() + windowOf(ucid) + march, [this, ucid] { closeWindow(ucid); });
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
  city["battling"].Add(obj({{"data", world_.opponents.listed(account.uuid())}, {"units", army.clone()}}));
  changed();
  world_.schedule.in(march, [this, ucid, uuid = account.uuid(), army] { fight(ucid, uuid, army); });
}

void WorldWar::fight(const std::string& ucid, const std::string& uuid, const XSONObject& army) {
  auto* account = world_.accounts.byId(uuid);
  const auto city = cities_[ucid], owners = city["ownerList3"];
  auto chance = world_.chance(*account);
  auto defender =
      obj({{"playerInfo", obj({{"username", cityById(ucid)->name},
                               {"nation", cityById(ucid)->nation},
                               {"palaceLv", 2 * cityById(ucid)->star}})},
           {"strategies", obj()},
           {"buff", obj()},
           {"units", world_.settings["worldWarSettings"][starOf(ucid) + "Defense"]["units"].clone()}});
  if (owners.Count() > 0) defender = world_.opponents.record(owners[chance.whole(0, owners.Count())].str());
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
  scores.AddField(uuid, obj({{"score", 0}, {"data", world_.opponents.listed(uuid)}}));
  scores[uuid]["score"].IncNumber(battle.defender().lostValue());
  if (city["battling"].Count() > 0) city["battling"].RemoveAt(0);
  auto history = city["battleHistory"];
  history.Add(obj({{"stars", battle.stars()},
                   {"validTimestamp", world_.now()},
                   {"attackerPlayerInfo", attacker["playerInfo"].clone()},
                   {"defenderPlayerInfo", defender["playerInfo"].clone()},
                   {"attackerUnits", army.clone()},
                   {"defenderUnits", defender["units"].clone()}}));
  keepLast(history, historyKept);
  changed();
}

void WorldWar::closeWindow(const std::string& ucid) {
  const auto city = cities_[ucid], scores = city["battleScore"];
  Points points;
  for (const auto& [uuid, entry] : scores) points.emplace_back(uuid, entry["score"].n());
  const auto order = bestFirst(std::move(points));
  const auto most = world_.settings["worldWarSettings"][starOf(ucid) + "MaxOwner"].n();
  auto owners = arr();
  for (const auto& [uuid, score] : order) {
    const bool holds = owners.Count() < most;
    if (holds) owners.Add(uuid);
    if (auto* account = world_.accounts.byId(uuid))
      world_.mail(*account, obj({{"msgType", holds ? "CityOccupied" : "CityRankRewards"},
                                 {"ucid", ucid},
                                 {"content", cityById(ucid)->name},
                                 {"rewards", obj({{"money", 2000 * cityById(ucid)->star},
                                                  {"gem", holds ? 5 * cityById(ucid)->star : 0}})}}));
  }
  if (owners.Count() > 0) {
    give(ucid, order.front().first);
    add(cities_[ucid], {{"ownerList3", owners}});
  }
  add(cities_[ucid], {{"battleScore", obj()}, {"battling", arr()}, {"pu2", city["pu2"].n() + dayMs}});
  changed();
  expectWindowsEnd(ucid);
}

}  // namespace game::server
