#include <gtest/gtest.h>

#include "net/active_x.h"
#include "net/rtsx.h"
#include "server/server.h"
#include "tests/net/bad_network.h"
#include "tests/net/link_client.h"

namespace game {
namespace {

// A client on a bad network. A command counts as done when it has left the queue; when the link has given up,
// a new run begins.
class StubbornClient : public engine::Receiver, public LinkClient {
 public:
  explicit StubbornClient(BadNetwork& network) : LinkClient(at(network.port())), network_(network) {
    for (const char* answer : {"autoRegisterSucceeded", "loginSucceeded"})
      r.answers.on(answer, this, &StubbornClient::enter);
    begin();
  }

  // False when the command never gets through.
  bool carryOut(const char* command, const BSONObject& parameter = {}) {
    for (int runs = 0; runs < 50; ++runs) {
      if (stepUntil([&] { return isLoggedIn_; })) {
        r.queue(command, parameter);
        if (stepUntil([&] { return !r.isQueued(command); })) return true;
      }
      isLoggedIn_ = false;
      begin();
    }
    return false;
  }

  BSONObject player;  // as the server gave it

 private:
  void begin() {
    r.init();
    if (hasAccount_)
      r.queue("login", BSONObject::obj({{"username", d.username}, {"password", d.password}}));
    else
      r.queue("autoRegister");
  }

  void enter(BSONObject answer) {
    if (answer["request"].str() != "success") return;
    player = answer["player"];
    const auto info = player["playerInfo"];
    d.uuid = info["uuid"].str();
    d.username = info["username"].str();
    d.password = info["password"].str();
    isLoggedIn_ = hasAccount_ = true;
  }

  // Steps until the condition holds; false when the run has ended before.
  bool stepUntil(const std::function<bool()>& condition) {
    using Watch = std::chrono::steady_clock;
    while (!condition()) {
      if (!r.globalStatus()) return false;
      const int troubles = network_.troubles;
      step();
      // After a trouble the answer may never come.
      for (auto last = Watch::now(); r.isBusy && Watch::now() - last < std::chrono::milliseconds(200);) {
        if (network_.troubles == troubles) last = Watch::now();
        std::this_thread::sleep_for(std::chrono::microseconds(100));
        engine::runMainThreadQueue();
      }
      while (r.isBusy) r.update();
    }
    return true;
  }

  BadNetwork& network_;
  bool isLoggedIn_ = false, hasAccount_ = false;
};

class BadWeather : public testing::TestWithParam<uint64_t> {
 protected:
  BadWeather() { server.start(); }

  Folder folder;
  Server server{{.state = folder.path, .readyCity = true}};
};

TEST_P(BadWeather, NothingIsLostAndNothingIsBookedTwice) {
  BadNetwork network({server.port()}, GetParam());
  StubbornClient client(network);
  constexpr int count = 30;
  for (int k = 1; k <= count; ++k) {
    const auto spent = BSONObject::obj({{"usedGem", 1}});
    ASSERT_TRUE(client.carryOut("uploadSyncData",
                                BSONObject::obj({{"syncKey", engine::guid()}, {"reduceData", spent}})));
    auto units = client.player["units"].clone();
    units["navy"].SetField("own", k);
    ASSERT_TRUE(client.carryOut("trainUnits", units));
    if (k == count / 2) {  // after a restart, the server knows no session any more
      server.stop();
      server.start();
    }
  }
  const auto player = server.player(client.d.username);
  EXPECT_EQ(player["playerInfo"]["gem"].n(), 500 - count);
  EXPECT_EQ(player["units"]["navy"]["own"].n(), count);
}

TEST_P(BadWeather, LongLinksReconnect) {
  BadNetwork network({server.port(), server.chatPort(), server.mapPort()}, GetParam());
  network.isReliable = true;
  StubbornClient client(network);
  ASSERT_TRUE(client.carryOut("initRTSSession"));
  client.d.db = client.player;

  ActiveX chat(client.r);
  RTSX map(client.r);
  struct : engine::Receiver {
  } reader;
  std::string heard;
  int pullAnswers = 0;
  chat.messageCame.connect(&reader,
                           [&](Chat, const BSONObject& message) { heard = message["Content"].str(); });
  map.answers.on("rtsxPullCallback", [&](BSONObject) { ++pullAnswers; });
  const auto steps = [&](int count, const std::string& text) {
    for (int k = 0; k < count; ++k) {
      engine::runMainThreadQueue();
      chat.update();
      map.update();
      if (k % 50 == 0) {
        chat.post(Chat::world, text);
        map.addAndEncodeMsg(BSONObject::obj({{"ServiceName", "Pull"}}));
      }
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
  };
  const auto expectDelivery = [&](const std::string& text) {
    pullAnswers = 0;
    for (int k = 0; k < 100 && (heard != text || pullAnswers == 0); ++k) steps(100, text);
    EXPECT_EQ(heard, text);
    EXPECT_GT(pullAnswers, 0);
  };
  expectDelivery("calm");

  network.isReliable = false;
  steps(5000, "storm");
  EXPECT_GT(network.troubles, 5);
  network.isReliable = true;
  expectDelivery("calm again");
}

INSTANTIATE_TEST_SUITE_P(Seeds, BadWeather, testing::Values(1, 2));

}  // namespace
}  // namespace game
