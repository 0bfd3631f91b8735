#include "data/elements.h"
#include "server_test.h"

namespace game {
namespace {

using SpendingTest = ServerTest;

TEST_F(SpendingTest, SomethingSpentIsTakenOffOnce) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  const auto spend = [&] {
    return requestOf(
        client.ask("UploadSyncData",
                   obj({{"syncKey", "k1"},
                        {"reduceData", obj({{"usedGem", 100}, {"resource", obj({{"money", 500}})}})}})));
  };
  EXPECT_EQ(spend(), "success");
  EXPECT_EQ(spend(), "success");
  EXPECT_EQ(server.player("Ada")["playerInfo"]["gem"].n(), 400);
  EXPECT_EQ(server.player("Ada")["playerInfo"]["money"]["curPoints"].n(), 19500);
  // Half a booking is none.
  client.ask(
      "UploadSyncData",
      obj({{"syncKey", "k2"}, {"reduceData", obj({{"usedGem", 100}, {"item", obj({{"item99", 1}})}})}}));
  EXPECT_EQ(server.player("Ada")["playerInfo"]["gem"].n(), 400);

  // The balance of a heartbeat is without what its keys stand for.
  client.heartbeat(obj({{"gem", 300}, {"syncKeys", obj({{"k3", server.now()}})}}));
  client.ask("UploadSyncData", obj({{"syncKey", "k3"}, {"reduceData", obj({{"usedGem", 100}})}}));
  EXPECT_EQ(server.player("Ada")["playerInfo"]["gem"].n(), 300);

  const auto messages = client.heartbeat()["playerUpdate"]["messages"];
  ASSERT_EQ(messages.Count(), 1);
  EXPECT_EQ(messages[0]["syncKey"].str(), "k1");
  client.ask("ConfirmMessage", obj({{"confirmedMessages", XSONObject::arr({messages[0]["umid"].str()})}}));
  EXPECT_FALSE(client.heartbeat()["playerUpdate"]["newMsg"].b());
}

// The phone's order was carried out right before the tablet took its place: its price is still paid, once,
// and the tablet hears of it. Nothing else counts that the phone tells.
TEST_F(SpendingTest, AnOrderIsPaidThoughAnotherDeviceTakesOver) {
  TestClient phone(server), tablet(server);
  phone.login("emperor", "secret");
  const auto said =
      phone.ask("BrotherhoodAnnounce", obj({{"announcement", "Tonight"}, {"syncKey", "order1"}}));
  EXPECT_EQ(said["request"].str(), "success");
  tablet.login("emperor", "secret");
  const auto gems = [&] { return server.player("emperor")["playerInfo"]["gem"].n(); };
  const auto tell = [&](const char* key) {
    return requestOf(phone.ask(
        "UploadSyncData",
        obj({{"syncKey", key}, {"sessionID", phone.session}, {"reduceData", obj({{"usedGem", 100}})}})));
  };
  const auto before = gems();
  EXPECT_EQ(tell("order2"), "failedmultiLogin");
  for (int k = 0; k < 2; ++k) EXPECT_EQ(tell("order1"), "success");
  EXPECT_EQ(gems(), before - 100);
  const auto messages = tablet.heartbeat()["playerUpdate"]["messages"];
  EXPECT_TRUE(elementWith(messages, "syncKey", "order1").exists());
}

}  // namespace
}  // namespace game
