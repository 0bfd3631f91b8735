#include "server_test.h"

namespace game {
namespace {

class ShopTest : public ServerTest {
 protected:
  ShopTest() { ada.enroll("Ada", "secret1"); }

  std::string buy(XSONObject order) {
    order.Merge(obj({{"pkg", "midGemPkg"}, {"method", "card"}}));
    return resultOf(ada.ask("QorPurchase", order));
  }
  // The letters that the player has got since the last call.
  std::vector<XSONObject> news() {
    std::vector<XSONObject> letters;
    auto umids = XSONObject::arr();
    const auto update = ada.heartbeat()["playerUpdate"];
    if (update["newMsg"].b())
      for (const auto& [none, letter] : update["messages"]) {
        letters.push_back(letter);
        umids.Add(letter["umid"].str());
      }
    ada.ask("ConfirmMessage", obj({{"confirmedMessages", umids}}));
    return letters;
  }

  TestClient ada{server};
};

TEST_F(ShopTest, APackageBringsWhatTheShopPromises) {
  EXPECT_EQ(buy(obj({{"orderID", "a"}, {"cardData", obj({{"cardNumber", "4000000000000000"}})}})),
            "failedverificationFailed");
  EXPECT_EQ(buy(obj({{"orderID", "a"}})), "success");
  EXPECT_EQ(buy(obj({{"orderID", "a"}})), "success");  // a retry: its answer was lost
  const auto first = news();
  ASSERT_EQ(first.size(), 1u);
  EXPECT_EQ(first[0]["rewards"]["gem"].n(), 1100);
  EXPECT_EQ(first[0]["rewards"]["vipPoints"].n(), 550);
  const auto info = server.player("Ada")["playerInfo"];  // as another device gets it
  EXPECT_TRUE(info["firstPurchased"].b());
  EXPECT_TRUE(info["midGemPkgPurchased"].b());

  // The council adds 10 percent, and so does payment by card.
  server.advance(24 * hour);
  for (int k = 0; k < 2; ++k) EXPECT_EQ(buy(obj({{"tokenID", "t"}})), "success");  // a token pays once
  EXPECT_EQ(buy(obj({{"orderID", "a"}})), "success");                              // and so does an order
  const auto second = news();
  ASSERT_EQ(second.size(), 1u);
  EXPECT_EQ(second[0]["rewards"]["gem"].n(), 660);
}

TEST_F(ShopTest, APurchaseBringsGemsToTheBuyersBrotherhood) {
  TestClient emperor(server), captain(server);
  emperor.login("emperor", "secret");
  captain.login("captain", "secret");
  const auto gifts = [](TestClient& who) {
    int64_t gems = 0;
    for (const auto& [none, letter] : who.heartbeat()["playerUpdate"]["messages"])
      if (letter["msgType"].str("") == "BroPurchaseRewards") gems += letter["rewards"]["gem"].n();
    return gems;
  };
  const auto before = gifts(emperor);
  captain.ask("QorPurchase", obj({{"pkg", "midGemPkg"}, {"orderID", "a"}}));
  EXPECT_EQ(gifts(emperor), before + 5);
  EXPECT_EQ(gifts(captain), 0);
}

TEST_F(ShopTest, ShieldsHaveACooldown) {
  const auto shield = [&] { return resultOf(ada.ask("Protect", obj({{"mode", "start"}, {"addHours", 8}}))); };
  EXPECT_EQ(shield(), "success");
  server.advance(12 * hour - 1);
  EXPECT_EQ(shield(), "failednotAllowed");
  server.advance(1);
  EXPECT_EQ(shield(), "success");
}

}  // namespace
}  // namespace game
