#include "server/world_war.h"

#include <algorithm>
#include <set>

#include "battle/battle.h"
#include "data/city_rewards.h"
#include "data/durations.h"
#include "data/keep_last.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "server/base/refused.h"
#include "server/battles.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/brotherhoods/council.h"
#include "server/map/field_army.h"
#include "server/sample/cities.h"
#include "server/world.h"

namespace game::server {
namespace {

constexpr const char* file = "cities.json";
constexpr int historyKept = 8, raidsAWindow = 6, mostStars = 5;
constexpr int64_t mostIllusions = 5;
constexpr int openAtOnce = 4;  // cities, in a new world

std::string starOf(const std::string& ucid) { return "cityStar" + std::to_string(cityById(ucid)->star); }

// The numbers of an army that lists of battles show.
XSONObject counted(const XSONObject& units) {
  return each(unitTypes, [&](int n) {
    const auto unit = units[unitTypes[size_t(n - 1)]];
    return obj({{"own", unit["own"].n()}, {"unitPhase", unit["unitPhase"].n()}, {"star", unit["star"].n(0)}});
  });
}

}  // namespace

WorldWar::WorldWar(World& world)
    : world_(world),
      day_(Pace(world.options.shortTimes)(daySeconds) * secondMs),
      march_(Pace(world.options.shortTimes)(30) * secondMs),
      cities_(world.store.read(file)) {
  if (!cities_.exists()) create();
  fillMissing(cities_, newCities());
  spreadWindows();
  world_.store.put(file, cities_);
  for (const auto& [ucid, city] : cities_) {
    // Windows that passed while the server was off are skipped. Only one in which somebody had fought before
    // must still be closed.
    if (city["battleScore"].Count() + city["battling"].Count() == 0)
      while (city["pu2"].n() + windowOf(ucid) <= world.now()) city["pu2"].IncNumber(day_);
    for (const auto& [none, march] : city["battling"])
      world_.schedule.at(march["arrives"].n(), [this, ucid] { fight(ucid); });
    scheduleWindow(ucid);
  }
}

void WorldWar::create() {
  cities_ = newCities();
  const auto places = server::cities();
  for (size_t k = 0; k < places.size(); k += 3) {
    const auto people = rivalsFor(places[k].id);
    give(places[k].id, {people[people.size() - 1 - k % people.size()]});
  }
}

// The computer players who fight for a city: the more stars it has, the stronger they are, so that there are
// cities for players of every strength.
Names WorldWar::rivalsFor(const std::string& ucid) const {
  const auto people = world_.opponents.computers();
  const auto first = [&](int star) { return people.begin() + (star - 1) * std::ssize(people) / mostStars; };
  const int star = cityById(ucid)->star;
  return {first(star), first(star + 1)};
}

bool WorldWar::mayHold(const std::string& ucid, const std::string& uuid) const {
  return !world_.opponents.isComputer(uuid) || isOneOf(rivalsFor(ucid), uuid);
}

// In older worlds the strongest computer players held all cities.
void WorldWar::removeUnfitOwners(const std::string& ucid) {
  auto owners = ownersOf(ucid);
  if (std::erase_if(owners, [&](const auto& id) { return !mayHold(ucid, id); }) == 0) return;
  give(ucid, owners);
}

// All cities without holders. Their windows are spread over the day, so that equally many are open at any
// hour.
XSONObject WorldWar::newCities() const {
  auto all = obj();
  const auto places = server::cities();
  for (size_t k = 0; k < places.size(); ++k)
    all.SetField(places[k].id,
                 obj({{"pu2", world_.now() + (int64_t(k) + 1 - openAtOnce) * day_ / int64_t(places.size())},
                      {"lv", places[k].star},
                      {"occupyTime3", 0},
                      {"ownerList3", arr()},
                      {"battleScore", obj()},
                      {"battling", arr()},
                      {"battleHistory", arr()},
                      {"guards", obj()}}));
  return all;
}

// All cities would open at once in a world that has run with days of another length (`--short-times`).
void WorldWar::spreadWindows() {
  for (const auto& [ucid, city] : cities_)
    city["pu2"].SetNumber(std::min(city["pu2"].n(), world_.now() + day_));
  std::set<int64_t> times;  // parts of the day in which a window begins; there are as many parts as cities
  for (const auto& [ucid, city] : cities_) times.insert(city["pu2"].n() % day_ * cities_.Count() / day_);
  if (int(times.size()) > cities_.Count() / 2) return;
  for (const auto& [ucid, city] : newCities()) cities_[ucid]["pu2"].SetNumber(city["pu2"].n());
}

Names WorldWar::ownersOf(const std::string& ucid) const { return textsOf(cities_[ucid]["ownerList3"]); }

void WorldWar::give(const std::string& ucid, const Names& owners) {
  add(cities_[ucid], {{"occupyTime3", world_.now()}, {"ownerList3", arr(owners)}});
}

Names WorldWar::heldBy(const std::string& uuid, const std::string& ubid) const {
  const auto isOurs = [&](const std::string& owner) {
    return owner == uuid || (!ubid.empty() && world_.brotherhoods->ubidOf(owner) == ubid);
  };
  auto held = all();
  std::erase_if(held, [&](const auto& ucid) { return std::ranges::none_of(ownersOf(ucid), isOurs); });
  return held;
}

// A city with several holders shows one of them: the reader, or else a member of the reader's brotherhood, or
// else the first. The nation that holds the city is the same for all readers.
XSONObject WorldWar::holderOf(const std::string& ucid, const Account& reader) const {
  const auto owners = ownersOf(ucid);
  if (owners.empty()) return obj();
  const auto ubid = reader.ubid();
  const auto farness = [&](const std::string& owner) {
    if (owner == reader.uuid()) return 0;
    return !ubid.empty() && world_.brotherhoods->ubidOf(owner) == ubid ? 1 : 2;
  };
  auto info = world_.opponents.listed(std::ranges::min(owners, {}, farness));
  const auto first = world_.opponents.listed(owners.front()), badge = first["brotherhood"];
  info.SetField("brotherhoodNation", (badge.exists() ? badge["brotherhoodNation"] : first["nation"]).str());
  return info;
}

XSONObject WorldWar::shown(const Names& ucids, const Account& reader) const {
  auto some = obj();
  for (const auto& ucid : ucids) {
    if (!cities_.HasField(ucid)) continue;
    const auto city = cities_[ucid];
    auto record = obj();
    for (const char* name : {"pu2", "lv", "occupyTime3", "ownerList3", "battleScore"})
      record.SetField(name, city[name].clone());
    record.SetField("ownerInfo3", holderOf(ucid, reader));
    // Clients cannot open the page of a closed city, so its battles are not sent.
    for (const char* fights : {"battling", "battleHistory"})
      record.SetField(fights, isOpen(ucid) ? city[fights].clone() : arr());
    // Looked up now, as names and brotherhoods may have changed since the battle.
    for (auto [uuid, entry] : record["battleScore"]) entry.SetField("data", fighter(uuid));
    for (auto [none, march] : record["battling"]) march.SetField("data", fighter(march["uuid"].str()));
    some.SetField(ucid, record);
  }
  return some;
}

int64_t WorldWar::worthOf(const std::string& ucid) const {
  const auto war = world_.settings["worldWarSettings"];
  return world_.settings["worldDominationControl"]["st" + std::to_string(cityById(ucid)->star)].n() +
         (war["specialCityList"].HasField(ucid) ? war["specialCityScore"].n() : 0);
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

bool WorldWar::isOpen(const std::string& ucid) const {
  const auto opens = cities_[ucid]["pu2"].n();
  return opens <= world_.now() && world_.now() <= opens + windowOf(ucid);
}

void WorldWar::scheduleWindow(const std::string& ucid) {
  removeUnfitOwners(ucid);
  const auto opens = cities_[ucid]["pu2"].n(), lasts = windowOf(ucid);
  for (int k = 0; k < raidsAWindow; ++k)
    if (const auto time = opens + lasts * k / raidsAWindow; time > world_.now())
      world_.schedule.at(time, [this, ucid, k] { raid(ucid, k); });
  // Armies sent at the last moment still fight. A window that ended while the server was off is closed now,
  // so that its letters are new.
  world_.schedule.at(std::max(opens + lasts + march_ + 1, world_.now()), [this, ucid] { closeWindow(ucid); });
}

// A computer player attacks the city. If a human player holds it, the attacker has similar honour and comes
// only twice a window, and not at all when the player has been away for a day.
void WorldWar::raid(const std::string& ucid, int number) {
  const auto owners = ownersOf(ucid);
  engine::Random chance(world_.options.seed ^ uint64_t(world_.now()));
  const auto people = rivalsFor(ucid);
  auto raider = people[size_t(chance.whole(0, int64_t(people.size())))];
  const auto lastSeen = [](const Account& account) { return account.info()["lastServerTime"].n(); };
  const Account* person = nullptr;  // the human holder who has played last
  for (const auto& owner : owners)
    if (const auto* account = world_.accounts.byId(owner);
        account && (!person || lastSeen(*account) > lastSeen(*person)))
      person = account;
  if (person) {
    if (number % 3 != 0 || lastSeen(*person) < world_.now() - dayMs) return;
    raider = similarPlayer(*person);
  }
  if (!isOneOf(owners, raider)) send(ucid, raider, world_.opponents.record(raider)["units"], 0);
}

std::string WorldWar::similarPlayer(const Account& holder) const {
  constexpr size_t choice = 8;
  const auto honour = holder.battles()["gloryMedals"].n();
  Points near;
  for (const auto& id : world_.opponents.computers())
    if (world_.brotherhoods->ubidOf(id) != holder.ubid())
      near.emplace_back(id, -std::abs(world_.opponents.gloryMedals(id) - honour));
  return bestFirst(std::move(near))[size_t(world_.chance(holder).whole(0, choice))].first;
}

void WorldWar::send(const std::string& ucid, const std::string& uuid, const XSONObject& units,
                    int64_t illusions) {
  cities_[ucid]["battling"].Add(obj({{"uuid", uuid},
                                     {"units", counted(units)},
                                     {"illusions", illusions},
                                     {"arrives", world_.now() + march_}}));
  world_.schedule.in(march_, [this, ucid] { fight(ucid); });
}

XSONObject WorldWar::fighter(const std::string& uuid) const {
  auto shown = world_.opponents.listed(uuid);
  const auto info = world_.opponents.info(uuid);
  shown.SetField("palaceLv", info.exists() ? info["palaceLv"].n() : 0);
  return shown;
}

void WorldWar::deploy(Account& account, const std::string& ucid, const XSONObject& units, int64_t illusions) {
  if (!cities_.HasField(ucid) || account.ubid().empty() || !isOpen(ucid)) throw Refused("notAllowed");
  if (illusions < 0 || illusions > mostIllusions) throw Refused("invalidData");
  auto army = counted(account.player()["units"]);
  int64_t men = 0;
  for (const auto& [type, unit] : army) {
    unit["own"].SetNumber(units[type].exists() ? units[type]["own"].n() : 0);
    men += unit["own"].n();
  }
  if (men == 0) throw Refused("notEnough");
  checkArmySize(army, account.info()["maxPopulation"].n());
  const auto uuid = account.uuid();
  if (!isOneOf(ownersOf(ucid), uuid)) return send(ucid, uuid, army, illusions);
  // The holder's army at home defends the city anyway, and soldiers sent there never come back: so each of
  // them counts for one more.
  for (const auto& [type, unit] : army) unit["own"].SetNumber(unit["own"].n() * (2 + illusions));
  auto guards = cities_[ucid]["guards"];
  guards.AddField(uuid, obj());
  mergeArmy(guards[uuid], army, 1);
}

XSONObject WorldWar::attackerOf(const XSONObject& march) const {
  const auto uuid = march["uuid"].str();
  auto attacker = world_.opponents.record(uuid);
  const auto council = councilSeatBonus(world_.council->current(), world_.brotherhoods->ubidOf(uuid));
  for (const auto& type : unitTypes) {
    auto unit = attacker["units"][type];
    unit["own"].SetNumber(march["units"][type]["own"].n() * (1 + march["illusions"].n()));
    unit["atk"].SetNumber(rounded(float(unit["atk"].n()) * (1 + float(council) / 10'000)));
  }
  return attacker;
}

// A holder defends a city with the army at home and the soldiers sent there. A garrison defends a city that
// has no holder, or whose holder's account is lost.
XSONObject WorldWar::defenderOf(const std::string& ucid, const std::string& holder) const {
  auto defender = world_.opponents.record(holder);
  if (!defender.exists())
    return obj({{"playerInfo", obj({{"username", cityById(ucid)->name},
                                    {"nation", cityById(ucid)->nation},
                                    {"palaceLv", 2 * cityById(ucid)->star}})},
                {"strategies", obj()},
                {"buff", obj()},
                {"units", world_.settings["worldWarSettings"][starOf(ucid) + "Defense"]["units"].clone()}});
  if (const auto guards = cities_[ucid]["guards"]; guards.HasField(holder))
    for (const auto& [type, unit] : guards[holder]["units"])
      defender["units"][type]["own"].IncNumber(unit["own"].n());
  return defender;
}

void WorldWar::score(const std::string& ucid, const std::string& uuid, int64_t points, bool won) {
  auto scores = cities_[ucid]["battleScore"];
  scores.AddField(uuid, obj({{"score", 0}, {"won", false}}));
  scores[uuid]["score"].IncNumber(points);
  if (won) scores[uuid]["won"].SetBool(true);
}

void WorldWar::fight(const std::string& ucid) {
  const auto city = cities_[ucid];
  auto waiting = city["battling"];
  if (waiting.Count() == 0) return;
  const auto march = waiting[0];
  waiting.RemoveAt(0);
  const auto uuid = march["uuid"].str();
  const auto* account = world_.accounts.byId(uuid);
  auto chance =
      account ? world_.chance(*account) : engine::Random(world_.options.seed ^ uint64_t(world_.now()));
  // Holders who have sent soldiers are attacked first.
  const auto guards = city["guards"].keys();
  const auto met = guards.empty() ? ownersOf(ucid) : guards;
  const auto holder = met.empty() ? "" : met[size_t(chance.whole(0, int64_t(met.size())))];
  const auto attacker = attackerOf(march), defender = defenderOf(ucid, holder);
  Battle battle({.attacker = attacker,
                 .defender = defender,
                 .gameSettings = world_.settings,
                 .mode = "expedition",
                 .now = world_.now(),
                 .bonuses = bonusesOf(world_, attacker)},
                chance);
  battle.runBattleRounds();

  const bool held = battle.stars() == 0;
  score(ucid, uuid, battle.defender().lostValue(), !held);
  if (!holder.empty()) score(ucid, holder, held ? battle.attacker().lostValue() : 0, held);
  auto history = city["battleHistory"];
  history.Add(obj({{"stars", battle.stars()},
                   {"validTimestamp", world_.now()},
                   {"attackerPlayerInfo", fighter(uuid)},
                   {"defenderPlayerInfo", holder.empty() ? defender["playerInfo"].clone() : fighter(holder)},
                   {"attackerUnits", march["units"].clone()},
                   {"defenderUnits", counted(defender["units"])}}));
  keepLast(history, historyKept);
}

// Sends a reward to the other members of the winner's brotherhood.
void WorldWar::rewardBrotherhood(const Account& winner, const std::string& ucid) {
  for (auto* member : world_.brotherhoods->people(world_.brotherhoods->of(winner.ubid())))
    if (member != &winner)
      world_.mail(*member, obj({{"msgType", "BroCityRewards"},
                                {"ucid", ucid},
                                {"winnerName", winner.username()},
                                {"content", cityById(ucid)->name},
                                {"rewards", obj({{"money", 1000 * cityById(ucid)->star}})}}));
}

void WorldWar::reward(const std::string& ucid, const std::string& uuid, int64_t points, bool holds) {
  auto* account = world_.accounts.byId(uuid);
  if (!account) return;
  const auto won = cityRewards(world_.settings["worldWarSettings"], account->info()["palaceLv"].n(), points);
  world_.mail(*account, obj({{"msgType", holds ? "CityOccupied" : "CityRankRewards"},
                             {"ucid", ucid},
                             {"content", cityById(ucid)->name},
                             {"rewards", obj({{"money", won.money},
                                              {"material", won.material},
                                              {"timeSand", won.timeSand},
                                              {"civilizationRes", won.civilizationRes},
                                              {"chest", won.chests},
                                              {"gem", holds ? 5 * cityById(ucid)->star : 0}})}}));
}

// The players with the highest scores among those who have won a battle there hold the city. Places that are
// left stay with holders whom nobody has attacked.
void WorldWar::closeWindow(const std::string& ucid) {
  const auto city = cities_[ucid], scores = city["battleScore"];
  const auto war = world_.settings["worldWarSettings"];
  const auto most =
      size_t(war[war["specialCityList"].HasField(ucid) ? "specialMaxOwner" : starOf(ucid) + "MaxOwner"].n());
  const auto before = ownersOf(ucid);
  Names owners;
  Points points;
  for (const auto& [uuid, entry] : scores) points.emplace_back(uuid, entry["score"].n());
  for (const auto& [uuid, score] : bestFirst(std::move(points))) {
    const bool holds = owners.size() < most && scores[uuid]["won"].b() && mayHold(ucid, uuid);
    if (holds) owners.push_back(uuid);
    reward(ucid, uuid, score, holds);
    if (const auto* winner = world_.accounts.byId(uuid); winner && holds && !isOneOf(before, uuid))
      rewardBrotherhood(*winner, ucid);
  }
  for (const auto& uuid : before)
    if (owners.size() < most && !scores.HasField(uuid)) owners.push_back(uuid);
  give(ucid, owners);
  auto opens = city["pu2"].n() + day_;
  while (opens + windowOf(ucid) <= world_.now()) opens += day_;
  add(cities_[ucid], {{"battleScore", obj()}, {"battling", arr()}, {"guards", obj()}, {"pu2", opens}});
  scheduleWindow(ucid);
}

}  // namespace game::server
