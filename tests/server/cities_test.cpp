#include "server_test.h"

namespace game {
namespace {

using CitiesTest = ServerTest;

TEST_F(CitiesTest, ACityFallsToItsBestAttacker) {
  TestClient client(server);
  client.login("emperor", "secret");
  const auto cities = client.ask("GetCitiesData", obj({{"query", obj()}}))["citiesData"]["majorCitiesData"];
  const auto ucid = cities.keyAt(3);
  const auto army =
      obj({{"ucid", ucid}, {"type", "player"}, {"units", obj({{"heavyInfantry", obj({{"own", 50'000}})}})}});
  EXPECT_EQ(requestOf(client.ask("UploadCityBattleDetails3", army.clone())),
            "failednotAllowed");  // too early
  server.advance(cities[ucid]["pu2"].n() - server.now() + minute);
  EXPECT_EQ(requestOf(client.ask("UploadCityBattleDetails3", army.clone())), "success");
  server.advance(2 * hour);
  const auto ids = obj({{"updateRank", true}, {"requestedCitiesID", XSONObject::arr({ucid})}});
  const auto city =
      client.ask("GetCitiesDataByIDs", obj({{"query", ids}}))["citiesData"]["requestedCitiesData"][ucid];
  EXPECT_EQ(city["ownerInfo3"]["username"].str(), "emperor");
  EXPECT_GT(city["battleHistory"].Count(), 1);  // others came, too
  EXPECT_GT(city["pu2"].n(), server.now());
}

}  // namespace
}  // namespace game
