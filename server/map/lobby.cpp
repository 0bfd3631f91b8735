#include "server/map/lobby.h"

#include "engine/utf16.h"
#include "server/base/passwords.h"
#include "server/base/refused.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/map/battlefields.h"
#include "server/sample/settings.h"
#include "server/world.h"

namespace game::server {
namespace {

constexpr const char* fees[] = {"money", "material", "civilizationRes"};

bool hasBegun(const World& world, const XSONObject& battlefield) {
  return !battlefield.HasField("opensAt") || battlefield["opensAt"].n() <= world.now();
}

// Whether the room is meant for the player's nation or brotherhood. Its conditions are checked by
// `enterRoom`.
bool isFor(const World& world, const Account& account, const XSONObject& room) {
  if (room["arenaType"].str() != "BroWar") return admits(room, account.nation());
  if (world.battlefields->isWarOver(room["uaid"].str())) return false;
  const auto badge = world.brotherhoods->badgeOf(account.uuid());
  return badge.exists() && (room["bro1Info"]["brotherhoodName"].str() == badge["brotherhoodName"].str() ||
                            room["bro2Info"]["brotherhoodName"].str() == badge["brotherhoodName"].str());
}

bool isOpenTo(const World& world, const Account& account, const XSONObject& battlefield) {
  return battlefield["players"].HasField(account.uuid()) ||
         (hasBegun(world, battlefield) && isFor(world, account, battlefield["room"]));
}

void checkFee(const Account& account, const std::string& order, const XSONObject& room) {
  for (const char* fee : fees)
    if (account.numberBefore(order, std::string("playerInfo.") + fee + ".curPoints") < room[fee].n())
      throw Refused("notEnough");
}

// A battlefield in the list of rooms. One that a player has founded also shows who is there.
XSONObject listed(const World& world, const XSONObject& battlefield) {
  auto room = battlefield["room"].clone();
  if (!room.HasField("founder")) return room;
  room.SetField("founder", world.opponents.info(battlefield["founder"].str())["username"].str());
  auto players = arr();
  for (const auto& uuid : battlefield["players"].keys()) {
    auto player = world.opponents.profile(uuid);
    player.SetField("gloryMedals", world.opponents.gloryMedals(uuid));
    players.Add(player);
  }
  room.SetField("players", players);
  return room;
}

}  // namespace

XSONObject lobbyFor(const World& world, const Account& account) {
  auto rooms = arr(), soon = obj();
  for (const auto& [uaid, battlefield] : world.battlefields->all()) {
    const auto room = battlefield["room"];
    if (isOpenTo(world, account, battlefield)) {
      rooms.Add(listed(world, battlefield));
    } else if (isFor(world, account, room)) {
      soon.SetField(room["nationAB"].str("World"), battlefield["opensAt"].n());
    }
  }
  return obj({{"arenaList", rooms}, {"countdownArenas", soon}});
}

void enterRoom(World& world, const Account& account, const std::string& order, const std::string& uaid,
               const std::string& word) {
  const auto battlefield = world.battlefields->of(uaid), room = battlefield["room"];
  if (!isOpenTo(world, account, battlefield)) throw Refused("notAllowed");
  if (room.HasField("founder") && !battlefield["players"].HasField(account.uuid())) {
    const auto honour = account.battles()["gloryMedals"].n();
    if (battlefield.HasField("word") && !matchesPassword(word, battlefield["word"].str()))
      throw Refused("wrongWord");
    if (honour < room["honorMin"].n() || honour > room["honorMax"].n() ||
        vipLevel(account.info()["vip"]["currentPoints"].n()) < room["vipLv"].n())
      throw Refused("notAllowed");
    checkFee(account, order, room);
  }
  world.battlefields->join(account.uuid(), uaid);
}

std::string rematch(World& world, Account& account, const std::string& from, const std::string& wanted,
                    bool isPaid) {
  auto& battlefields = *world.battlefields;
  battlefields.member(from, account.uuid());
  if (battlefields.isWarOver(from)) throw Refused("notAllowed");  // the battlefield ends within a minute
  const auto before = battlefields.of(from)["room"];
  std::string found;
  const bool mustBeNew = isPaid && wanted.empty();
  for (const auto& [uaid, battlefield] : mustBeNew ? obj() : battlefields.all()) {
    const auto room = battlefield["room"], players = battlefield["players"];
    const bool fits =
        wanted.empty() ? players.Count() < room["maxCount"].n(1'000'000) : players.HasField(wanted);
    if (found.empty() && fits && room["arenaType"].str() == before["arenaType"].str() &&
        !room.HasField("founder") && !players.HasField(account.uuid()) &&
        isOpenTo(world, account, battlefield))
      found = uaid;
  }
  if (found.empty()) {
    if (!wanted.empty()) throw Refused("searchUUIDNotInArena");
    auto another = obj();
    for (const char* name :
         {"arenaType", "nationAB", "unionKey", "bro1Info", "bro2Info", "until", "maxCount"})
      if (before.HasField(name)) another.SetField(name, before[name].clone());
    found = battlefields.open(another);
    battlefields.of(found).SetField("isExtra", true);
  }
  battlefields.join(account.uuid(), found);
  battlefields.leave(account, from, found);
  return found;
}

std::string createRoom(World& world, const Account& account, const std::string& order,
                       const XSONObject& wishes) {
  constexpr size_t longest = 10;
  constexpr int64_t most = std::numeric_limits<int32_t>::max();
  const struct {
    const char* name;
    int64_t least, most;
  } numbers[] = {{"honorMin", 1, 9999},   {"honorMax", 1, 9999},      {"vipLv", 1, vipLevels},
                 {"money", 10'000, most}, {"material", 10'000, most}, {"civilizationRes", 10'000, most}};
  const auto name = wishes["name"].str(), word = wishes["roomWord"].str();
  if (engine::utf16Length(name) > longest || engine::utf16Length(word) > longest)
    throw Refused("invalidData");
  auto room = obj({{"arenaType", "Match"},
                   {"maxCount", 100},
                   {"name", name.empty() ? account.username() : name},
                   {"founder", account.username()},
                   {"locked", !word.empty()}});
  for (const auto& number : numbers) {
    const auto value = wishes[number.name].n();
    if (value < number.least || value > number.most) throw Refused("invalidData");
    room.SetField(number.name, value);
  }
  if (room["honorMin"].n() > room["honorMax"].n()) throw Refused("invalidData");
  for (const auto& [uaid, battlefield] : world.battlefields->all())
    if (battlefield["founder"].exists() && battlefield["founder"].str() == account.uuid())
      throw Refused("secondRoom");
  checkFee(account, order, room);
  const auto uaid = world.battlefields->open(room);
  auto battlefield = world.battlefields->of(uaid);
  battlefield.SetField("founder", account.uuid());
  if (!word.empty()) battlefield.SetField("word", hashPassword(word));
  world.battlefields->join(account.uuid(), uaid);
  return uaid;
}

}  // namespace game::server
