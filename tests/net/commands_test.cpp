#include <gtest/gtest.h>

#include <set>

#include "tests/net/fake_peer.h"
#include "tests/net/link_client.h"

namespace game {
namespace {

class Commands : public testing::Test, public engine::Receiver, protected LinkClient {
 public:
  void noteSuccess() { ++successes; }

 protected:
  Commands() {
    r.settings.gatewayPort = peer.port();
    r.heartbeatOver = [this] { ++heartbeatsOver; };
  }

  void openSession() {
    r.init();
    steps(10);
    ASSERT_TRUE(r.sessionStarted);
    ASSERT_FALSE(r.isQueued("getServerList"));
  }

  FakePeer peer;
  int heartbeatsOver = 0, successes = 0;
};

const auto answerWith = [](FakePeer& peer, std::string json) {
  return [&peer, json](const BSONObject&, const BSONObject&) { return peer.answer(json); };
};
const auto silence = [](const BSONObject&, const BSONObject&) { return FakePeer::Reply{"", true}; };

TEST_F(Commands, AreSentInOrderOnceTheSessionIsOpen) {
  std::string answered;
  for (const char* name : {"getRankCallback", "protectStartCallback"})
    r.answers.on(name,
                 [&answered, name](BSONObject answer) { answered += name + answer["request"].str() + " "; });
  openSession();
  EXPECT_TRUE(r.queue("getRank"));
  EXPECT_FALSE(r.queue("getRank"));
  EXPECT_TRUE(r.queue("protectStart", BSONObject::obj({{"addHours", 8}})));
  EXPECT_TRUE(r.trainUnits(BSONObject::obj()));
  EXPECT_TRUE(r.trainUnits(BSONObject::obj()));
  steps(10);
  EXPECT_EQ(peer.heard(),
            "mia bluemoon sandbird ServiceGetServerList ServiceGetRank ServiceProtect ServiceTrainUnits "
            "ServiceTrainUnits ");
  EXPECT_EQ(answered, "getRankCallbacksuccess protectStartCallbacksuccess ");
  EXPECT_TRUE(r.queue("getRank"));
  EXPECT_THROW(r.queue("noSuchCommand"), std::invalid_argument);
}

TEST_F(Commands, RefusedHandshakesAreRetried) {
  const auto refuseOnce = [this](const std::string& stage) {
    peer.on(stage, [this, stage](const BSONObject&, const BSONObject&) {
      peer.on(stage, {});
      return FakePeer::Reply{encodeFrame(BSONObject::obj({{"c", "error"}}), "")};
    });
  };
  refuseOnce("mia");
  refuseOnce("bluemoon");
  r.settings.retryPause = 0;
  openSession();
  EXPECT_EQ(r.failedTimes, 2);
  EXPECT_EQ(peer.heard(), "mia mia bluemoon bluemoon sandbird ServiceGetServerList ");
}

TEST_F(Commands, AnswerInPiecesArrivesWhole) {
  const auto text = std::string(200000, 'x');
  BSONObject got;
  r.answers.on("getRankCallback", [&](BSONObject answer) { got = answer; });
  peer.on("ServiceGetRank", answerWith(peer, R"({"request":"success","text":")" + text + "\"}"));
  openSession();
  r.queue("getRank");
  steps(2);
  EXPECT_EQ(got["text"].str(), text);
}

TEST_F(Commands, EveryBrokenAnswerIsAFailureAndIsRetried) {
  openSession();
  const auto good = peer.answer(R"({"request":"success"})").bytes;
  const std::vector<std::string> broken = {
      "",                                                                      // closed at once
      good.substr(0, 3),                                                       // closed within the length
      good.substr(0, good.size() - 1),                                         // and within the body
      std::string("\xFF\xFF\xFF\xFF", 4) + good.substr(4),                     // a length that cannot be
      withLength("no frame at all"),                                           // no end of the header
      encodeFrame(BSONObject::obj({{"c", "bluebird"}}), ""),                   // no address
      peer.answer("{}", BSONObject::obj({{"xioServerURI", "here@x"}})).bytes,  // an invalid address
      good.substr(0, good.size() - 16) + std::string(16, 'z'),  // a body that does not decipher
  };
  int answers = 0;
  for (size_t k = 0; k < broken.size(); ++k) {
    peer.on("ServiceTrainUnits",
            [&, k](const BSONObject&, const BSONObject&) { return FakePeer::Reply{broken[k]}; });
    EXPECT_TRUE(r.trainUnits(BSONObject::obj()));
    steps(1);
    EXPECT_EQ(r.failedTimes, int(k) + 1) << k;
    EXPECT_TRUE(r.isQueued("trainUnits")) << k;
    peer.on("ServiceTrainUnits", [&](const BSONObject&, const BSONObject&) {
      ++answers;
      return FakePeer::Reply{good};
    });
    steps(149);
    EXPECT_EQ(answers, int(k)) << "it waits for three seconds";
    steps(3);
    EXPECT_EQ(answers, int(k) + 1);
    EXPECT_FALSE(r.isQueued("trainUnits")) << k;
  }
}

// The player notices nothing, unless the server forgets each new session, too: then the run ends after 15
// failures.
TEST_F(Commands, AServerThatForgotTheSessionGetsANewOneAndTheSameCommand) {
  openSession();
  const auto forget = [](const BSONObject&, const BSONObject&) {
    return FakePeer::Reply{encodeFrame(BSONObject::obj({{"c", "error"}}), "")};
  };
  peer.on("ServiceTrainUnits", [&](const BSONObject&, const BSONObject&) {
    peer.on("ServiceTrainUnits", {});
    return forget({}, {});
  });
  EXPECT_TRUE(r.trainUnits(BSONObject::obj()));
  steps(6);
  EXPECT_TRUE(peer.heard().ends_with("ServiceTrainUnits bluemoon sandbird ServiceTrainUnits "));
  EXPECT_FALSE(r.isQueued("trainUnits"));
  EXPECT_EQ(r.failedTimes, 0);

  peer.on("ServiceTrainUnits", forget);
  r.settings.retryPause = 0;
  EXPECT_TRUE(r.trainUnits(BSONObject::obj()));
  for (int k = 0; r.globalStatus() && k < 3000; ++k) steps(1);
  EXPECT_EQ(r.failedTimes, 15);
}

TEST_F(Commands, FifteenFailuresEndTheRun) {
  openSession();
  peer.on("ServiceHeartbeat", [](const BSONObject&, const BSONObject&) { return FakePeer::Reply{}; });
  r.settings.text = [](std::string_view key) { return "text of " + std::string(key); };
  EXPECT_TRUE(r.queue("heartbeat"));
  r.serverAllowIPV6 = true;
  std::set<bool> ways;
  for (int k = 0; r.globalStatus() && k < 3000; ++k) steps(1), ways.insert(r.ipv6Force);
  EXPECT_EQ(ways.size(), 2u);  // IPv4 and IPv6, in turn
  EXPECT_EQ(r.failedTimes, 15);
  EXPECT_EQ(heartbeatsOver, 15);
  EXPECT_EQ(r.maintenanceMsg(), "text of ServerUnavailable");
  const auto heard = peer.heard();
  steps(500);
  EXPECT_EQ(peer.heard(), heard);
}

TEST_F(Commands, AMissingAnswerTimesOutAndALateOneIsIgnored) {
  openSession();
  int handled = 0;
  r.answers.on("getRankCallback", [&](BSONObject) { ++handled; });
  peer.on("ServiceGetRank", silence);
  r.queue("getRank");
  step();
  EXPECT_TRUE(r.isBusy);
  for (int k = 0; k < 598; ++k) r.update();
  EXPECT_TRUE(r.isBusy);
  EXPECT_NEAR(r.busySeconds(), 12, 0.05);
  peer.on("ServiceGetRank", answerWith(peer, R"({"request":"success"})"));
  r.update();
  EXPECT_FALSE(r.isBusy);
  EXPECT_EQ(r.failedTimes, 0);
  steps(3);
  EXPECT_EQ(handled, 1);

  // The player does not want to wait any longer while the answer is already on its way.
  r.queue("getRank");
  step();
  for (int k = 0; k < 1000 && peer.heard().ends_with("ServiceGetRank ServiceGetRank "); ++k)
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  std::this_thread::sleep_for(std::chrono::milliseconds(20));
  r.commandFailed();
  r.commandFailed();
  EXPECT_EQ(r.failedTimes, 1);
  steps(5);
  EXPECT_EQ(handled, 1);
  steps(150);
  EXPECT_EQ(handled, 2);
}

TEST_F(Commands, SilentGatewayIsTriedSixTimes) {
  peer.on("mia", silence);
  r.init();
  for (int k = 0; k < 6 * 601 + 10; ++k) r.update();  // without `runMainThreadQueue` no event is handled
  EXPECT_FALSE(r.globalStatus());
  EXPECT_EQ(r.maintenanceMsg(), "MaintenanceHint");
}

TEST_F(Commands, HeartbeatContainsTheStateAtTheTimeItIsSent) {
  std::vector<int64_t> sent;
  peer.on("ServiceHeartbeat", [&](const BSONObject&, const BSONObject& body) {
    sent.push_back(body["playerData"]["gem"].n());
    return sent.size() == 1 ? FakePeer::Reply{} : peer.answer(R"({"request":"success"})");
  });
  int gem = 5, made = 0;
  openSession();
  r.queue("getRank");
  EXPECT_TRUE(r.queue("heartbeat", [&] {
    ++made;
    return BSONObject::obj({{"playerData", BSONObject::obj({{"gem", gem}})}});
  }));
  gem = 6;
  steps(3);
  gem = 7;
  steps(160);
  EXPECT_EQ(sent, (std::vector<int64_t>{6, 6}));
  EXPECT_EQ(made, 1);
  EXPECT_EQ(heartbeatsOver, 1);
}

TEST_F(Commands, ACommandWhoseBodyCannotBeBuiltDoesNotBlockTheQueue) {
  openSession();
  std::string request;
  r.answers.on("loginTestCallback", [&](BSONObject answer) { request = answer["request"].str(); });
  r.queue("loginTest", BSONObject::obj({{"username", "no password"}}));
  EXPECT_TRUE(r.queue("heartbeat", []() -> BSONObject { throw MissingField("units"); }));
  r.queue("getRank");
  steps(5);
  EXPECT_EQ(request, "failed");
  EXPECT_EQ(heartbeatsOver, 1);
  EXPECT_TRUE(peer.heard().ends_with("ServiceGetRank "));
  EXPECT_EQ(r.failedTimes, 0);
}

TEST_F(Commands, KeysFollowTheAccountTheyBelongTo) {
  openSession();
  peer.on("ServiceAutoRegister", answerWith(peer, R"({"request":"failed"})"));
  d.aeskey = "old";
  r.queue("autoRegister");
  steps(2);
  EXPECT_EQ(d.aeskey, "old") << "a refused registration changes no key";

  std::string sent;
  peer.on("ServiceAutoRegister", [&](const BSONObject&, const BSONObject& body) {
    sent = body["permKey"].str();
    return peer.answer(R"({"request":"success"})");
  });
  r.queue("autoRegister");
  steps(2);
  EXPECT_EQ(d.aeskey.size(), 16u);
  EXPECT_EQ(d.aeskey, sent);

  peer.on("ServiceGetKey",
          answerWith(peer, R"({"request":"success","permKey":"KKKKKKKKKKKKKKKK","memKey":3})"));
  r.queue("getKeys");
  steps(2);
  EXPECT_EQ(d.aeskey, "KKKKKKKKKKKKKKKK");

  // Refused keys: the stored name and password still bring everything.
  peer.on("ServiceGetKey", answerWith(peer, R"({"request":"failed"})"));
  peer.on("ServiceLogin", [&](const BSONObject&, const BSONObject& body) {
    EXPECT_EQ(body["username"].str() + body["password"].str(), "settlersecret");
    return peer.answer(R"({"request":"success","player":{"playerInfo":{"permKey":"LLLLLLLLLLLLLLLL"}}})");
  });
  r.queue("getKeys");
  steps(3);
  EXPECT_EQ(d.aeskey, "LLLLLLLLLLLLLLLL");
}

TEST_F(Commands, OnlyTheRequestedFileIsAccepted) {
  openSession();
  std::string got;
  r.getFileCallback = [&](const std::string& name, const std::string& bytes) {
    got += name + "=" + bytes + " ";
  };
  const auto file = [&](std::string name) {
    return [name, this](const BSONObject&, const BSONObject&) {
      const auto header =
          BSONObject::obj({{"c", "bluebird"}, {"xioServerURI", peer.uri()}, {"b", 1}, {"fileName", name}});
      return FakePeer::Reply{encodeFrame(header, std::string("raw\0\x0F", 5))};
    };
  };
  r.queue("getFile", BSONObject::obj({{"fileName", "citiesHash"}}));
  for (const char* other : {"../../auth", "countryCityMap"}) {
    peer.on("ServiceGetFile", file(other));
    steps(160);
    EXPECT_EQ(got, "");
  }
  peer.on("ServiceGetFile", file("citiesHash"));
  steps(160);
  EXPECT_EQ(got, "citiesHash=" + std::string("raw\0\x0F", 5) + " ");
}

TEST_F(Commands, ARefusedFileHoldsUpNothing) {
  openSession();
  std::string told;
  r.getFileCallback = [&](const std::string& name, const std::string& bytes) { told = name + "=" + bytes; };
  peer.on("ServiceGetFile", answerWith(peer, R"({"request":"failed"})"));
  r.queue("getFile", BSONObject::obj({{"fileName", "songmp3"}}));
  r.queue("getRank");
  steps(3);
  EXPECT_TRUE(peer.heard().ends_with("ServiceGetFile ServiceGetRank ")) << peer.heard();
  EXPECT_EQ(told, "songmp3=");
}

TEST_F(Commands, ServerStateInHeadersReachesTheScreen) {
  openSession();
  r.settings.text = [](std::string_view key) { return std::string(key) + " [1] h"; };
  const auto say = [&](const char* globalSettings) {
    peer.on("ServiceGetRank", [this, globalSettings](const BSONObject&, const BSONObject&) {
      return peer.answer(R"({"request":"success"})",
                         BSONObject::obj({{"globalSettings", BSONObject::Parse(globalSettings)},
                                          {"rtsServerURI", "map@7003"}}));
    });
    r.queue("getRank");
    steps(2);
  };
  say(R"({"globalStatus":true,"refreshHourLeft":3,"refreshMinuteLeft":5,
          "announcement":{"announcementVersion":2,"announcementValid":1,"announcementMsgEN":"Hello"}})");
  EXPECT_TRUE(r.globalStatus());
  EXPECT_EQ(r.announcementMsg, "Hello");
  EXPECT_EQ(r.refreshMinuteLeft, 5);
  EXPECT_EQ(r.rtsServer.host + std::to_string(r.rtsServer.port), "map7003");
  say(R"({"globalStatus":false})");
  EXPECT_FALSE(r.globalStatus());
  EXPECT_EQ(r.maintenanceMsg(), "MaintenanceGlobalStatus 3 h");

