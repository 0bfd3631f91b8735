#include "server/commands.h"
#include "server/world_war.h"

namespace game::server {
namespace {

Names named(const XSONObject& ids) { return ids.exists() ? textsOf(ids) : Names(); }

XSONObject shown(const Request& r, const Names& ucids) { return r.world.worldWar->shown(ucids, r.account()); }

XSONObject held(const Request& r) {
  return shown(r, r.world.worldWar->heldBy(r.account().uuid(), r.account().ubid()));
}

XSONObject cities(Request& r) {
  const auto& war = *r.world.worldWar;
  return success(
      {{"citiesData", obj({{"nearbyCitiesData", shown(r, named(r.body["query"]["NearbyUCIDList"]))},
                           {"occupiedCitiesData3", held(r)},
                           {"majorCitiesData", shown(r, war.all())},
                           {"playerRankData3", war.playerRank()},
                           {"brotherhoodRankData3", war.brotherhoodRank()}})}});
}

XSONObject citiesByIds(Request& r) {
  const auto& war = *r.world.worldWar;
  const auto query = r.body["query"];
  auto data = obj({{"occupiedCitiesData3", held(r)},
                   {"requestedCitiesData", shown(r, named(query["requestedCitiesID"]))}});
  if (query["updateRank"].b(false))
    add(data, {{"playerRankData3", war.playerRank()}, {"brotherhoodRankData3", war.brotherhoodRank()}});
  return success({{"citiesData", data}});
}

XSONObject nothing(Request&) { return success(); }

XSONObject deploy(Request& r) {
  r.world.worldWar->deploy(r.account(), r.text("ucid"), r.body["units"], r.body["deployMulti"].n(0));
  return success();
}

constexpr Command rows[] = {{"GetCitiesData", "", cities},
                            {"GetCitiesDataByIDs", "", citiesByIds},
                            {"UploadCityBattleValue", "", nothing},
                            {"UploadCityBattleDetails3", "", deploy}};

}  // namespace

std::span<const Command> cityCommands() { return rows; }

}  // namespace game::server
