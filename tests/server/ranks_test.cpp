#include "server_test.h"

namespace game {
namespace {

using RanksTest = ServerTest;

TEST_F(RanksTest, MissionsPayTheirWinnersAndBeginAnew) {
  TestClient emperor(server), guest(server);
  emperor.login("emperor", "secret");
  emperor.ask("UploadMissionPoints",
              obj({{"missionPoints",
                    obj({{"points", 10'000}, {"playerMission", true}, {"brotherhoodMission", true}})}}));
  const auto letters = [&](const char* type) {
    std::vector<XSONObject> found;
    const auto update = emperor.heartbeat()["playerUpdate"];
    if (update["newMsg"].b())
      for (const auto& [none, letter] : update["messages"])
        if (letter["msgType"].str("") == type) found.push_back(letter);
    return found;
  };
  const auto before = letters("SoloMission").size();
  const auto token = [&] {
    const auto winners = server.player("emperor")["councils"]["current"]["policies"]["nationMission"];
    return winners[winners["1"].str() + "Token"].str("");
  };
  server.advance(23 * hour);
  EXPECT_EQ(letters("SoloMission").size(), before) << "a mission lasts a day";
  server.advance(2 * hour);
  const auto first = token();
  const auto solo = letters("SoloMission");
  ASSERT_EQ(solo.size(), before + 1);
  EXPECT_EQ(solo.back()["rank"].str(), "1");
  EXPECT_EQ(solo.back()["rewards"]["gem"].n(), 60);
  const auto together = letters("BroMission").back();
  EXPECT_EQ(together["moneyRewards"].str(), "50000");
  EXPECT_EQ(together["rewards"]["material"].n(), 50'000);

  // In the next runs only computer players have points, but they always do.
  server.advance(72 * hour);
  EXPECT_TRUE(letters("SoloMission").empty()) << "of the last two days";
  EXPECT_GE(emperor.ask("GetMissionRanks")["missionPlayerRank"][19]["score"].n(), 20);
  EXPECT_NE(token(), first) << "each nation's prize is paid once a token";

  // A new player gets no prize for an earlier victory of the nation.
  EXPECT_EQ(guest.enrollGuest()["player"]["playerInfo"]["activeNationToken"].str(), token());
  EXPECT_NE(token(), "");
}

TEST_F(RanksTest, ComputerPlayersFightForTheirPlaces) {
  TestClient client(server);
  client.enrollGuest();
  const auto ranks = [&] { return client.ask("GetRank", obj({{"v3", true}, {"nation", "US"}})); };
  const auto before = ranks();
  server.advance(24 * hour);
  const auto after = ranks();
  for (const char* list : {"playerRank", "arenaRank"}) {
    int moved = 0;
    for (int k = 0; k < before[list].Count(); ++k)
      moved += before[list][k]["username"].str() != after[list][k]["username"].str();
    EXPECT_GT(moved, before[list].Count() / 4) << list;
  }
}

TEST_F(RanksTest, ListsAreFullFromTheStart) {
  TestClient client(server);
  client.enrollGuest();
  const auto ranks = client.ask("GetRank", obj({{"v3", true}, {"nation", "US"}}));
  for (const char* list : {"playerRank", "arenaRank"}) EXPECT_GE(ranks[list].Count(), 20) << list;
  for (const char* list : {"brotherhoodRank", "worldDominationRank"})
    EXPECT_EQ(ranks[list].Count(), 12) << list;
  EXPECT_GT(ranks["playerHonorRank"].n(), 1);
  const auto missions = client.ask("GetMissionRanks");
  EXPECT_GE(missions["missionPlayerRank"].Count(), 20);
  const auto cities = client.ask(
      "GetCitiesData", obj({{"query", obj({{"NearbyUCIDList", XSONObject::arr()}})}}))["citiesData"];
  EXPECT_EQ(cities["majorCitiesData"].Count(), 80);
  const auto arena = client.ask("ArenaMatch")["oppPlayers"];
  EXPECT_EQ(arena["arenaRank"].n(), 123);
  EXPECT_EQ(arena["matchData"].Count(), 5);
  EXPECT_EQ(client.ask("GetExpeditionMatch", obj({{"nation", "US"}}))["oppPlayers"].Count(), 6);
}

}  // namespace
}  // namespace game
