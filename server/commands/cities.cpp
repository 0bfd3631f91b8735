#include "server/commands.h"
#include "server/world_war.h"

namespace game::server {
namespace {

XSONObject chosen(const XSONObject& cities, const XSONObject& ids) {
  auto some = obj();
  if (ids.exists())
    for (const auto& [none, id] : ids)
      if (cities.HasField(id.str())) some.SetField(id.str(), cities[id.str()].clone());
  return some;
}

XSONObject held(const Request& r) { return r.world.worldWar->heldBy(r.account().uuid(), r.account().ubid()); }

XSONObject cities(Request& r) {
  const auto all = r.world.worldWar->cities();
  return success({{"citiesData", obj({{"nearbyCitiesData", chosen(all, r.body["query"]["NearbyUCIDList"])},
                                      {"occupiedCitiesData3", held(r)},
                                      {"majorCitiesData", all.clone()},
                                      {"playerRankData3", r.world.worldWar->playerRank()},
                                      {"brotherhoodRankData3", r.world.worldWar->brotherhoodRank()}})}});
}

XSONObject citiesByIds(Request& r) {
  const auto query = r.body["query"];
  auto data = obj({{"occupiedCitiesData3", held(r)},
                   {"requestedCitiesData", chosen(r.world.worldWar->cities(), query["requestedCitiesID"])}});
  if (query["updateRank"].b(false))
    add(data, {{"playerRankData3", r.world.worldWar->playerRank()},
               {"brotherhoodRankData3", r.world.worldWar->brotherhoodRank()}});
  return success({{"citiesData", data}});
}

XSONObject nothing(Request&) { return success(); }

XSONObject deploy(Request& r) {
  r.world.worldWar->deploy(r.account(), r.text("ucid"), r.body["units"]);
  return success();
}

constexpr Command rows[] = {{"GetCitiesData", "", cities},
                            {"GetCitiesDataByIDs", "", citiesByIds},
                            {"UploadCityBattleValue", "", nothing},
                            {"UploadCityBattleDetails3", "", deploy}};

}  // namespace

std::span<const Command> cityCommands() { return rows; }

}  // namespace game::server
