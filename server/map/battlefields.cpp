#include "server/map/battlefields.h"

#include <set>

#include "data/durations.h"
#include "server/base/refused.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/map/field_army.h"
#include "server/map/homecoming.h"
#include "server/map/map_income.h"
#include "server/map/thrones.h"
#include "server/sample/new_battlefields.h"
#include "server/sample/places.h"
#include "server/world.h"

namespace game::server {
namespace {

constexpr const char* file = "arenas.json";

// The member of a player's section that adds up what places have yielded of a resource.
std::string totalOf(const std::string& resource) {
  return (resource == "civilizationRes" ? "civRes" : resource) + "Total";
}

void nameLeader(XSONObject army, const XSONObject& leader) {
  for (const char* badge : {"brotherhoodName", "brotherhoodIcon", "brotherhoodNation"})
    army.RemoveField(badge);  // the leader may have left the brotherhood
  add(army, leader);
}

}  // namespace

bool admits(const XSONObject& room, const std::string& nation) {
  const auto type = room["arenaType"].str();
  if (type == "Nation") return room["nationAB"].str() == nation;
  return type != "NationWar" ||
         (":" + room["unionKey"].str() + ":").find(":" + nation + ":") != std::string::npos;
}

Battlefields::Battlefields(World& world)
    : world_(world), all_(world.store.read(file)), journal_(world.schedule) {
  if (!all_.exists()) create();
  for (const auto& [uaid, battlefield] : all_) {
    fillMissing(battlefield, newBattlefield(battlefield["room"]));
    for (const auto& [uuid, player] : battlefield["players"]) fillMissing(player, newBattlefieldPlayer());
    for (const auto& [uuid, income] : battlefield["income"]) fillMissing(income, newIncome());
  }
  world.store.put(file, all_);
  world.schedule.every("yields", minuteMs, [this] {
    for (const auto& uaid : all_.keys()) updateThroneFight(uaid);
    payOwners({"money", "material", "civilizationRes"});
    endWars();
  });
  world.schedule.every("gems", hourMs, [this] { payOwners({"gem"}); });
  renewChannels();
}

// The marches' channels to the castles (`marchChannels`) begin anew each midnight: all brotherhoods are told.
void Battlefields::renewChannels() {
  for (const auto& [uaid, battlefield] : all_) {
    std::set<std::string> brotherhoods;
    for (const auto& uuid : battlefield["players"].keys())
      brotherhoods.insert(world_.brotherhoods->ubidOf(uuid));
    for (const auto& ubid : brotherhoods) tellBrotherhood(uaid, ubid);
  }
  world_.schedule.at(world_.now() - world_.now() % dayMs + dayMs, [this] { renewChannels(); });
}

void Battlefields::create() {
  all_ = obj();
  bool hasWorld = false;
  for (const auto& room : battlefieldRooms()) {
    const auto uaid = open(room), type = room["arenaType"].str();
    // The second world battlefield and those of the nations open a little later.
    const auto later = type == "Nation" ? 2 * hourMs : type == "World" && hasWorld ? hourMs : 0;
    hasWorld = hasWorld || type == "World";
    if (later) all_[uaid].SetField("opensAt", world_.now() + later / std::max(1, world_.options.shortTimes));
  }
}

std::string Battlefields::open(XSONObject room) {
  add(room, {{"uaid", engine::guid()}, {"playerCount", 0}});
  const auto uaid = room["uaid"].str();
  all_.SetField(uaid, newBattlefield(room));
  if (!room.HasField("founder")) populate(uaid);
  return uaid;
}

// Three computer players hold every second place from the third on: the weakest has one, which newcomers can
// win, the others two each. A nation's battlefield only gets players of that nation.
void Battlefields::populate(const std::string& uaid) {
  const auto people = world_.opponents.computers();  // the weakest first
  const auto cities = all_[uaid]["cities"], room = all_[uaid]["room"];
  const auto somebody = [&](int k) {
    for (;; ++k)
      if (const auto& uuid = people[size_t(k + all_.Count()) % people.size()];
          admits(room, world_.opponents.info(uuid)["nation"].str()))
        return uuid;
  };
  for (int k = 0; k < 20; ++k)  // scores of earlier fights
    all_[uaid]["scores"].AddField(somebody(5 * k), obj({{"damageScore", 30 * (20 - k)},
                                                        {"damageValue", 3000 * (20 - k)},
                                                        {"occupyScore", 10 * (20 - k)}}));
  for (int k = 2; k < 12; k += 2) {
    const auto holder = somebody(20 * (k / 4));
    join(holder, uaid);
    enter(uaid, holder, cities.keyAt(k), spearmen(20 * k));
  }
}

XSONObject Battlefields::of(const std::string& uaid) const {
  const auto found = all_[uaid];
  if (!found.exists()) throw Refused("unknownArena");
  return found;
}

XSONObject Battlefields::member(const std::string& uaid, const std::string& uuid) const {
  // The battlefield may have ended when its last player left.
  const auto section = all_.HasField(uaid) ? all_[uaid]["players"][uuid] : XSONObject();
  if (!section.exists()) throw Refused("notInArena");
  return section;
}

void Battlefields::tellAll(const std::string& uaid, const XSONObject& content) const {
  if (!push) return;
  for (const auto& uuid : all_[uaid]["players"].keys()) push(uaid, uuid, content);
}

void Battlefields::cityChanged(const std::string& uaid, const std::string& city,
                               std::initializer_list<XSONObject> news) {
  const auto place = all_[uaid]["cities"][city];
  place["deployTotal"].SetNumber(armiesIn(uaid, city));
  journal_.changed(uaid + ":" + city, place, "version", news);
  tellAll(uaid, obj({{"target", "Arena"}, {"cmd", "CityPull"}, {"cityKey", city}}));
}

void Battlefields::playerChanged(const std::string& uaid, const std::string& uuid,
                                 std::initializer_list<XSONObject> news) {
  tellPlayer(uaid, uuid, news);
  tellBrotherhood(uaid, world_.brotherhoods->ubidOf(uuid));
}

void Battlefields::tellPlayer(const std::string& uaid, const std::string& uuid,
                              std::initializer_list<XSONObject> news) {
  journal_.changed(uaid + ":" + uuid, all_[uaid]["players"][uuid], "privateVersion", news);
  if (push) push(uaid, uuid, obj({{"target", "Player"}, {"cmd", "Pull"}}));
}

void Battlefields::tellBrotherhood(const std::string& uaid, const std::string& ubid) {
  if (ubid.empty()) return;
  all_[uaid].AddField("broVersions", obj());
  auto versions = all_[uaid]["broVersions"];
  versions.AddField(ubid, 1);
  versions[ubid].IncNumber(1);
  if (push)
    for (const auto* member : world_.brotherhoods->people(world_.brotherhoods->of(ubid)))
      push(uaid, member->uuid(), obj({{"target", "Broterhood"}, {"cmd", "Pull"}}));
}

bool Battlefields::areAllies(const std::string& one, const std::string& other) const {
  if (one == other) return true;
  const auto ubid = world_.brotherhoods->ubidOf(one);
  return !ubid.empty() && ubid == world_.brotherhoods->ubidOf(other);
}

XSONObject Battlefields::leaderOf(const std::string& uuid) const {
  auto leader = world_.opponents.profile(uuid);
  if (!leader.HasField("brotherhood")) return leader;
  const auto badge = leader["brotherhood"].clone();
  leader.RemoveField("brotherhood");
  add(leader, badge);
  return leader;
}

XSONObject Battlefields::armyIn(const std::string& uaid, const std::string& uuid,
                                const std::string& city) const {
  const auto players = all_[uaid]["players"];
  return players.HasField(uuid) ? players[uuid]["cities"][city]["deployData"]["units"] : XSONObject();
}

std::string Battlefields::otherPlayerIn(const std::string& uaid, const std::string& uuid,
                                        const std::string& city) const {
  for (const auto& other : all_[uaid]["players"].keys())
    if (other != uuid && armyIn(uaid, other, city).exists()) return other;
  return {};
}

int64_t Battlefields::armiesIn(const std::string& uaid, const std::string& city) const {
  int64_t armies = 0;
  for (const auto& uuid : all_[uaid]["players"].keys()) armies += armyIn(uaid, uuid, city).exists();
  return armies;
}

XSONObject Battlefields::brotherhoodIn(const std::string& uaid, const std::string& ubid) const {
  constexpr int slots = 5;
  const auto brotherhood = world_.brotherhoods->of(ubid), players = all_[uaid]["players"],
             versions = all_[uaid]["broVersions"];
  auto cities = obj();
  for (const auto& [city, place] : world_.settings["RTSLocations"]) {
    auto deployed = obj(), marches = obj(), channels = obj();
    for (const auto& uuid : brotherhood["members"].keys()) {
      if (!players.HasField(uuid)) continue;
      const auto record = players[uuid]["cities"][city];
      if (record["deployData"]["units"].exists()) deployed.SetField(uuid, record["deployData"].clone());
      add(marches, record["marchData"]);
    }
    // The president keeps a channel for marches open to each castle, a new one every day.
    if (place["icon"].str() == "castle") {
      const auto today = world_.now() - world_.now() % dayMs;
      const auto way = "way-" + city;
      const auto onIt = std::ranges::count_if(
          marches.keys(), [&](const auto& umid) { return marches[umid]["ucid"].str() == way; });
      channels.SetField(way, obj({{"ownerName", brotherhood["president"].str()},
                                  {"startTime", today},
                                  {"duration", dayMs},
                                  {"slotLeft", std::max<int64_t>(0, slots - onIt)},
                                  {"slotTotal", slots}}));
    }
    cities.SetField(city,
                    obj({{"deployData", deployed}, {"marchData", marches}, {"marchChannels", channels}}));
  }
  return obj({{"version", versions.exists() ? versions[ubid].n(1) : 1}, {"cities", cities}});
}

XSONObject Battlefields::seenBy(const std::string& uuid, const std::string& uaid) const {
  const auto player = member(uaid, uuid), battlefield = of(uaid);
  auto seen = obj({{"ctl", battlefield["ctl"].clone()},
                   {"cities", battlefield["cities"].clone()},
                   {"player", player.clone()},
                   {"nationVersion", 1}});
  if (const auto ubid = world_.brotherhoods->ubidOf(uuid); !ubid.empty())
    seen.SetField("brotherhood", brotherhoodIn(uaid, ubid));
  return seen;
}

void Battlefields::join(const std::string& uuid, const std::string& uaid) {
  const auto battlefield = of(uaid);
  auto players = battlefield["players"];
  if (players.HasField(uuid)) return;
  if (players.Count() >= battlefield["room"]["maxCount"].n(1'000'000)) throw Refused("arenaFull");
  players.SetField(uuid, newBattlefieldPlayer());
  battlefield["room"]["playerCount"].SetNumber(players.Count());
}

void Battlefields::leave(Account& account, const std::string& uaid, const std::string& next) {
  const auto uuid = account.uuid();
  const auto battlefield = of(uaid), cities = battlefield["cities"], section = member(uaid, uuid);
  for (const auto& [city, place] : cities)
    if (place["ownerID"].str() == uuid) take(uaid, otherPlayerIn(uaid, uuid, city), city);
  auto players = battlefield["players"];
  players.RemoveField(uuid);
  battlefield["room"]["playerCount"].SetNumber(players.Count());
  auto army = obj();
  for (const auto& [city, record] : section["cities"]) {
    const auto standing = record["deployData"]["units"], marches = record["marchData"];
    if (!standing.exists() && marches.Count() == 0) continue;
    if (standing.exists()) mergeArmy(army, standing, +1);
    for (const auto& [umid, march] : marches) {
      mergeArmy(army, march["units"], +1);
      cities[city]["recentMarches"].RemoveField(umid);
    }
    cityChanged(uaid, city);
  }
  // The versions of a player who returns begin anew, and old news would seem newer than everything that
  // happens then.
  journal_.forget(uaid + ":" + uuid);
  mailIncome(account, uaid);
  tellBrotherhood(uaid, account.ubid());
  // Battlefields that players have opened end when the last human player leaves.
  const bool isOpened = battlefield["room"].HasField("founder") || battlefield.HasField("isExtra");
  if (isOpened && isDeserted(battlefield)) all_.RemoveField(uaid);
  if (!army["units"].exists()) return;
  const auto others = sendHome(world_, account, army["units"]);
  if (others.Count() == 0) return;
  join(uuid, next);
  retreat(next, uuid, "", others);
}

bool Battlefields::isDeserted(const XSONObject& battlefield) const {
  return std::ranges::none_of(battlefield["players"].keys(),
                              [this](const std::string& id) { return world_.accounts.byId(id) != nullptr; });
}

// A war also ends early, when one of the two brotherhoods no longer exists.
bool Battlefields::isWarOver(const std::string& uaid) const {
  const auto room = all_[uaid]["room"];
  if (room["arenaType"].str() != "BroWar") return false;
  int left = 0;
  for (const auto& [ubid, brotherhood] : world_.brotherhoods->all())
    for (const char* side : {"bro1Info", "bro2Info"})
      left += brotherhood["brotherhoodName"].str() == room[side]["brotherhoodName"].str("");
  return left < 2 || room["until"].n(0) <= world_.now();
}

// All players leave a battlefield whose war is over. Their armies go home, and soldiers without room in the
// camp to the world's battlefield.
void Battlefields::endWars() {
  for (const auto& uaid : all_.keys()) {
    if (!isWarOver(uaid)) continue;
    for (const auto& uuid : all_[uaid]["players"].keys())
      if (auto* account = world_.accounts.byId(uuid)) leave(*account, uaid, worldBattlefield());
    all_.RemoveField(uaid);
  }
}

std::string Battlefields::worldBattlefield() const {
  for (const auto& [uaid, battlefield] : all_)
    if (battlefield["room"]["arenaType"].str() == "World") return uaid;
  return {};
}

// Clients do not pull news of a battlefield that the player has left, so the income goes by mail. Its key
// keeps the client from booking it twice.
void Battlefields::mailIncome(Account& account, const std::string& uaid) {
  auto incomes = all_[uaid]["income"];
  const auto income = incomes[account.uuid()];
  if (!income.exists()) return;
  for (const auto& [key, goods] : incomeWithKeys(income))
    world_.mail(account, obj({{"hide", true}, {"umid", key}, {"rewards", goods.clone()}}));
  incomes.RemoveField(account.uuid());
}

XSONObject Battlefields::scoreOf(const std::string& uaid, const std::string& uuid) const {
  auto scores = all_[uaid]["scores"];
  scores.AddField(uuid, filled({"damageScore", "damageValue", "occupyScore"}, 0));
  return scores[uuid];
}

void Battlefields::scorePlace(const std::string& uaid, const std::string& uuid, const std::string& city,
                              bool isWon) {
  auto taken = all_[uaid]["taken"];
  const auto key = city + ":" + uuid;
  if (isWon || !taken.HasField(key))
    scoreOf(uaid, uuid)["occupyScore"].IncNumber(all_[uaid]["cities"][city]["points"].n());
  taken.SetField(key, true);
}

void Battlefields::enter(const std::string& uaid, const std::string& uuid, const std::string& city,
                         const XSONObject& army) {
  const auto place = all_[uaid]["cities"][city];
  const auto deployed = all_[uaid]["players"][uuid]["cities"][city]["deployData"];
  nameLeader(deployed, leaderOf(uuid));
  mergeArmy(deployed, army, +1);
  playerChanged(uaid, uuid);
  if (place["ownerID"].str().empty() && place["cityType"].str() != "rally") {
    scorePlace(uaid, uuid, city, false);
    take(uaid, uuid, city);
  } else {
    cityChanged(uaid, city);
  }
}

void Battlefields::retreat(const std::string& uaid, const std::string& uuid, const std::string& city,
                           const XSONObject& army) {
  const auto cities = all_[uaid]["cities"];
  if (army.Count() == 0 || !all_[uaid]["players"].HasField(uuid)) return;
  if (!city.empty() && areAllies(cities[city]["ownerID"].str(), uuid)) return enter(uaid, uuid, city, army);
  for (const auto& [key, place] : cities)
    if (place["cityType"].str() == "rally") return enter(uaid, uuid, key, army);
}

XSONObject Battlefields::ownerInfo(const std::string& uuid, int64_t since) const {
  auto owner = obj({{"uuid", ""}, {"username", ""}, {"nation", ""}});
  add(owner, world_.opponents.profile(uuid));
  add(owner, {{"ubid", world_.brotherhoods->ubidOf(uuid)}, {"occupiedSince", since}});
  return owner;
}

void Battlefields::updateOnMap(const std::string& uuid, const std::string& left) {
  const auto leader = leaderOf(uuid);
  for (const auto& [uaid, battlefield] : all_) {
    if (!battlefield["players"].HasField(uuid)) continue;
    for (const auto& [city, record] : battlefield["players"][uuid]["cities"]) {
      const auto place = battlefield["cities"][city];
      const bool isOwner = place["ownerID"].str() == uuid;
      if (isOwner) add(place, {{"ownerInfo", ownerInfo(uuid, place["ownerInfo"]["occupiedSince"].n())}});
      if (record["deployData"]["units"].exists()) nameLeader(record["deployData"], leader);
      for (const auto& [umid, march] : record["marchData"]) {
        nameLeader(march, leader);
        nameLeader(place["recentMarches"][umid], leader);
      }
      if (isOwner || record["marchData"].Count() > 0) cityChanged(uaid, city);
    }
    updateThroneFight(uaid);  // updates the name of the throne's contender in `ctl`
    playerChanged(uaid, uuid);
    tellBrotherhood(uaid, left);
  }
}

void Battlefields::take(const std::string& uaid, const std::string& uuid, const std::string& city) {
  const auto battlefield = all_[uaid], place = battlefield["cities"][city];
  const auto before = place["ownerID"].str();
  add(place, {{"ownerID", uuid}, {"ownerInfo", ownerInfo(uuid, world_.now())}});
  // Some places strengthen all armies of their owner on this battlefield.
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
  if (uuid.empty()) return cityChanged(uaid, city);
  cityChanged(uaid, city,
              {notice("cityNewOwner", uaid,
                      obj({{"cityKey", city}, {"playerData", world_.opponents.profile(uuid)}}))});
}

void Battlefields::payOwners(const Names& goods) {
  const auto base = world_.settings["RTSControl"]["resBuffBase"].n();
  for (auto [uaid, battlefield] : all_) {
    std::set<std::string> paidNow;
    for (const auto& [key, city] : battlefield["cities"]) {
      const auto owner = city["ownerID"].str(), kind = city["buffType"].str();
      const auto amount = city["resLeft"].n() / base;
      if (amount < 1 || !world_.accounts.byId(owner) || !isOneOf(goods, kind)) continue;
      battlefield["players"][owner][totalOf(kind)].IncNumber(amount);
      battlefield["income"].AddField(owner, newIncome());
      earn(battlefield["income"][owner], kind, amount);
      paidNow.insert(owner);
    }
    for (const auto& owner : paidNow) tellPlayer(uaid, owner);
  }
}

void Battlefields::updateThroneFight(const std::string& uaid) {
  if (!world_.thrones->updateThroneFight(all_[uaid])) return;
  journal_.changed(uaid, all_[uaid]["ctl"], "version");
  tellAll(uaid, obj({{"target", "Arena"}, {"cmd", "Pull"}}));
}

void Battlefields::heard(const std::string& uuid, const XSONObject& keys) {
  for (const auto& [uaid, battlefield] : all_)
    if (const auto income = battlefield["income"][uuid]; income.exists()) dropBooked(income, keys);
}

XSONObject Battlefields::pull(const std::string& uuid, const XSONObject& known) {
  const auto uaid = known["uaid"].str();
  const auto battlefield = of(uaid);
  auto answer = obj({{"syncUAID", uaid}});
  const auto tell = [](XSONObject into, std::string_view name, const XSONObject& news) {
    if (news.exists()) into.SetField(name, news);
  };
  tell(answer, "arenaData",
       journal_.missing(uaid, battlefield["ctl"], "version", known["arenaVersion"].n(0)));
  if (known["playerPrivateVersion"].exists()) {
    const auto section = member(uaid, uuid);
    const auto version = known["playerPrivateVersion"].n();
    std::vector<XSONObject> earned;
    if (const auto income = battlefield["income"][uuid]; income.exists())
      earned = incomeRecords(income, section);
    tell(answer, "playerPrivateData",
         journal_.missing(uaid + ":" + uuid, section, "privateVersion", version, std::move(earned)));
  }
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

}  // namespace game::server
