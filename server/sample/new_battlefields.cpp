#include "server/sample/new_battlefields.h"

#include <algorithm>

#include "server/sample/cities.h"
#include "server/sample/places.h"

namespace game::server {
std::vector<XSONObject> battlefieldRooms() {
  std::vector<XSONObject> rooms;
  for (int k = 0; k < 2; ++k) rooms.push_back(obj({{"arenaType", "World"}}));  // players change between them
  for (const auto& nation : nations())
    rooms.push_back(obj({{"arenaType", "Nation"}, {"nationAB", nation.code}}));
  for (const char* nations : {"US:RU", "CN:IN"})
    rooms.push_back(obj({{"arenaType", "NationWar"}, {"unionKey", nations}}));
  rooms.push_back(obj({{"arenaType", "Match"}, {"maxCount", 100}}));
  return rooms;
}

XSONObject newBattlefield(const XSONObject& room) {
  const auto nobody =
      obj({{"uuid", ""}, {"username", ""}, {"nation", ""}, {"ubid", ""}, {"occupiedSince", 0}});
  // Battlefields founded by players give points and bonuses, but no goods and no weapons.
  constexpr std::string_view bonuses[] = {"atk", "hp", "speed"};
  const bool isPrivate = room.HasField("founder");
  auto cities = obj();
  for (auto place : places()) {
    if (isPrivate && std::ranges::find(bonuses, place.gives) == std::end(bonuses)) {
      place.gives = "";
      place.stock = 0;
    }
    cities.SetField(place.key, obj({{"version", 1},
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
                                    {"ownerInfo", nobody.clone()}}));
  }
  auto control = obj({{"uaid", room["uaid"].str()},
                      {"arenaType", room["arenaType"].str()},
                      {"nationAB", room["nationAB"].str("")},
                      {"version", 1}});
  if (isPrivate) control.SetField("name", room["name"].str());
  fill(control, {"winnerUnlockUntil", "winnerHoldSince", "winnerHoldTotal"}, 0);
  fill(control, {"winnerID", "winnerNation", "winnerName"}, "");
  return obj({{"room", room},
              {"ctl", control},
              {"cities", cities},
              {"players", obj()},
              {"scores", obj()},
              {"taken", obj()},
              {"income", obj()}});
}

XSONObject newBattlefieldPlayer() {
  auto player = obj({{"publicVersion", 1}, {"privateVersion", 1}});
  fill(player, {"speedBuff", "atkBuff", "hpBuff"}, 0);
  fill(player, joined({"money", "material", "civRes", "gem", "timeSand", "honor"}, {"Total"}), 0);
  auto cities = obj();
  for (const auto& place : places())
    cities.SetField(place.key,
                    obj({{"deployData", obj()}, {"marchData", obj()}, {"weaponAvailableUntil", 0}}));
  player.SetField("cities", cities);
  return player;
}

}  // namespace game::server
