#include "server/arenas.h"

#include "data/durations.h"
#include "server/brotherhoods.h"
#include "server/commands.h"
#include "server/field_army.h"
#include "server/world.h"
#include "server/world/new_arenas.h"

namespace game::server {
namespace {

constexpr const char* file = "arenas.json";

}  // namespace

Arenas::Arenas(World& world) : world_(world), arenas_(world.store.read(file)) {
  if (!arenas_.exists()) create();
  world.store.put(file, arenas_);
  world.schedule.every(minuteMs, [this] { payOwners(); });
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
