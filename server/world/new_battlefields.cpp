#include "server/world/new_battlefields.h"

#include "server/world/cities.h"

namespace game::server {
namespace {

// What each place gives to its owner, in the order of the map's keys.
struct Place {
  const char *type, *gives;
  int points, percent;
  int64_t stock;
};
constexpr Place places[] = {{"base", "money", 10, 0, 20000},
                            {"normal", "money", 20, 0, 50000},
                            {"normal", "material", 20, 0, 50000},
                            {"normal", "atk", 30, 5, 0},
                            {"normal", "civilizationRes", 20, 0, 5000},
                            {"normal", "weapon", 50, 0, 0},
                            {"normal", "material", 20, 0, 80000},
                            {"normal", "hp", 30, 5, 0},
                            {"normal", "money", 20, 0, 80000},
                            {"normal", "gem", 50, 0, 100},
                            {"normal", "speed", 30, 10, 0},
                            {"base", "material", 10, 0, 20000},
                            {"rally", "honor", 0, 0, 0}};

}  // namespace

std::vector<XSONObject> battlefieldRooms(const XSONObject& oneBadge, const XSONObject& otherBadge) {
  std::vector<XSONObject> rooms;
  for (int k = 0; k < 2; ++k) rooms.push_back(obj({{"arenaType", "World"}}));  // to change between
  for (const auto& nation : nations())
    rooms.push_back(obj({{"arenaType", "Nation"}, {"nationAB", nation.code}}));
  rooms.push_back(obj({{"arenaType", "NationWar"}, {"unionKey", "US:RU"}}));
  rooms.push_back(obj({{"arenaType", "Match"}, {"maxCount", 100}}));
  rooms.push_back(obj({{"arenaType", "BroWar"}, {"bro1Info", oneBadge}, {"bro2Info", otherBadge}}));
  int number = 0;
  for (auto& room : rooms)
    add(room, {{"uaid", idOf("arena " + std::to_string(++number) + room.ToString())}, {"playerCount", 0}});
  return rooms;
}

XSONObject newBattlefield(const XSONObject& room, const XSONObject& locations) {
  const auto nobody =
      obj({{"uuid", ""}, {"username", ""}, {"nation", ""}, {"ubid", ""}, {"occupiedSince", 0}});
  const auto cities = each(locations.keys(), [&](int n) {
    const auto& place = places[n - 1];
    return obj({{"version", 1},
                {"cityType", place.type},
                {"points", place.points},
                {"buffType", place.gives},
                {"buffNr", place.percent},
                {"resLeft", place.stock},
                {"deployTotal", 0},
                {"battleKeys", obj()},
                {"recentMarches", obj()},
                {"memo", ""},
                {"ownerID", ""},
                {"ownerInfo", nobody.clone()}});
  });
  auto control = obj({{"uaid", room["uaid"].str()},
                      {"arenaType", room["arenaType"].str()},
                      {"nationAB", room["nationAB"].str("")},
                      {"version", 1}});
  fill(control, {"winnerUnlockUntil", "winnerHoldSince", "winnerHoldTotal"}, 0);
  fill(control, {"winnerNation", "winnerName"}, "");
  return obj({{"room", room}, {"ctl", control}, {"cities", cities}, {"players", obj()}, {"scores", obj()}});
}

XSONObject newBattlefieldPlayer(const XSONObject& locations) {
  auto player = obj({{"publicVersion", 1}, {"privateVersion", 1}});
  fill(player, {"speedBuff", "atkBuff", "hpBuff"}, 0);
  fill(player, joined({"money", "material", "civRes", "gem", "timeSand", "honor"}, {"Total"}), 0);
  player.SetField("cities",
                  filled(locations.keys(),
                         obj({{"deployData", obj()}, {"marchData", obj()}, {"weaponAvailableUntil", 0}})));
  return player;
}

}  // namespace game::server
