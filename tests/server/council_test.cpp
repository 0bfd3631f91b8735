#include "server_test.h"

namespace game {
namespace {

using CouncilTest = ServerTest;

TEST_F(CouncilTest, TheFirstSeatOfTheCouncilActivatesPolicies) {
  TestClient emperor(server), guest(server);
  emperor.login("emperor", "secret");
  guest.enrollGuest();
  const auto activate = [](TestClient& who, const char* policy) {
    return who.ask("CouncilActivatePolicy", obj({{"policyID", policy}}));
  };
  EXPECT_EQ(resultOf(activate(guest, "policy5")), "failednotAllowed");
  guest.ask("BrotherhoodRegister", obj({{"brotherhoodName", "Owls"},
                                        {"brotherhoodIcon", "bro3"},
                                        {"brotherhoodNation", "US"},
                                        {"brotherhoodDesc", ""}}));
  EXPECT_EQ(resultOf(activate(guest, "policy5")), "failednotAllowed") << "president, but without a seat";
  EXPECT_EQ(resultOf(guest.ask("CouncilDonateCiv", obj({{"count", 1}}))), "failednotAllowed");
  const auto fifth = activate(emperor, "policy5")["councils"]["current"]["policies"]["policy5"];
  EXPECT_EQ(fifth["status"].n(), 1);
  EXPECT_EQ(fifth["funcEnd"].n(), server.now() + 7 * 24 * hour);
  EXPECT_EQ(resultOf(activate(emperor, "policy5")), "failednotAllowed") << "it is in force";
  EXPECT_EQ(resultOf(activate(emperor, "policy6")), "failednotAllowed") << "there is too little respect";
  const auto stock = [&] { return server.player("emperor")["brotherhood"]["civilizationRes"].n(); };
  const auto before = stock();
  EXPECT_EQ(resultOf(emperor.ask("CouncilDonateCiv", obj({{"count", before + 1}}))), "failednotAllowed");
  const auto seat =
      emperor.ask("CouncilDonateCiv", obj({{"count", 300}}))["councils"]["current"]["brotherhoods"][0];
  EXPECT_EQ(seat["civPoints"].n(), 300);
  EXPECT_EQ(stock(), before - 300);
  // There is enough knowledge by now, but policy 6 comes first.
  EXPECT_EQ(resultOf(activate(emperor, "policy7")), "failednotAllowed");
  const auto respect =
      guest.ask("CouncilDonateRespect", obj({{"count", 1}}))["councils"]["current"]["respect"].n();
  EXPECT_EQ(guest.ask("CouncilDonateRespect", obj({{"count", 1}}))["councils"]["current"]["respect"].n(),
            respect + 1);
  server.advance(8 * 24 * hour);  // policy 5 ends, those that the world began with go on
  const auto policies = server.player("emperor")["councils"]["current"]["policies"];
  EXPECT_TRUE(policies["policy5"]["status"].n() == 0 ||
              policies["policy5"]["funcStart"].n() >= fifth["funcEnd"].n());
  EXPECT_EQ(policies["policy2"]["status"].n(), 1);
  EXPECT_EQ(policies["policy2"]["funcNum"].n(), 10);  // percent
}

// The server looks once an hour whether the missions are over. The president may start one anew before.
TEST_F(CouncilTest, AMissionThatThePresidentStartsAnewHasPaidItsWinners) {
  const auto mission = [&] { return server.player("emperor")["councils"]["current"]["policies"]["policy4"]; };
  const auto end = mission()["funcEnd"].n();
  stopServerFor(90 * minute);  // from now on it looks half an hour later
  server.advance(end + minute - server.now());
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  emperor.ask("UploadMissionPoints",
              obj({{"missionPoints", obj({{"points", 10'000}, {"playerMission", true}})}}));
  EXPECT_EQ(resultOf(emperor.ask("CouncilActivatePolicy", obj({{"policyID", "policy4"}}))), "success");
  const auto run = mission()["funcNum"].n();
  std::string prize;
  for (const auto& [unused, letter] : emperor.heartbeat()["playerUpdate"]["messages"])
    if (letter["msgType"].str("") == "SoloMission") prize = letter["rewards"].ToString();
  EXPECT_EQ(prize, R"({"gem":60})");
  server.advance(hour);
  EXPECT_EQ(mission()["funcNum"].n(), run);
}

TEST_F(CouncilTest, TheCouncilHasAHistoryAndGrowsWithoutThePlayer) {
  const auto councils = [&] { return server.player("emperor")["councils"]; };
  EXPECT_EQ(councils()["history"].Count(), 3);
  EXPECT_EQ(councils()["current"]["brotherhoods"][0]["brotherhoodInfo"]["president"].str(), "emperor");
  stopServerFor(48 * hour);
  // The next policy with a bonus needs this much respect.
  EXPECT_GE(councils()["current"]["respect"].n(),
            councils()["current"]["policies"]["policy6"]["requireNum"].n());
  EXPECT_GT(councils()["current"]["civPoints"].n(), 500);
  server.advance(4 * 24 * hour);  // the council's last day
  EXPECT_EQ(councils()["current"]["policies"]["policy13"]["status"].n(), 1) << "nobody plays emperor";
  EXPECT_GT(councils()["current"]["respect"].n(),
            councils()["current"]["policies"]["policy16"]["requireNum"].n());
  server.advance(24 * hour + minute);  // a new council
  EXPECT_LT(councils()["current"]["respect"].n(), 600);
}

// The president plays once a day, a little later each time, and the server runs only then.
TEST_F(CouncilTest, PoliciesAreLeftToAPresidentWhoPlaysDaily) {
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  emperor.heartbeat(obj({{"lastServerTime", server.now()}}));
  stopServerFor(24 * hour + minute);
  EXPECT_EQ(server.player("emperor")["councils"]["current"]["policies"]["policy5"]["status"].n(), 0);
}

}  // namespace
}  // namespace game
