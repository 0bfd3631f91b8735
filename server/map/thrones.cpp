#include "server/map/thrones.h"

#include "server/commands.h"
#include "server/world.h"

namespace game::server {
namespace {

constexpr const char* file = "thrones.json";
constexpr int mostCandidates = 20;

}  // namespace

Thrones::Thrones(World& world) : world_(world), thrones_(world.store.read(file)) {
  if (!thrones_.exists()) thrones_ = obj();
  world.store.put(file, thrones_);
}

XSONObject Thrones::throne(const std::string& key) const {
  const bool isWorld = key == "World";
  auto candidates = arr(), positions = obj();
  for (const auto& [uuid, medals] : world_.opponents.byHonour())
    if (candidates.Count() < mostCandidates &&
        (isWorld || world_.opponents.info(uuid)["nation"].str() == key))
      candidates.Add(world_.opponents.profile(uuid));
  if (candidates.Count() == 0) throw Refused("unknownThrone");
  for (const auto& position : world_.settings["RTSPositions"].keys())
    positions.SetField(
        position, world_.opponents.profile(thrones_[key].exists() ? thrones_[key][position].str("") : ""));
  // A throne that nobody has taken belongs to the most honoured.
  if (positions["king"].Count() == 0) positions.SetField("king", candidates[0].clone());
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
    world_.accounts.changed(*account);
  };
  if (before == uuid) return;
  tell(before, false);
  // One seat a person, and a new king names his own court.
  for (const auto& name : seats.keys())
    if (seats[name].str() == uuid || position == "king") {
      tell(seats[name].str(), false);
      seats.SetField(name, "");
    }
  seats.SetField(position, uuid);
  tell(uuid, true);
  world_.store.changed(file);
}

}  // namespace game::server
