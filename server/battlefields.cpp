#include "server/battlefields.h"

#include "data/durations.h"
#include "server/brotherhoods.h"
#include "server/commands.h"
#include "server/field_army.h"
#include "server/map_weapons.h"
#include "server/thrones.h"
#include "server/world.h"
#include "server/world/new_battlefields.h"

namespace game::server {
namespace {

constexpr const char* file = "arenas.json";
constexpr const char* crownPlace = "c06";  // who holds it for a day takes the throne
constexpr int64_t holdFor = dayMs, lockedFor = dayMs;

// The total that a player's section keeps of what places have brought him.
std::string totalOf(const std::string& resource) {
  return (resource == "civilizationRes" ? "civRes" : resource) + "Total";
}

}  // namespace

Battlefields::Battlefields(World& world) : world_(world), battlefields_(world.store.read(file)) {
  if (!battlefields_.exists()) create();
  world.store.put(file, battlefields_);
  world.schedule.every(minuteMs, [this] { payOwners(); });
}

void Battlefields::create() {
  battlefields_ = obj();
  const auto brotherhoods = world_.brotherhoods->all(), locations = world_.settings["RTSLocations"];
  const auto people = world_.opponents.computers();
  for (const auto& room :
       battlefieldRooms(Brotherhoods::badge(brotherhoods[0]), Brotherhoods::badge(brotherhoods[1]))) {
    const auto uaid = room["uaid"].str();
    battlefields_.SetField(uaid, newBattlefield(room, locations));
    // Computer players hold every other place with a small garrison.
    for (int k = 2; k < 12; k += 2) {
      const auto& holder = people[size_t(k * 9 + battlefields_.Count()) % people.size()];
      join(holder, uaid);
      enter(uaid, holder, locations.keyAt(k),
            obj({{"Spearman",
                  obj({{"own", 20 * k}, {"unitPhase", 2}, {"unitType", "heavyInfantry"}, {"star", 1}})}}));
    }
    for (int k = 0; k < 20; ++k)  // who fought here before
      battlefields_[uaid]["scores"].SetField(people[size_t(k * 5 + battlefields_.Count()) % people.size()],
                                             obj({{"damageScore", 30 * (20 - k)},
                                                  {"damageValue", 3000 * (20 - k)},
                                                  {"occupyScore", 10 * (20 - k)}}));
  }
}

XSONObject Battlefields::room(const std::string& uaid) const {
  const auto found = battlefields_[uaid];
  if (!found.exists()) throw Refused("unknownArena");
  return found;
}

XSONObject Battlefields::member(const std::string& uaid, const std::string& uuid) const {
  const auto section = room(uaid)["players"][uuid];
  if (!section.exists()) throw Refused("notInArena");
  return section;
}

void Battlefields::cityChanged(const std::string& uaid, const std::string& city,
                               std::initializer_list<XSONObject> news) {
  const auto place = battlefields_[uaid]["cities"][city];
  place["deployTotal"].SetNumber(armiesIn(uaid, city));
  journal_.changed(uaid + ":" + city, place, "version", news);
  world_.store.changed(file);
  if (!push) return;
  for (const auto& uuid : battlefields_[uaid]["players"].keys())
    push(uaid, uuid, obj({{"target", "Arena"}, {"cmd", "CityPull"}, {"cityKey", city}}));
}

void Battlefields::playerChanged(const std::string& uaid, const std::string& uuid,
                                 std::initializer_list<XSONObject> news) {
  journal_.changed(uaid + ":" + uuid, battlefields_[uaid]["players"][uuid], "privateVersion", news);
  world_.store.changed(file);
  if (push) push(uaid, uuid, obj({{"target", "Player"}, {"cmd", "Pull"}}));
  const auto ubid = world_.brotherhoods->ubidOf(uuid);
  if (ubid.empty()) return;
  battlefields_[uaid].AddField("broVersions", obj());
  auto versions = battlefields_[uaid]["broVersions"];
  versions.AddField(ubid, 1);
  versions[ubid].IncNumber(1);
  if (push)
    for (const auto* member : world_.brotherhoods->people(world_.brotherhoods->of(ubid)))
      push(uaid, member->uuid(), obj({{"target", "Broterhood"}, {"cmd", "Pull"}}));
}

int64_t Battlefields::armiesIn(const std::string& uaid, const std::string& city) const {
  int64_t armies = 0;
  for (const auto& [uuid, section] : battlefields_[uaid]["players"])
    armies += section["cities"][city]["deployData"]["units"].exists();
  return armies;
}

XSONObject Battlefields::brotherhoodIn(const std::string& uaid, const std::string& ubid) const {
  constexpr int slots = 5;
  const auto brotherhood = world_.brotherhoods->of(ubid), players = battlefields_[uaid]["players"],
             versions = battlefields_[uaid]["broVersions"];
  auto cities = obj();
  for (const auto& [city, place] : world_.settings["RTSLocations"]) {
    auto deployed = obj(), marches = obj(), channels = obj();
    for (const auto& uuid : brotherhood["members"].keys()) {
      if (!players.HasField(uuid)) continue;
      const auto record = players[uuid]["cities"][city];
      if (record["deployData"].Count() > 0) deployed.SetField(uuid, record["deployData"].clone());
      add(marches, record["marchData"]);
    }
    // Its president keeps a way open to each castle, a new one every day.
    if (place["icon"].str() == "castle") {
      const auto today = world_.now() - world_.now() % dayMs;
      channels.SetField("way-" + city, obj({{"ownerName", brotherhood["president"].str()},
                                            {"startTime", today},
                                            {"duration", dayMs},
                                            {"slotLeft", std::max(0, slots - marches.Count())},
                                            {"slotTotal", slots}}));
    }
    cities.SetField(city,
                    obj({{"deployData", deployed}, {"marchData", marches}, {"marchChannels", channels}}));
  }
  return obj({{"version", versions.exists() ? versions[ubid].n(1) : 1}, {"cities", cities}});
}

XSONObject Battlefields::rooms() const {
  auto list = arr();
  for (const auto& [uaid, battlefield] : battlefields_) list.Add(battlefield["room"].clone());
  return list;
}

XSONObject Battlefields::joinedBy(const std::string& uuid) const {
  auto joined = obj();
  for (const auto& [uaid, battlefield] : battlefields_)
    if (battlefield["players"].HasField(uuid)) joined.SetField(uaid, 1);
  return joined;
}

XSONObject Battlefields::seenBy(const std::string& uuid, const std::string& uaid) const {
  const auto battlefield = room(uaid);
  auto seen = obj({{"ctl", battlefield["ctl"].clone()},
                   {"cities", battlefield["cities"].clone()},
                   {"player", member(uaid, uuid).clone()},
                   {"nationVersion", 1}});
  if (const auto ubid = world_.brotherhoods->ubidOf(uuid); !ubid.empty())
    seen.SetField("brotherhood", brotherhoodIn(uaid, ubid));
  return seen;
}

void Battlefields::join(const std::string& uuid, const std::string& uaid) {
  const auto battlefield = room(uaid);
  auto players = battlefield["players"];
  if (players.HasField(uuid)) return;
  if (players.Count() >= battlefield["room"]["maxCount"].n(1'000'000)) throw Refused("arenaFull");
  players.SetField(uuid, newBattlefieldPlayer(world_.settings["RTSLocations"]));
  battlefield["room"]["playerCount"].SetNumber(players.Count());
  world_.store.changed(file);
}

std::string Battlefields::rematch(const std::string& uuid, const std::string& from,
                                  const std::string& wanted) {
  const auto type = room(from)["ctl"]["arenaType"].str();
  member(from, uuid);
  std::string found;
  for (const auto& [uaid, battlefield] : battlefields_)
    if (uaid != from && battlefield["ctl"]["arenaType"].str() == type &&
        (wanted.empty() || battlefield["players"].HasField(wanted)))
      found = uaid;
  if (found.empty()) throw Refused(wanted.empty() ? "arenaFull" : "searchUUIDNotInArena");
  join(uuid, found);
  for (const auto& [city, record] : battlefields_[from]["cities"])
    if (record["ownerID"].str() == uuid) take(from, "", city);
  battlefields_[from]["players"].RemoveField(uuid);
  battlefields_[from]["room"]["playerCount"].SetNumber(battlefields_[from]["players"].Count());
  return found;
}

void Battlefields::enter(const std::string& uaid, const std::string& uuid, const std::string& city,
                         const XSONObject& army) {
  const auto place = battlefields_[uaid]["cities"][city];
  mergeArmy(battlefields_[uaid]["players"][uuid]["cities"][city]["deployData"], army, +1);
  playerChanged(uaid, uuid);
  if (place["ownerID"].str().empty() && place["cityType"].str() != "rally") {
    take(uaid, uuid, city);
  } else {
    cityChanged(uaid, city);
  }
}

void Battlefields::take(const std::string& uaid, const std::string& uuid, const std::string& city) {
  const auto battlefield = battlefields_[uaid], place = battlefield["cities"][city];
  const auto before = place["ownerID"].str();
  auto owner = obj({{"uuid", ""}, {"username", ""}, {"nation", ""}});
  add(owner, world_.opponents.profile(uuid));
  add(owner,
      {{"ubid", uuid.empty() ? "" : world_.brotherhoods->ubidOf(uuid)}, {"occupiedSince", world_.now()}});
  add(place, {{"ownerID", uuid}, {"ownerInfo", owner}});
  // Some places strengthen their owner everywhere.
  const auto kind = place["buffType"].str();
  for (const auto& [who, sign] : {std::pair{before, -1}, {uuid, +1}})
    if (const auto section = battlefield["players"][who];
        section.exists() && section[kind + "Buff"].exists()) {
      section[kind + "Buff"].IncNumber(sign * place["buffNr"].n());
      playerChanged(uaid, who);
    }
  if (kind == "weapon")
    for (const auto& [who, due] : {std::pair{before, int64_t(0)}, {uuid, world_.now() + weaponEvery}})
      if (const auto section = battlefield["players"][who]; section.exists()) {
        section["cities"][city]["weaponAvailableUntil"].SetNumber(due);
        playerChanged(uaid, who);
      }
  cityChanged(
      uaid, city,
      {notice("cityNewOwner", uaid,
              obj({{"cityKey", city}, {"playerData", obj({{"username", owner["username"].str()}})}}))});
}

void Battlefields::payOwners() {
  constexpr std::string_view paid[] = {"money", "material", "civilizationRes", "gem"};
  const auto base = world_.settings["RTSControl"]["resBuffBase"].n();
  for (const auto& [uaid, battlefield] : battlefields_) {
    contest(uaid);
    for (const auto& [key, city] : battlefield["cities"]) {
      const auto owner = city["ownerID"].str(), kind = city["buffType"].str();
      const auto amount = city["resLeft"].n() / base;
      if (amount < 1 || !world_.accounts.byId(owner) ||
          std::find(std::begin(paid), std::end(paid), kind) == std::end(paid))
        continue;
      battlefield["players"][owner][totalOf(kind)].IncNumber(amount);
      playerChanged(uaid, owner, {income(kind, amount)});
    }
  }
}

void Battlefields::contest(const std::string& uaid) {
  const auto battlefield = battlefields_[uaid], control = battlefield["ctl"],
             place = battlefield["cities"][crownPlace];
  const auto type = control["arenaType"].str(), owner = place["ownerID"].str();
  if ((type != "World" && type != "Nation") || world_.now() < control["winnerUnlockUntil"].n()) return;
  const auto since = place["ownerInfo"]["occupiedSince"].n();
  const bool isHeld = !owner.empty(), wins = isHeld && world_.now() >= since + holdFor;
  if (wins) {
    world_.thrones->place(type == "World" ? type : control["nationAB"].str(), "king", owner);
    control["winnerUnlockUntil"].SetNumber(world_.now() + lockedFor);
  }
  const auto name = isHeld && !wins ? place["ownerInfo"]["username"].str() : "";
  if (name == control["winnerName"].str() && (name.empty() || since == control["winnerHoldSince"].n()) &&
      !wins)
    return;
  add(control, {{"winnerName", name},
                {"winnerNation", name.empty() ? "" : place["ownerInfo"]["nation"].str()},
                {"winnerHoldSince", since},
                {"winnerHoldTotal", holdFor}});
  journal_.changed(uaid, control, "version");
  world_.store.changed(file);
  if (push)
    for (const auto& uuid : battlefield["players"].keys())
      push(uaid, uuid, obj({{"target", "Arena"}, {"cmd", "Pull"}}));
}

XSONObject Battlefields::pull(const std::string& uuid, const XSONObject& known) const {
  const auto uaid = known["uaid"].str();
  const auto battlefield = room(uaid);
  auto answer = obj({{"syncUAID", uaid}});
  const auto tell = [](XSONObject into, std::string_view name, const XSONObject& news) {
    if (news.exists()) into.SetField(name, news);
  };
  tell(answer, "arenaData",
       journal_.missing(uaid, battlefield["ctl"], "version", known["arenaVersion"].n(0)));
  if (known["playerPrivateVersion"].exists())
    tell(answer, "playerPrivateData",
         journal_.missing(uaid + ":" + uuid, member(uaid, uuid), "privateVersion",
                          known["playerPrivateVersion"].n()));
  const auto ubid = world_.brotherhoods->ubidOf(uuid);
  if (known["broVersion"].exists() && !ubid.empty())
    tell(answer, "broData",
         journal_.missing(uaid + ":" + ubid, brotherhoodIn(uaid, ubid), "version", known["broVersion"].n()));
  if (const auto versions = known["cityVersions"]; versions.exists()) {
    auto cities = obj();
    for (const auto& [name, version] : versions) {
      // "uaid:city:Version"
      const auto begin = name.find(':') + 1, end = name.rfind(':');
      const auto city = begin < end ? name.substr(begin, end - begin) : std::string();
      if (battlefield["cities"].HasField(city))
        tell(cities, city,
             journal_.missing(uaid + ":" + city, battlefield["cities"][city], "version", version.n()));
    }
    if (cities.Count() > 0) answer.SetField("citiesData", cities);
  }
  return answer;
}

XSONObject Battlefields::ranks(const std::string& uaid) const {
  const Names parts = {"score", "damageScore", "damageValue", "occupyScore"};
  std::map<std::string, XSONObject> players, brotherhoods, nations;
  const auto battlefield = room(uaid);
  for (const auto& [uuid, score] : battlefield["scores"]) {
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
    count(players, uuid, [&, uuid = uuid] { return world_.opponents.profile(uuid); });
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
              {"arenaType", battlefield["ctl"]["arenaType"].str()},
              {"winnerType", "Player"}});
}

}  // namespace game::server
