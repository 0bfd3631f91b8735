#include "server/arenas.h"

#include "server/battles.h"
#include "server/brotherhoods.h"
#include "server/commands.h"
#include "server/field_army.h"
#include "server/world.h"
#include "server/world/new_arenas.h"

namespace game::server {
namespace {

constexpr const char* file = "arenas.json";
constexpr int64_t second = 1000, minute = 60 * second, hour = 60 * minute;
constexpr int64_t fightFor = 20 * second, weaponEvery = 8 * hour;
constexpr int64_t mostUnits = 10'000'000;

struct MarchKey {
  std::string uaid, city, uuid, umid;
};
MarchKey parted(const std::string& key, const std::string& uuid) {
  MarchKey parts;
  std::string* const fields[] = {&parts.uaid, &parts.city, &parts.uuid, &parts.umid};
  size_t begin = 0;
  for (auto* field : fields) {
    const auto end = std::min(key.find(':', begin), key.size());
    *field = key.substr(std::min(begin, key.size()), end - std::min(begin, end));
    begin = end + 1;
  }
  if (parts.uuid != uuid) throw Refused("notAllowed");
  return parts;
}

}  // namespace

Arenas::Arenas(World& world) : world_(world), arenas_(world.store.read(file)) {
  if (!arenas_.exists()) create();
  world.store.put(file, arenas_);
  expectMarches();
  world.schedule.every(minute, [this] { payOwners(); });
}

void Arenas::create() {
  arenas_ = obj();
  const auto brotherhoods = world_.brotherhoods->all(), locations = world_.settings["RTSLocations"];
  const auto people = world_.opponents.computers();
  for (const auto& room :
       arenaRooms(Brotherhoods::badge(brotherhoods[0]), Brotherhoods::badge(brotherhoods[1]))) {
    const auto uaid = room["uaid"].str();
    arenas_.SetField(uaid, newArena(room, locations));
    // Computer players hold every other place with a small garrison.
    for (int k = 2; k < 12; k += 2) {
      const auto& holder = people[size_t(k * 9 + arenas_.Count()) % people.size()];
      join(holder, uaid);
      enter(uaid, holder, locations.keyAt(k),
            obj({{"Spearman", obj({{"own", 20 * k}, {"unitPhase", 2}, {"unitType", "heavyInfantry"}})}}));
    }
  }
}

XSONObject Arenas::room(const std::string& uaid) const {
  const auto found = arenas_[uaid];
  if (!found.exists()) throw Refused("unknownArena");
  return found;
}

XSONObject Arenas::member(const std::string& uaid, const std::string& uuid) const {
  const auto section = room(uaid)["players"][uuid];
  if (!section.exists()) throw Refused("notInArena");
  return section;
}

void Arenas::cityChanged(const std::string& uaid, const std::string& city,
                         std::initializer_list<XSONObject> news) {
  journal_.changed(uaid + ":" + city, arenas_[uaid]["cities"][city], "version", news);
  world_.store.changed(file);
  if (!push) return;
  for (const auto& uuid : arenas_[uaid]["players"].keys())
    push(uaid, uuid, obj({{"target", "Arena"}, {"cmd", "CityPull"}, {"cityKey", city}}));
}

void Arenas::playerChanged(const std::string& uaid, const std::string& uuid,
                           std::initializer_list<XSONObject> news) {
  journal_.changed(uaid + ":" + uuid, arenas_[uaid]["players"][uuid], "privateVersion", news);
  world_.store.changed(file);
  if (push) push(uaid, uuid, obj({{"target", "Player"}, {"cmd", "Pull"}}));
}

XSONObject Arenas::rooms() const {
  auto list = arr();
  for (const auto& [uaid, arena] : arenas_) list.Add(arena["room"].clone());
  return list;
}

XSONObject Arenas::joinedBy(const std::string& uuid) const {
  auto joined = obj();
  for (const auto& [uaid, arena] : arenas_)
    if (arena["players"].HasField(uuid)) joined.SetField(uaid, 1);
  return joined;
}

XSONObject Arenas::seenBy(const std::string& uuid, const std::string& uaid) const {
  const auto arena = room(uaid);
  return obj({{"ctl", arena["ctl"].clone()},
              {"cities", arena["cities"].clone()},
              {"player", member(uaid, uuid).clone()},
              {"nationVersion", 1}});
}

void Arenas::join(const std::string& uuid, const std::string& uaid) {
  const auto arena = room(uaid);
  auto players = arena["players"];
  if (players.HasField(uuid)) return;
  if (players.Count() >= arena["room"]["maxCount"].n(1'000'000)) throw Refused("arenaFull");
  players.SetField(uuid, newArenaPlayer(world_.settings["RTSLocations"]));
  arena["room"]["playerCount"].SetNumber(players.Count());
  world_.store.changed(file);
}

std::string Arenas::rematch(const std::string& uuid, const std::string& from, const std::string& wanted) {
  const auto type = room(from)["ctl"]["arenaType"].str();
  member(from, uuid);
  std::string found;
  for (const auto& [uaid, arena] : arenas_)
    if (uaid != from && arena["ctl"]["arenaType"].str() == type &&
        (wanted.empty() || arena["players"].HasField(wanted)))
      found = uaid;
  if (found.empty()) throw Refused(wanted.empty() ? "arenaFull" : "searchUUIDNotInArena");
  join(uuid, found);
  for (const auto& [city, record] : arenas_[from]["cities"])
    if (record["ownerID"].str() == uuid) take(from, "", city);
  arenas_[from]["players"].RemoveField(uuid);
  arenas_[from]["room"]["playerCount"].SetNumber(arenas_[from]["players"].Count());
  return found;
}

XSONObject Arenas::deploy(Account& account, const XSONObject& order) {
  const auto uaid = order["uaid"].str(), from = order["sourceCity"].str(), to = order["targetCity"].str(),
             uuid = account.uuid();
  const auto section = member(uaid, uuid), army = order["units"], target = room(uaid)["cities"][to];
  const bool fromCamp = from == "camp";
  if (!target.exists()) throw Refused("invalidData");
  int64_t slowest = std::numeric_limits<int64_t>::max();
  for (const auto& [name, unit] : army) {
    unitTypeOf(name);
    const auto own = unit["own"].n();
    if (own < 1 || own > mostUnits ||
        (!fromCamp && section["cities"][from]["deployData"]["units"][name]["own"].n() < own))
      throw Refused("notEnough");
    slowest = std::min(slowest, world_.settings["marchSpeed"][name].n(30));
  }
  const auto now = world_.now();
  auto march = obj({{"umid", engine::guid()},
                    {"uaid", uaid},
                    {"ucid", order["ucid"].str("")},
                    {"username", account.username()},
                    {"nation", account.nation()},
                    {"vipPoints", account.info()["vip"]["currentPoints"].n()},
                    {"sourceCity", from},
                    {"targetCity", to},
                    {"startTime", now},
                    {"channelMarchEnd", now},
                    {"units", army.clone()}});
  if (fromCamp) {
    if (const auto owner = target["ownerID"].str(); !owner.empty() && owner != uuid)
      throw Refused("notAllowed");
    enter(uaid, uuid, to, army);
    return march;
  }
  const auto places = world_.settings["RTSLocations"];
  const auto distance =
      std::hypot(places[from]["x"].n() - places[to]["x"].n(), places[from]["y"].n() - places[to]["y"].n());
  // The client knows the player's own march speed; half the plain time is the best that it can be.
  const auto plain =
      int64_t(distance * 100 / double(slowest) * second) / std::max(1, world_.options.shortTimes);
  march.SetField("channelMarchEnd",
                 std::clamp(order["originalMarchEnd"].n(now + plain), now + plain / 2, now + plain));
  mergeArmy(section["cities"][from]["deployData"], army, -1);
  section["cities"][to]["marchData"].SetField(march["umid"].str(), march.clone());
  target["recentMarches"].SetField(march["umid"].str(), march.clone());
  playerChanged(uaid, uuid);
  cityChanged(uaid, to);
  world_.schedule.at(march["channelMarchEnd"].n(),
                     [=, this, umid = march["umid"].str()] { arrive(uaid, uuid, to, umid); });
  return march;
}

void Arenas::expectMarches() {
  for (const auto& [uaid, arena] : arenas_) {
    for (auto [key, city] : arena["cities"]) city.SetField("battleKeys", obj());  // begun anew
    for (const auto& [uuid, section] : arena["players"])
      for (const auto& [city, record] : section["cities"])
        for (const auto& [umid, march] : record["marchData"])
          world_.schedule.at(march["channelMarchEnd"].n(), [=, this] { arrive(uaid, uuid, city, umid); });
  }
}

void Arenas::arrive(const std::string& uaid, const std::string& uuid, const std::string& city,
                    const std::string& umid) {
  const auto march = arenas_[uaid]["players"][uuid]["cities"][city]["marchData"][umid];
  // Gone for a recalled one, and for one that was hurried and is here already.
  if (!march.exists() || march["channelMarchEnd"].n() > world_.now()) return;
  const auto place = arenas_[uaid]["cities"][city];
  const auto owner = place["ownerID"].str();
  if (owner.empty() || owner == uuid) {
    const auto army = march["units"].clone();
    endMarch(uaid, uuid, city, umid);
    enter(uaid, uuid, city, army);
  } else if (place["battleKeys"].Count() > 0) {
    world_.schedule.in(fightFor, [=, this] { arrive(uaid, uuid, city, umid); });  // one battle at a time
  } else {
    fight(uaid, uuid, city, umid);
  }
}

void Arenas::endMarch(const std::string& uaid, const std::string& uuid, const std::string& city,
                      const std::string& umid) {
  arenas_[uaid]["players"][uuid]["cities"][city]["marchData"].RemoveField(umid);
  arenas_[uaid]["cities"][city]["recentMarches"].RemoveField(umid);
  playerChanged(uaid, uuid, {notice("marchEnd", uaid, obj({{"targetCity", city}}))});
}

void Arenas::enter(const std::string& uaid, const std::string& uuid, const std::string& city,
                   const XSONObject& army) {
  const auto place = arenas_[uaid]["cities"][city];
  mergeArmy(arenas_[uaid]["players"][uuid]["cities"][city]["deployData"], army, +1);
  place["deployTotal"].IncNumber(1);
  playerChanged(uaid, uuid);
  if (place["ownerID"].str().empty() && place["cityType"].str() != "rally") {
    take(uaid, uuid, city);
  } else {
    cityChanged(uaid, city);
  }
}

void Arenas::take(const std::string& uaid, const std::string& uuid, const std::string& city) {
  const auto arena = arenas_[uaid], place = arena["cities"][city];
  const auto before = place["ownerID"].str();
  const auto info = uuid.empty() ? obj({{"username", ""}, {"nation", ""}}) : world_.opponents.info(uuid);
  add(place, {{"ownerID", uuid},
              {"ownerInfo", obj({{"uuid", uuid},
                                 {"username", info["username"].str()},
                                 {"nation", info["nation"].str()},
                                 {"ubid", uuid.empty() ? "" : world_.brotherhoods->ubidOf(uuid)},
                                 {"occupiedSince", world_.now()}})}});
  // Some places strengthen their owner everywhere.
  const auto kind = place["buffType"].str();
  for (const auto& [who, sign] : {std::pair{before, -1}, {uuid, +1}})
    if (const auto section = arena["players"][who]; section.exists() && section[kind + "Buff"].exists()) {
      section[kind + "Buff"].IncNumber(sign * place["buffNr"].n());
      playerChanged(uaid, who);
    }
  cityChanged(
      uaid, city,
      {notice("cityNewOwner", uaid,
              obj({{"cityKey", city}, {"playerData", obj({{"username", info["username"].str()}})}}))});
}

void Arenas::fight(const std::string& uaid, const std::string& uuid, const std::string& city,
                   const std::string& umid) {
  const auto owner = arenas_[uaid]["cities"][city]["ownerID"].str(), key = uuid + ":" + owner;
  arenas_[uaid]["cities"][city]["battleKeys"].SetField(
      key, obj({{"p1", world_.opponents.listed(uuid)}, {"p2", world_.opponents.listed(owner)}}));
  cityChanged(uaid, city,
              {notice("newBattleStarted", uaid,
                      obj({{"cityKey", city},
                           {"unionKey", key},
                           {"info", arenas_[uaid]["cities"][city]["battleKeys"][key].clone()}}))});
  world_.schedule.in(fightFor, [=, this] { settle(uaid, uuid, city, umid, owner); });
}

void Arenas::settle(const std::string& uaid, const std::string& uuid, const std::string& city,
                    const std::string& umid, const std::string& owner) {
  const auto arena = arenas_[uaid], place = arena["cities"][city];
  const auto key = uuid + ":" + owner;
  place["battleKeys"].RemoveField(key);
  if (!arena["players"].HasField(uuid)) return cityChanged(uaid, city);  // he has left
  const auto army = arena["players"][uuid]["cities"][city]["marchData"][umid]["units"].clone();
  endMarch(uaid, uuid, city, umid);
  auto garrison = arena["players"][owner]["cities"][city]["deployData"];
  const auto defending = garrison["units"].exists() ? garrison["units"].clone() : obj();
  engine::Random chance(world_.options.seed ^ uint64_t(world_.now()));
  auto report = server::fight(world_,
                              {.mode = "arena",
                               .attacker = fighterWith(world_, uuid, army),
                               .defender = fighterWith(world_, owner, defending),
                               .stakes = {.oppID = owner}},
                              chance);
  const bool won = report["stars"].n() > 0 || defending.Count() == 0;

  auto attackersLost = obj(), defendersLost = obj();
  const auto attackers = survivors(army, report["unitsLost"], attackersLost),
             defenders = survivors(defending, report["defenderUnitsLost"], defendersLost);
  add(report, {{"attackerUnits", army.clone()},
               {"defenderUnits", defending.clone()},
               {"unitsLost", attackersLost},
               {"defenderUnitsLost", defendersLost},
               {"handled", true}});
  for (const auto& id : {uuid, owner})
    if (auto* account = world_.accounts.byId(id)) {
      Opponents::append(account->battles()["arenaReports"], report);
      world_.accounts.changed(*account);
    }
  auto scores = arena["scores"];
  scores.AddField(uuid, filled({"damageScore", "damageValue", "occupyScore"}, 0));
  scores[uuid]["damageValue"].IncNumber(report["defenderWarValue"].n());
  scores[uuid]["damageScore"].IncNumber(report["defenderWarValue"].n() / 100);
  if (won) scores[uuid]["occupyScore"].IncNumber(place["points"].n());

  const auto told = [&](const char* type, const XSONObject& members) {
    auto all = obj({{"cityKey", city}, {"unionKey", key}});
    add(all, members);
    return notice(type, uaid, all);
  };
  cityChanged(uaid, city,
              {told("battleUpdate", obj({{"attackerUUID", uuid},
                                         {"defenderUUID", owner},
                                         {"attackerUnitsSnapshot", attackers},
                                         {"defenderUnitsSnapshot", defenders}})),
               told("arenaBattleEnded", obj())});
  if (garrison.exists()) {
    garrison.RemoveField("units");
    if (!won && defenders.Count() > 0) garrison.SetField("units", defenders);
    playerChanged(uaid, owner);
  }
  if (!won) return;
  take(uaid, uuid, city);
  enter(uaid, uuid, city, attackers);
}

void Arenas::hurry(const std::string& marchKey, int64_t milliseconds, const std::string& uuid) {
  const auto key = parted(marchKey, uuid);
  auto end = member(key.uaid, uuid)["cities"][key.city]["marchData"][key.umid]["channelMarchEnd"];
  if (milliseconds < 0) throw Refused("invalidData");
  end.SetNumber(std::max(world_.now(), end.n() - milliseconds));
  playerChanged(key.uaid, uuid);
  world_.schedule.at(end.n(), [=, this] { arrive(key.uaid, uuid, key.city, key.umid); });
}

XSONObject Arenas::recall(const std::string& marchKey, const std::string& uuid) {
  const auto key = parted(marchKey, uuid);
  const auto cities = member(key.uaid, uuid)["cities"];
  auto marches = cities[key.city]["marchData"];
  const auto march = marches[key.umid].clone();
  if (march["channelMarchEnd"].n() <= world_.now()) throw Refused("notAllowed");
  marches.RemoveField(key.umid);
  arenas_[key.uaid]["cities"][key.city]["recentMarches"].RemoveField(key.umid);
  mergeArmy(cities[march["sourceCity"].str()]["deployData"], march["units"], +1);
  playerChanged(key.uaid, uuid);
  cityChanged(key.uaid, key.city);
  return march;
}

XSONObject Arenas::drawWeapon(Account& account, const std::string& uaid, const std::string& city) {
  auto next = member(uaid, account.uuid())["cities"][city]["weaponAvailableUntil"];
  if (next.n() > world_.now() || room(uaid)["cities"][city]["ownerID"].str() != account.uuid())
    throw Refused("notAllowed");
  auto chance = world_.chance(account);
  const auto& weapon =
      mapItems[size_t(chance.whole(5, int64_t(mapItems.size())))];  // the first five hurry marches
  world_.mail(account, obj({{"hide", true},
                            {"syncKey", engine::guid()},
                            {"reduceData", obj({{"rtsItems", obj({{weapon, -1}})}})}}));
  next.SetNumber(world_.now() + weaponEvery);
  playerChanged(uaid, account.uuid());
  return obj({{"uaid", uaid}, {"cityKey", city}, {"weapon", weapon}, {"weaponAvailableUntil", next.n()}});
}

void Arenas::strike(Account& account, const std::string& uaid, const std::string& city,
                    const std::string& weapon) {
  member(uaid, account.uuid());
  const auto place = room(uaid)["cities"][city], damage = world_.settings["RTSControl"][weapon]["damage"];
  const auto own = account.info()["rts"]["items"][weapon]["own"], owner = place["ownerID"];
  if (!damage.exists() || own.n() < 1 || owner.str().empty()) throw Refused("notAllowed");
  const auto garrison = arenas_[uaid]["players"][owner.str()]["cities"][city]["deployData"];
  if (garrison.exists() && garrison["units"].exists())
    for (const auto& name : garrison["units"].keys())
      garrison["units"][name]["own"].SetNumber(garrison["units"][name]["own"].n() * 100 /
                                               (100 + damage.n() / 10));
  playerChanged(uaid, owner.str());
  cityChanged(uaid, city,
              {notice("specialWeaponActivated", uaid,
                      obj({{"cityKey", city}, {"weaponData", obj({{"weaponID", weapon}})}}))});
}

void Arenas::payOwners() {
  constexpr std::string_view paid[] = {"money", "material", "civilizationRes", "gem"};
  const auto base = world_.settings["RTSControl"]["resBuffBase"].n();
  for (const auto& [uaid, arena] : arenas_)
    for (const auto& [key, city] : arena["cities"]) {
      const auto owner = city["ownerID"].str(), kind = city["buffType"].str();
      const auto amount = city["resLeft"].n() / base;
      if (amount > 0 && world_.accounts.byId(owner) &&
          std::find(std::begin(paid), std::end(paid), kind) != std::end(paid))
        playerChanged(uaid, owner, {income(kind, amount)});
    }
}

XSONObject Arenas::pull(const std::string& uuid, const XSONObject& known) const {
  const auto uaid = known["uaid"].str();
  const auto arena = room(uaid);
  auto answer = obj({{"syncUAID", uaid}});
  const auto tell = [](XSONObject into, std::string_view name, const XSONObject& news) {
    if (news.exists()) into.SetField(name, news);
  };
  tell(answer, "arenaData", journal_.missing(uaid, arena["ctl"], "version", known["arenaVersion"].n(0)));
  if (known["playerPrivateVersion"].exists())
    tell(answer, "playerPrivateData",
         journal_.missing(uaid + ":" + uuid, member(uaid, uuid), "privateVersion",
                          known["playerPrivateVersion"].n()));
  if (const auto versions = known["cityVersions"]; versions.exists()) {
    auto cities = obj();
    for (const auto& [name, version] : versions) {
      // "uaid:city:Version"
      const auto begin = name.find(':') + 1, end = name.rfind(':');
      const auto city = begin < end ? name.substr(begin, end - begin) : std::string();
      if (arena["cities"].HasField(city))
        tell(cities, city,
             journal_.missing(uaid + ":" + city, arena["cities"][city], "version", version.n()));
    }
    if (cities.Count() > 0) answer.SetField("citiesData", cities);
  }
  return answer;
}

XSONObject Arenas::ranks(const std::string& uaid) const {
  const Names parts = {"score", "damageScore", "damageValue", "occupyScore"};
  std::map<std::string, XSONObject> players, brotherhoods, nations;
  const auto arena = room(uaid);
  for (const auto& [uuid, score] : arena["scores"]) {
    const auto total = score["damageScore"].n() + score["occupyScore"].n();
    const auto count = [&](std::map<std::string, XSONObject>& list, const std::string& id, auto name) {
      if (!list.contains(id)) {
        list[id] = name();
        fill(list[id], parts, 0);
      }
      list[id]["score"].IncNumber(total);
      for (const auto& [part, number] : score) list[id][part].IncNumber(number.n());
    };
    const auto info = world_.opponents.info(uuid);
    count(players, uuid, [&, uuid = uuid] {
      auto row = world_.opponents.listed(uuid);
      row.SetField("vipPoints", info["vip"].exists() ? info["vip"]["currentPoints"].n() : 0);
      return row;
    });
    if (const auto badge = world_.brotherhoods->badgeOf(uuid); badge.exists())
      count(brotherhoods, badge["brotherhoodName"].str(), [&] { return badge.clone(); });
    count(nations, info["nation"].str(), [&] { return obj({{"id", info["nation"].str()}}); });
  }
  const auto sorted = [](const std::map<std::string, XSONObject>& list) {
    Points points;
    for (const auto& [id, row] : list) points.emplace_back(id, row["score"].n());
    auto rows = arr();
    for (const auto& [id, score] : bestFirst(std::move(points))) rows.Add(list.at(id));
    return rows;
  };
  return obj({{"Player", sorted(players)},
              {"Bro", sorted(brotherhoods)},
              {"Nation", sorted(nations)},
              {"arenaType", arena["ctl"]["arenaType"].str()},
              {"winnerType", "Player"}});
}

}  // namespace game::server
