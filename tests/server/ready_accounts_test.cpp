#include "server_test.h"

namespace game {
namespace {

using ReadyAccountsTest = ServerTest;

TEST_F(ReadyAccountsTest, ReadyAccountsShowTheGameFromItsMiddleAndItsEnd) {
  TestClient client(server);
  EXPECT_EQ(resultOf(client.login("emperor", "guess")), "failedauthenticationFailed");
  const auto emperor = client.login("emperor", "secret")["player"];
  EXPECT_EQ(emperor["playerInfo"]["palaceLv"].n(), 10);
  EXPECT_EQ(emperor["brotherhood"]["president"].str(), "emperor");
  EXPECT_TRUE(emperor["Units"]["ModernHeavy"]["unlock"].b());
  EXPECT_EQ(emperor["battles"]["attackReports"].Count(), 5);
  for (const auto& [none, report] : emperor["battles"]["attackReports"])
    EXPECT_EQ(report["defenderPlayerInfo"]["battleID"].exists(), report["mode"].str() == "campaign");
  int revenges = 0;
  for (const auto& [none, report] : emperor["battles"]["defenseReports"])
    if (report["isBroRevenge"].b(false)) revenges += report["attackerPlayerInfo"]["brotherhoodIcon"].exists();
  EXPECT_EQ(revenges, 1);
  const auto onTheMap = emperor["battles"]["arenaReports"];
  ASSERT_EQ(onTheMap.Count(), 3);  // the newest first: defended, lost, won
  EXPECT_EQ(onTheMap[0]["defenderName"].str(), "emperor");
  for (int k = 0; k < 3; ++k) EXPECT_EQ(onTheMap[k]["stars"].n() > 0, k == 2) << k;
  EXPECT_EQ(emperor["units"]["heavyInfantry"]["currentPowerPercent"].n(), 50);
  EXPECT_EQ(emperor["units"]["airForce"]["miss"].n(), 30);  // 20 of these are from civilizations
  EXPECT_EQ(emperor["brotherhood"]["barrackLv"].n(), 10);
  EXPECT_GE(emperor["brotherhood"]["lv"].n(), 10);
  EXPECT_EQ(emperor["brotherhood"]["applicants"].Count(), 2);
  EXPECT_EQ(client.ask("ArenaMatch")["oppPlayers"]["arenaRank"].n(), 3);
  EXPECT_GE(client.heartbeat()["playerUpdate"]["messages"].Count(), 12);
  const auto captain = server.player("captain");
  EXPECT_EQ(captain["brotherhood"]["members"][captain["playerInfo"]["uuid"].str()]["officer"].n(), 1);
  EXPECT_EQ(server.player("settler")["buildings"]["palaceLv"].n(), 1);
}

TEST_F(ReadyAccountsTest, ReadyAccountsAreNotRaidedBeforeSomebodyPlaysThem) {
  server.advance(5 * 24 * hour);
  TestClient client(server);
  client.login("emperor", "secret");
  EXPECT_EQ(client.heartbeat()["playerUpdate"]["newBattles"].Count(), 0);
  server.advance(24 * hour);
  EXPECT_GT(client.heartbeat()["playerUpdate"]["newBattles"].Count(), 0);
}

// The damaged file is kept, so that the account can be restored.
TEST_F(ReadyAccountsTest, ADamagedAccountDoesNotResetTheOthers) {
  TestClient client(server);
  client.login("captain", "secret");
  client.heartbeat(obj({{"gem", 77}}));
  const auto file = "accounts/" + server.player("emperor")["playerInfo"]["uuid"].str() + ".json";
  server.stop();
  const engine::Files files(folder.path);
  const auto whole = *files.read(file);
  const auto with = [&](std::string_view old, std::string_view other) {
    auto text = whole;
    return text.replace(text.find(old), old.size(), other);
  };
  for (const auto& damaged :
       {std::string(), whole.substr(0, whole.size() / 2), with(R"("gem":)", R"("gem":99999999999999999999)"),
        with(R"("username":"emperor")", R"("name":"emperor")"), with(R"("passwordHash":)", R"("hash":)"),
        with(R"("palaceLv":)", R"("palaceLv";)"), with(R"("umid":)", R"("umid";)")}) {
    files.write(file, damaged);
    restartServer();
    EXPECT_EQ(server.player("captain")["playerInfo"]["gem"].n(), 77);
    EXPECT_EQ(resultOf(TestClient(server).login("emperor", "secret")), "failedauthenticationFailed");
    server.stop();
    EXPECT_EQ(files.read(file + ".damaged"), damaged);
    files.remove(file + ".damaged");
  }
  files.write(file, whole);
  restartServer();
  EXPECT_EQ(resultOf(TestClient(server).login("emperor", "secret")), "success");
}

// Older worlds keep answers as strings, whose quotes break the file.
TEST_F(ReadyAccountsTest, AccountsOfOlderWorldsOpenAtEachStart) {
  const auto file = "accounts/" + server.player("emperor")["playerInfo"]["uuid"].str() + ".json";
  server.stop();
  const engine::Files files(folder.path);
  auto text = *files.read(file);
  constexpr std::string_view none = R"("answers":{})";
  text.replace(text.find(none), none.size(),
               R"("answers":{"ServiceShop a1":"{"request":"success","content":"Hello, you"}"})");
  files.write(file, text);
  for (int start = 1; start <= 2; ++start) {
    restartServer();
    EXPECT_EQ(resultOf(TestClient(server).login("emperor", "secret")), "success") << start;
    server.stop();
  }
}

}  // namespace
}  // namespace game
