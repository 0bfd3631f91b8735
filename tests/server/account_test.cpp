#include "server_test.h"

namespace game {
namespace {

using AccountTest = ServerTest;

TEST_F(AccountTest, ALoginEndsTheSessionOnAnotherDevice) {
  TestClient first(server), second(server);
  first.enroll("Ada", "secret1");
  ASSERT_EQ(resultOf(second.login("Ada", "secret1")), "success");
  EXPECT_EQ(resultOf(first.heartbeat()), "failedmultiLogin");
  EXPECT_EQ(resultOf(second.heartbeat()), "success");
}

// A first heartbeat lists the runs that its save file knows. Save files older than that list are judged by
// their clock, which may be ahead of what they know.
TEST_F(AccountTest, ADeviceMustResyncAfterAnotherHasPlayed) {
  const auto uuid = TestClient(server).enroll("Ada", "secret1")["player"]["playerInfo"]["uuid"].str();
  const auto begin = [&](const TestClient& run, const XSONObject& told) {
    auto device = run;
    device.uuid = uuid;
    device.password = "secret1";
    const auto answer = device.firstHeartbeat(told);
    return answer.HasField("needResync") ? "missed" : answer["request"].str();
  };
  const auto runs = [&](std::initializer_list<std::string> known) {
    auto all = obj();
    for (const auto& run : known) all.SetField(run, 1);
    return obj({{"lastRuns", all}, {"lastServerTime", server.now()}});
  };
  const auto last = [&] { return server.player("Ada")["playerInfo"]["lastRuns"].keyAt(0); };
  const auto enrolled = last();

  const TestClient phone(server), tablet(server), phoneAgain(server);
  EXPECT_EQ(begin(phone, runs({enrolled, phone.session})), "success");
  // The tablet's first heartbeat crosses the phone's, which was faster.
  EXPECT_EQ(begin(tablet, runs({enrolled, tablet.session})), "missed");
  EXPECT_EQ(last(), phone.session);
  // The phone has not got the answer, and its player has restarted the game.
  EXPECT_EQ(begin(phoneAgain, runs({enrolled, phone.session, phoneAgain.session})), "success");
  EXPECT_EQ(begin(phone, runs({enrolled, phone.session})), "missed") << "it was under way for long";
  EXPECT_EQ(last(), phoneAgain.session);

  // The phone's last save was never written.
  const auto old = runs({enrolled, phoneAgain.session}), later = old.clone();
  later["lastRuns"].SetField(phoneAgain.session, 2);
  EXPECT_EQ(begin(phoneAgain, later), "success");
  EXPECT_EQ(begin(phoneAgain, old), "missed");

  const auto now = server.now();
  EXPECT_EQ(begin(tablet, obj({{"lastServerTime", now}})), "success");
  EXPECT_EQ(begin(phone, obj({{"lastServerTime", now - 1}})), "missed");
}

// The body of "BindAccount", with which a guest takes a name.
XSONObject ada() {
  return obj({{"username", "Ada"},
              {"password", "secret1"},
              {"nation", "FR"},
              {"invitationCode", ""},
              {"latitude", 1},
              {"longitude", 2}});
}

TEST_F(AccountTest, AGuestTakesAName) {
  TestClient client(server);
  client.enrollGuest();
  const auto body = ada();
  auto taken = ada();
  taken.SetField("username", TestClient(server).enrollGuest()["player"]["playerInfo"]["username"]);
  EXPECT_EQ(resultOf(client.ask("BindAccount", taken)), "failedusernameTaken");
  EXPECT_FALSE(client.ask("BindAccount", body.clone())["isAuto"].b());
  EXPECT_EQ(server.player("Ada")["playerInfo"]["nation"].str(), "FR");
  server.advance(2 * minute);
  EXPECT_EQ(resultOf(client.ask("BindAccount", body.clone())), "failedalreadyBind");
  EXPECT_EQ(resultOf(TestClient(server).login("Ada", "secret1")), "success");
}

// The client repeats the command when its answer was lost.
TEST_F(AccountTest, ARetryReturnsTheNewPasswordThoughItIsNotStored) {
  TestClient client(server);
  client.enrollGuest();
  auto body = ada();
  body.SetField("syncKey", "a name");
  for (int k = 0; k < 2; ++k)
    EXPECT_EQ(client.ask("BindAccount", body.clone())["password"].str(""), "secret1");
  const auto record = *engine::Files(folder.path).read("accounts/" + client.uuid + ".json");
  EXPECT_EQ(record.find("secret1"), std::string::npos);
}

TEST_F(AccountTest, AnInvitationIsRewardedOnceOnBothSides) {
  TestClient ada(server), bob(server);
  ada.enroll("Ada", "secret1");
  bob.enroll("Bob", "secret2");
  const auto name = [&](const char* host) {
    return resultOf(bob.ask("SetInvitation", obj({{"invitationCode", host}})));
  };
  EXPECT_EQ(name("Bob"), "failedunknownCode");
  EXPECT_EQ(name("Ada"), "success");
  for (const char* host : {"Ada", "captain"}) EXPECT_EQ(name(host), "failedunknownCode") << host;
  for (auto* who : {&ada, &bob}) {
    const auto letters = who->heartbeat()["playerUpdate"]["messages"];
    ASSERT_EQ(letters.Count(), 1);
    EXPECT_EQ(letters[0]["rewards"]["gem"].n(), 20);
  }
}

TEST_F(AccountTest, AGuestsNewNameAppearsInTheBrotherhood) {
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
