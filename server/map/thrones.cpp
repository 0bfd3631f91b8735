#include "server/map/thrones.h"

#include "data/durations.h"
#include "server/base/refused.h"
#include "server/map/battlefields.h"
#include "server/map/field_army.h"
#include "server/sample/cities.h"
#include "server/world.h"

namespace game::server {
namespace {

constexpr const char* file = "thrones.json";
constexpr const char* world = "World";
constexpr size_t mostCandidates = 20;

constexpr const char* castle = "c06";
constexpr int64_t fewestGuards = 100;
constexpr int64_t holdFor = dayMs, lockedFor = dayMs;

}  // namespace

Thrones::Thrones(World& world) : world_(world), thrones_(world.store.read(file)) {
  if (!thrones_.exists()) thrones_ = obj();
  world.store.put(file, thrones_);
}

bool Thrones::isFor(const std::string& key, const std::string& uuid) const {
  return key == world || world_.opponents.info(uuid)["nation"].str() == key;
}

Names Thrones::candidatesFor(const std::string& key) const {
  Names people;
  for (const auto& [uuid, medals] : world_.opponents.byHonour())
    if (people.size() < mostCandidates && isFor(key, uuid)) people.push_back(uuid);
  return people;
}

void Thrones::crownMostHonoured() {
  Names keys = {world};
  for (const auto& nation : nations()) keys.push_back(nation.code);
  for (const auto& key : keys)
    if (const auto people = candidatesFor(key);
        !people.empty() && (!thrones_[key].exists() || thrones_[key]["king"].str("").empty()))
      place(key, "king", people.front());
}

XSONObject Thrones::throne(const std::string& key) const {
  auto candidates = arr(), positions = obj();
  for (const auto& uuid : candidatesFor(key)) candidates.Add(world_.opponents.profile(uuid));
  if (candidates.Count() == 0) throw Refused("unknownThrone");
  for (const auto& position : world_.settings["RTSPositions"].keys())
    positions.SetField(
        position, world_.opponents.profile(thrones_[key].exists() ? thrones_[key][position].str("") : ""));
  return obj({{"throneKey", key}, {"positions", positions}, {"candidates", candidates}});
}

void Thrones::place(const std::string& key, const std::string& position, const std::string& uuid) {
  if (!world_.settings["RTSPositions"].HasField(position) || !world_.opponents.info(uuid).exists())
    throw Refused("invalidData");
  thrones_.AddField(key, obj());
  auto seats = thrones_[key];
  const auto before = seats[position].str("");
  const auto tell = [&](const std::string& who, bool sits) {
    auto* account = world_.accounts.byId(who);
    if (!account) return;
    auto held = account->info()["thronePositions"];
    held.RemoveField(key);
    if (sits) held.SetField(key, position);
  };
  if (before == uuid) return;
  tell(before, false);
  // Each player can have only one position of a throne, and a new king clears all others.
  for (const auto& name : seats.keys())
    if (seats[name].str() == uuid || position == "king") {
      tell(seats[name].str(), false);
      seats.SetField(name, "");
    }
  seats.SetField(position, uuid);
  tell(uuid, true);
}

bool Thrones::updateThroneFight(const XSONObject& battlefield) {
  const auto control = battlefield["ctl"], place = battlefield["cities"][castle];
  const auto type = control["arenaType"].str(), owner = place["ownerID"].str();
  if ((type != world && type != "Nation") || world_.now() < control["winnerUnlockUntil"].n()) return false;
  const auto guards = world_.battlefields->armyIn(control["uaid"].str(), owner, castle);
  auto holder = menIn(guards) < fewestGuards ? "" : owner;
  const bool isNew = holder != control["winnerID"].str();
  const auto since = isNew ? world_.now() : control["winnerHoldSince"].n();
  if (!holder.empty() && world_.now() >= since + holdFor) {
    this->place(type == world ? type : control["nationAB"].str(), "king", holder);
    control["winnerUnlockUntil"].SetNumber(world_.now() + lockedFor);
    holder.clear();
  }
  const auto name = holder.empty() ? "" : place["ownerInfo"]["username"].str();
  if (holder == control["winnerID"].str() && name == control["winnerName"].str()) return false;
  add(control, {{"winnerID", holder},
                {"winnerName", name},
                {"winnerNation", holder.empty() ? "" : place["ownerInfo"]["nation"].str()},
                {"winnerHoldSince", since},
                {"winnerHoldTotal", holdFor}});
  return true;
}

}  // namespace game::server
