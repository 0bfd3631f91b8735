#include "server_test.h"

namespace game {
namespace {

using AccountTest = ServerTest;

TEST_F(AccountTest, TheSecondDeviceEndsTheFirst) {
  TestClient first(server);
  const auto tree = first.enroll("Ada", "secret1")["player"];
  const auto began = tree["playerInfo"]["lastServerTime"].n();
  server.advance(minute);
  TestClient second(server);
  ASSERT_EQ(requestOf(second.login("Ada", "secret1")), "success");
  EXPECT_EQ(requestOf(first.heartbeat()), "failedmultiLogin");
  EXPECT_EQ(requestOf(second.heartbeat(obj({{"gem", 3}, {"lastServerTime", server.now()}}))), "success");

  // The first comes back with what it knew before: it must fetch the tree, and changes nothing.
  TestClient again(server);
  again.uuid = first.uuid;
  again.password = "secret1";
  EXPECT_TRUE(again.firstHeartbeat(obj({{"gem", 500}, {"lastServerTime", began}})).HasField("needResync"));
  EXPECT_EQ(server.player("Ada")["playerInfo"]["gem"].n(), 3);
}

TEST_F(AccountTest, AGuestTakesAName) {
  TestClient client(server);
  client.enrollGuest();
  const auto body = obj({{"username", "Ada"},
                         {"password", "secret1"},
                         {"nation", "FR"},
                         {"invitationCode", ""},
                         {"latitude", 1},
                         {"longitude", 2}});
  EXPECT_FALSE(client.ask("BindAccount", body.clone())["isAuto"].b());
  EXPECT_EQ(server.player("Ada")["playerInfo"]["nation"].str(), "FR");
  server.advance(2 * minute);
  EXPECT_EQ(requestOf(client.ask("BindAccount", body.clone())), "failedalreadyBind");
  EXPECT_EQ(requestOf(TestClient(server).login("Ada", "secret1")), "success");
}

TEST_F(AccountTest, AGuestTakesHisNewNameIntoHisBrotherhood) {
  TestClient client(server);
  client.enrollGuest();
  const auto ubid =
      client.ask("BrotherhoodRegister", obj({{"brotherhoodName", "Owls"},
                                             {"brotherhoodIcon", "bro3"},
                                             {"brotherhoodNation", "US"},
                                             {"brotherhoodDesc", "Hi"}}))["brotherhoodData"]["ubid"];
  ASSERT_TRUE(ubid.exists());
  client.ask("BindAccount", obj({{"username", "Ada"},
                                 {"password", "secret1"},
                                 {"nation", "FR"},
                                 {"invitationCode", ""},
                                 {"latitude", 1},
                                 {"longitude", 2}}));
  const auto brotherhood = server.player("Ada")["brotherhood"];
  EXPECT_EQ(brotherhood["president"].str(), "Ada");
  EXPECT_EQ(brotherhood["members"][client.uuid]["memberName"].str(), "Ada");
}

}  // namespace
}  // namespace game
