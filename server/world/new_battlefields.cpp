#include "server/world/new_battlefields.h"

#include <algorithm>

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
  for (const char* nations : {"US:RU", "CN:IN"})
    rooms.push_back(obj({{"arenaType", "NationWar"}, {"unionKey", nations}}));
  rooms.push_back(obj({{"arenaType", "Match"}, {"maxCount", 100}}));
  rooms.push_back(obj({{"arenaType", "BroWar"}, {"bro1Info", oneBadge}, {"bro2Info", otherBadge}}));
  return rooms;
}

XSONObject newBattlefield(const XSONObject& room, const XSONObject& locations) {
  const auto nobody =
      obj({{"uuid", ""}, {"username", ""}, {"nation", ""}, {"ubid", ""}, {"occupiedSince", 0}});
  // Friends among themselves fight for points and bonuses, not for goods.
  constexpr std::string_view bonuses[] = {"atk", "hp", "speed"};
  const bool isPrivate = room.HasField("founder");
  const auto cities = each(locations.keys(), [&](int n) {
    auto place = places[n - 1];
    if (isPrivate && std::ranges::find(bonuses, place.gives) == std::end(bonuses)) {
      place.gives = "";
      place.stock = 0;
    }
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