  r.settings.text = {};
  for (const auto& [reason, words] :
       {std::pair{"internalError", "InvalidData"}, {"other", "UnknownErrorRestart"}}) {
    r.updateGlobalSettings(BSONObject::Parse(R"({"globalSettings":{"globalStatus":true}})"));
    EXPECT_TRUE(r.globalStatus());
    r.errorControl(BSONObject::obj({{"failReason", reason}}));
    EXPECT_FALSE(r.globalStatus());
    EXPECT_EQ(r.maintenanceMsg(), words);
  }
}

TEST_F(Commands, AServerInMaintenanceMayRefuseEverything) {
  openSession();
  peer.on("ServiceGetRank", [](const BSONObject&, const BSONObject&) {
    const auto header = BSONObject::Parse(R"({"c":"error","globalSettings":{"globalStatus":false}})");
    return FakePeer::Reply{encodeFrame(header, "")};
  });
  r.queue("getRank");
  steps(5);
  EXPECT_FALSE(r.globalStatus());
  EXPECT_TRUE(peer.heard().ends_with("ServiceGetRank "));
}

TEST_F(Commands, RefusalGoesToItsCommandOrElseToThePlayer) {
  openSession();
  std::string told;
  r.answers.refusal = [&](const BSONObject& answer) {
    told += "player:" + answer["failReason"].str("") + " ";
  };
  const auto refused = [&](const BSONObject& answer) {
    told += "rule:" + answer["failReason"].str("") + " ";
  };
  r.answers.onSuccess("protectStartCallback", this, &Commands::noteSuccess);
  peer.on("ServiceProtect", answerWith(peer, R"({"request":"failed","failReason":"tooEarly"})"));
  const auto hours = BSONObject::obj({{"addHours", 8}});
  r.queue("protectStart", hours, refused);
  EXPECT_TRUE(r.isAwaited("protectStart"));
  steps(4);
  EXPECT_FALSE(r.isAwaited("protectStart"));
  r.queue("protectStart", hours);
  steps(4);
  r.queue("protectStart", BSONObject::obj(), refused);  // no hours: it can't be sent
  steps(4);
  EXPECT_EQ(told, "rule:tooEarly player:tooEarly rule: ");
  EXPECT_EQ(successes, 0);

  peer.on("ServiceProtect", answerWith(peer, R"({"request":"success"})"));
  r.queue("protectStart", hours, refused);
  steps(4);
  EXPECT_EQ(successes, 1);
}

