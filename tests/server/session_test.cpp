#include "server/base/session.h"

#include "data/ciphers.h"
#include "server_test.h"

namespace game {
namespace {

using SessionTest = ServerTest;

TEST_F(SessionTest, AGuestGetsACompleteTree) {
  TestClient client(server);
  const auto player = client.enrollGuest("DE")["player"];
  const std::vector<std::string> sections = {
      "playerInfo",  "interact",        "units",         "bet",          "scrolls",
      "brotherhood", "campaigns",       "tasks",         "strategies",   "citiesCache",
      "intel",       "compoundScrolls", "missions",      "gameSettings", "buildings",
      "councils",    "battles",         "items",         "buff",         "civilizations",
      "Strategies",  "CompoundScrolls", "Civilizations", "Tasks",        "Units",
      "Campaigns",   "Scrolls",         "Buildings"};
  EXPECT_EQ(player.keys(), sections);
  EXPECT_EQ(player["playerInfo"]["nation"].str(), "DE");
  EXPECT_EQ(player["playerInfo"]["palaceLv"].n(), 1);
  EXPECT_EQ(player["buildings"]["buildingCount"].n(), 4);
  EXPECT_TRUE(player["Units"]["Swordsman"]["unlock"].b());
  EXPECT_FALSE(player["Units"]["Archer"]["unlock"].b());
}

TEST_F(SessionTest, OnlyTheLatestVersionMayPlay) {
  const Folder other;
  Server strict({.state = other.path, .latestVersion = "1.1", .latestUrl = "https://example.org/new"});
  strict.start();
  TestClient client(strict);
  const auto hello = [&](const char* version) {
    return client.exchange(XSONObject::obj({{"c", "bluemoon"}, {"v", version}})).header;
  };
  EXPECT_TRUE(hello("1.1")["versionAllow"].b());
  EXPECT_FALSE(hello("1.0")["versionAllow"].b());
  EXPECT_EQ(hello("1.0")["lastestURL"].str(), "https://example.org/new");
}

TEST_F(SessionTest, ANewcomerMayBeginOnAnEmptyGround) {
  const Folder other;
  Server empty({.state = other.path, .readyCity = false});
  empty.start();
  const auto player = TestClient(empty).enrollGuest()["player"];
  EXPECT_EQ(player["buildings"]["buildingCount"].n(), 0);
  EXPECT_FALSE(player["playerInfo"]["tutorialFinished"].b());
}

// Their sessions have no account until the players have logged in.
TEST(Sessions, NewcomersDoNotEndEachOthers) {
  server::Sessions all;
  for (int k = 0; k < 10'000; ++k) all.open(0).account = "a player who has left";
  const auto first = all.open(10 * minute).id;
  all.open(10 * minute);
  EXPECT_TRUE(all.find(first, 10 * minute));
}

TEST_F(SessionTest, ALateRequestIsIgnoredAfterNewerOnes) {
  TestClient client(server);
  client.enrollGuest();
  const auto setGems = [&](int number, int gems) {
    const auto body = XSONObject::obj({{"serviceClass", "ServiceUpdateGem"},
                                       {"uuid", client.uuid},
                                       {"password", client.password},
                                       {"gem", gems}});
    client.exchange(XSONObject::obj({{"c", "bluebird"}, {"i", client.session}, {"n", number}}),
                    encodeBody(body, client.key));
    return server.player(client.username)["playerInfo"]["gem"].n();
  };
  EXPECT_EQ(setGems(108, 30), 30);
  EXPECT_EQ(setGems(107, 50), 30);
  EXPECT_EQ(setGems(109, 20), 20);
}

TEST_F(SessionTest, DataFilesMatchTheirChecksums) {
  TestClient client(server);
  for (const char* name :
       {"citiesHash", "countriesArray", "countriesHash", "countryCityMap", "countryCapitalMap"}) {
    const auto body =
        encodeBody(XSONObject::obj({{"serviceClass", "ServiceGetFile"}, {"fileName", name}}), client.key);
    const auto file =
        client.exchange(XSONObject::obj({{"c", "bluebird"}, {"i", client.session}, {"b", 1}}), body);
    EXPECT_EQ(file.header["fileName"].str(), name);
    EXPECT_EQ(md5(file.body), client.keyAnswer[std::string(name) + "MD5"].str());
    const auto plain = gunzip(aesDecrypt(file.body, client.keyAnswer["fileKey"].str()).value(), 1 << 20);
    EXPECT_GT(XSONObject::Parse(plain.value()).Count(), 0);
  }
}

}  // namespace
}  // namespace game
