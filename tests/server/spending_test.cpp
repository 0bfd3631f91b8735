#include "data/elements.h"
#include "server_test.h"

namespace game {
namespace {

using SpendingTest = ServerTest;

TEST_F(SpendingTest, APriceIsSubtractedOnce) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  const auto spend = [&] {
    return resultOf(
        client.ask("UploadSyncData",
                   obj({{"syncKey", "k1"},
                        {"reduceData", obj({{"usedGem", 100}, {"resource", obj({{"money", 500}})}})}})));
  };
  EXPECT_EQ(spend(), "success");
  EXPECT_EQ(spend(), "success");
  EXPECT_EQ(server.player("Ada")["playerInfo"]["gem"].n(), 400);
  EXPECT_EQ(server.player("Ada")["playerInfo"]["money"]["curPoints"].n(), 19500);
  // If one part of a price cannot be subtracted, nothing is.
  client.ask(
      "UploadSyncData",
      obj({{"syncKey", "k2"}, {"reduceData", obj({{"usedGem", 100}, {"item", obj({{"item99", 1}})}})}}));
  EXPECT_EQ(server.player("Ada")["playerInfo"]["gem"].n(), 400);

  // A heartbeat's balance is already without the prices of its `syncKeys`.
  client.heartbeat(obj({{"gem", 300}, {"syncKeys", obj({{"k3", server.now()}})}}));
  client.ask("UploadSyncData", obj({{"syncKey", "k3"}, {"reduceData", obj({{"usedGem", 100}})}}));
  EXPECT_EQ(server.player("Ada")["playerInfo"]["gem"].n(), 300);

  const auto messages = client.heartbeat()["playerUpdate"]["messages"];
  ASSERT_EQ(messages.Count(), 1);
  EXPECT_EQ(messages[0]["syncKey"].str(), "k1");
  client.ask("ConfirmMessage", obj({{"confirmedMessages", XSONObject::arr({messages[0]["umid"].str()})}}));
  EXPECT_FALSE(client.heartbeat()["playerUpdate"]["newMsg"].b());

  // Honour is in no heartbeat.
  client.heartbeat(obj({{"syncKeys", obj({{"k4", server.now()}})}}));
  client.ask("UploadSyncData", obj({{"syncKey", "k4"}, {"reduceData", obj({{"honor", 7}})}}));
  EXPECT_EQ(server.player("Ada")["battles"]["gloryMedals"].n(), 93);
}

// An order contains its price, which is paid once however often the phone sends it. The tablet that takes
// over is told of it.
TEST_F(SpendingTest, AnOrderIsPaidThoughAnotherDeviceTakesOver) {
  TestClient phone(server), tablet(server);
  phone.login("emperor", "secret");
  const auto gems = [&] { return server.player("emperor")["playerInfo"]["gem"].n(); };
  const auto before = gems();
  const auto ask = [&](const char* service, const char* key) {
    return resultOf(phone.ask(service, obj({{"announcement", "Tonight"},
                                            {"syncKey", key},
                                            {"sessionID", phone.session},
                                            {"reduceData", obj({{"usedGem", 100}})}})));
  };
  for (const char* service : {"BrotherhoodAnnounce", "BrotherhoodAnnounce", "UploadSyncData"})
    EXPECT_EQ(ask(service, "order1"), "success");
  tablet.login("emperor", "secret");
  EXPECT_EQ(ask("UploadSyncData", "order2"), "failedmultiLogin");
  EXPECT_EQ(gems(), before - 100);
  const auto messages = tablet.heartbeat()["playerUpdate"]["messages"];
  EXPECT_TRUE(elementWith(messages, "syncKey", "order1").exists());
  // A device that does not know the order yet must not make the next one pay again.
  tablet.heartbeat(obj({{"syncKeys", obj()}}));
  EXPECT_TRUE(server.player("emperor")["playerInfo"]["syncKeys"].HasField("order1"));
}

TEST_F(SpendingTest, AnOrderCountsOnceThoughAHeartbeatWasFaster) {
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  const auto gifts = [&] { return server.player("emperor")["playerInfo"]["broDonation"].n(); };
  const auto before = gifts();
  const auto open = obj({{"entries", obj({{"playerInfo.broDonation", 1}})}});
  emperor.heartbeat(obj({{"broDonation", before + 1}, {"openOrders", obj({{"a gift", open}})}}));
  emperor.ask("BrotherhoodAnnounce", obj({{"announcement", "Tonight"},
                                          {"syncKey", "a gift"},
                                          {"reduceData", obj()},
                                          {"openOrder", open.clone()}}));
  EXPECT_EQ(gifts(), before + 1);
}

}  // namespace
}  // namespace game