TEST_F(Commands, ARetryKeepsTheSyncKey) {
  openSession();
  std::vector<std::string> keys;
  peer.on("ServiceCouncilDonateCiv", [&](const BSONObject&, const BSONObject& body) {
    keys.push_back(body["syncKey"].str());
    return keys.size() == 1 ? FakePeer::Reply{} : peer.answer(R"({"request":"success"})");
  });
  const auto gift = BSONObject::obj({{"count", 5}});
  r.queue("donateCivToCouncil", gift);
  r.queue("donateCivToCouncil", gift);
  steps(160);
  ASSERT_EQ(keys.size(), 3u);
  EXPECT_EQ(keys[0], keys[1]);
  EXPECT_NE(keys[1], keys[2]);
}

TEST_F(Commands, CommandsThatWereNeverSentAreRefundedWhenTheGameCloses) {
  openSession();
  std::string back;
  const auto giveBack = [&](std::string what) { return [&back, what](const BSONObject&) { back += what; }; };
  peer.on("ServiceProtect", silence);
  r.queue("protectStart", BSONObject::obj({{"addHours", 8}}), giveBack("out"));
  r.queue("donateCivToCouncil", BSONObject::obj({{"count", 5}}), giveBack("waiting"));
  step();
  for (int k = 0; k < 2000 && !peer.heard().ends_with("ServiceProtect "); ++k)
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  engine::runMainThreadQueue();
  r.clearCommands();
  EXPECT_EQ(back, "waiting");
}

TEST_F(Commands, OnlyHeartbeatsAreSentWhileTheGameCloses) {
  openSession();
  peer.on("ServiceGetRank", silence);
  r.queue("getRank");
  r.queue("getArenaMatch");
  r.queue("heartbeat");
  step();
  r.leave(true);
  r.queue("getMissionRanks");
  steps(5);
  EXPECT_TRUE(peer.heard().ends_with("ServiceHeartbeat ")) << peer.heard();
}

}  // namespace
}  // namespace game
