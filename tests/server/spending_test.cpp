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

}  // namespace
}  // namespace game
