#include "server_test.h"

namespace game {
namespace {

using WorldTest = ServerTest;

TEST_F(WorldTest, EverythingSurvivesARestart) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  client.heartbeat(obj({{"gem", 77}, {"lastServerTime", server.now()}}));
  const auto before = server.player("Ada");
  server.stop();
  server.start();
  EXPECT_FALSE(client.heartbeat().exists());  // its session is gone
  auto after = server.player("Ada");
  after["playerInfo"].SetField("serverTime", before["playerInfo"]["serverTime"].n());
  for (const auto& [name, section] : before) EXPECT_EQ(section.ToString(), after[name].ToString()) << name;
  TestClient again(server);
  EXPECT_EQ(again.login("Ada", "secret1")["player"]["playerInfo"]["permKey"].str(),
            before["playerInfo"]["permKey"].str());
}

TEST_F(WorldTest, ARestartNeverSetsTheClockBack) {
  server.advance(50 * hour);
  const auto before = server.now();
  server.stop();
  server.start();
  EXPECT_GE(server.now(), before);
  EXPECT_LT(server.now(), before + minute);
}

TEST_F(WorldTest, OtherSettingsReachPlayersUnderANewVersion) {
  const auto version = [](const ServerOptions& options) {
    Server world(options);
    world.start();
    return world.player("captain")["gameSettings"]["version"].n();
  };
  const Folder other;
  EXPECT_EQ(version({.state = other.path}), 1);
  EXPECT_EQ(version({.state = other.path}), 1);
  EXPECT_EQ(version({.state = other.path, .shortTimes = 100}), 2);
  EXPECT_EQ(version({.state = other.path}), 3);
}

}  // namespace
}  // namespace game
