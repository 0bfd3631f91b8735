#include <gtest/gtest.h>

#include "data/ciphers.h"
#include "net/active_x.h"
#include "net/frame.h"
#include "net/rtsx.h"
#include "tests/net/link_client.h"
#include "tests/net/other_end.h"

namespace game {
namespace {

class LongLinks : public testing::Test, protected LinkClient {
 protected:
  LongLinks() {
    d.db = BSONObject::Parse(R"({"playerInfo":{"nation":"US"},"interact":{"ubid":"b1"}})");
    r.tempkey = "ABCDEFGHIJKLMNOP";
    r.msgServer = r.rtsServer = {"127.0.0.1", end.port()};
  }

  // Steps pass slowly, so that a busy machine causes no time-outs.
  bool until(LongLink& link, const std::function<bool()>& condition) {
    for (int k = 0; k < 300; ++k) {
      engine::runMainThreadQueue();
      link.update();
      if (condition()) return true;
      std::this_thread::sleep_for(std::chrono::milliseconds(3));
    }
    return false;
  }

  // Waits for so many messages that the client sends to the chat.
  std::vector<BSONObject> chats(ActiveX& link, size_t count) {
    std::vector<BSONObject> messages;
    LengthCutter cutter(1, frameCap);
    until(link, [&] {
      cutter.feed(end.heard());
      while (const auto packed = cutter.next())
        messages.push_back(BSONObject::Parse(gunzip(*packed, frameCap).value()));
      return messages.size() >= count;
    });
    return messages;
  }
  // The next messages as "command group@channel".
  std::string commands(ActiveX& link, size_t count) {
    std::string text;
    for (const auto& message : chats(link, count))
      text += message["Cmd"].str() + " " + message["GID"].str() + "@" + message["Channel"].str() + ", ";
    return text;
  }
  static std::string posts(const std::vector<BSONObject>& messages) {
    std::string text;
    for (const auto& message : messages)
      if (message["Cmd"].str("") == "Pub")
        text += message["GID"].str() + ": " + message["Content"].str() + ", ";
    return text;
  }
  static std::string chat(std::string_view json) { return withLength(gzip(json)); }

  RawLinkEnd end;
};

TEST_F(LongLinks, ChatSubscribesToWhatThePlayerBelongsTo) {
  const auto greeting = [this](size_t count) {
    ActiveX link(r);
    EXPECT_TRUE(until(link, [&] { return end.accept(); }));
    return commands(link, count);
  };
  EXPECT_EQ(greeting(6),
            "RegGID b1@Brotherhood, Sub b1@Brotherhood, RegGID US@Nation, Sub US@Nation, RegGID World@World, "
            "Sub World@World, ");
  d.db = BSONObject::Parse(R"({"playerInfo":{"nation":""},"interact":{"ubid":""}})");
  serverName = "Beta";
  EXPECT_EQ(greeting(2), "RegGID WorldBeta@WorldBeta, Sub WorldBeta@WorldBeta, ");
}

TEST_F(LongLinks, EachMessageNamesItsSender) {
  ActiveX link(r);
  ASSERT_TRUE(until(link, [&] { return end.accept(); }));
  ASSERT_EQ(chats(link, 6).size(), 6u);
  link.addMsg(BSONObject::obj({{"Content", "Hel\tlo"}, {"SenderID", "another"}}));
  const auto sent = chats(link, 1);
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(
      sent[0].ToString(),
      R"({"Content":"Hello","SenderID":"u1","SenderVIPLv":3,"SenderNation":"US","SenderName":"settler"})");
}

TEST_F(LongLinks, PostsWaitUntilTheChatIsConnected) {
  r.msgServer.port = RawLinkEnd().port();  // no server listens there
  ActiveX link(r);
  link.post(Chat::nation, "Hello");
  for (int step = 0; step < 12 * 50; ++step) {  // two attempts
    engine::runMainThreadQueue();
    link.update();
  }
  r.msgServer.port = end.port();
  ASSERT_TRUE(until(link, [&] { return end.accept(); }));
  const auto came = chats(link, 14);
  EXPECT_EQ(posts(came), "US: Hello, ");
  EXPECT_EQ(came[6]["Cmd"].str(), "Pub");  // after the greeting
  EXPECT_FALSE(came[6].HasField("sessionID"));
}

TEST_F(LongLinks, PostsForTheOldBrotherhoodDoNotReachTheNewOne) {
  ActiveX link(r);
  ASSERT_TRUE(until(link, [&] { return end.accept(); }));
  chats(link, 6);
  end.say(chat(R"({"Type":"Msg","GID":"b1","Channel":"Brotherhood","Content":"old"})"));
  ASSERT_TRUE(until(link, [&] { return link.channel(Chat::brotherhood).msgReceived.Count() == 1; }));
  link.closeConnection();
  link.post(Chat::brotherhood, "Goodbye");
  link.post(Chat::world, "Hello");
  d.db["interact"].SetField("ubid", "b2");
  link.update();
  EXPECT_EQ(link.channel(Chat::brotherhood).msgReceived.Count(), 0);  // old messages are dropped, too
  link.post(Chat::brotherhood, "Here I am");
  ASSERT_TRUE(until(link, [&] { return end.accept(); }));
  EXPECT_EQ(posts(chats(link, 14)), "World: Hello, b2: Here I am, ");
}

TEST_F(LongLinks, ChatFollowsThePlayerIntoAnotherBrotherhood) {
  ActiveX link(r);
  ASSERT_TRUE(until(link, [&] { return end.accept(); }));
  chats(link, 6);
  end.say(
      chat(R"({"Type":"MsgHistory","GID":"b1","Channel":"Brotherhood","MsgHistory":[{"Content":"old"}]})") +
      chat(R"({"Type":"MsgHistory","GID":"b1","Channel":"Brotherhood"})"));
  const auto& brotherhood = link.channel(Chat::brotherhood);
  ASSERT_TRUE(until(link, [&] { return brotherhood.msgReceived.Count() == 1; }));
  d.db["interact"].SetField("ubid", "b2");
  EXPECT_EQ(commands(link, 2), "RegGID b2@Brotherhood, Sub b2@Brotherhood, ");
  EXPECT_EQ(brotherhood.msgReceived.Count(), 0);
}

TEST_F(LongLinks, ChatKeepsTheLastFiftyOfEachChannel) {
  ActiveX link(r);
  struct : engine::Receiver {
  } listener;
  std::string came;
  link.messageCame.connect(&listener,
                           [&](Chat, const BSONObject& message) { came = message["Content"].str(); });
  ASSERT_TRUE(until(link, [&] { return end.accept(); }));
  ASSERT_TRUE(until(link, [&] { return link.isConnected; }));

  auto stream =
      chat(R"({"Type":"MsgHistory","GID":"b1","Channel":"Brotherhood","MsgHistory":[{"Content":"old"}]})") +
      chat(R"({"Type":"Msg","GID":"b2","Channel":"Brotherhood","Content":"other people"})") +
      withLength("no gzip at all") + chat("{}") + chat(R"({"Type":"News"})");
  for (int k = 1; k <= 51; ++k)
    stream +=
        chat(R"({"Type":"Msg","GID":"World","Channel":"World","Content":"m)" + std::to_string(k) + "\"}");
  for (size_t at = 0; at < stream.size(); at += 7) end.say(std::string_view(stream).substr(at, 7));

  ASSERT_TRUE(until(link, [&] { return came == "m51"; }));
  const auto& world = link.channel(Chat::world).msgReceived;
  EXPECT_EQ(world.Count(), 50);
  EXPECT_EQ(world[0]["Content"].str(), "m2");
  EXPECT_EQ(link.channel(Chat::brotherhood).msgReceived.ToString(), R"([{"Content":"old"}])");
  EXPECT_TRUE(link.isConnected);

  end.say("\x7F\xFF\xFF\xFF");  // a message of two gigabytes
  EXPECT_TRUE(until(link, [&] { return !link.isConnected; }));
}

TEST_F(LongLinks, ChatAsksAgainUntilItsHistoryHasCome) {
  ActiveX link(r);
  ASSERT_TRUE(until(link, [&] { return end.accept(); }));
  chats(link, 6);
  end.say(chat(R"({"Type":"MsgHistory","GID":"US","Channel":"Nation","MsgHistory":[]})"));
  ASSERT_TRUE(until(link, [&] { return link.channel(Chat::nation).heard; }));
  for (int k = 0; k < 150; ++k) link.update();  // the first heartbeat leaves after three seconds
  std::string asked;
  for (const auto& message : chats(link, 5))
    asked += message["Cmd"].str("Heartbeat") + message["GID"].str("") + " ";
  EXPECT_EQ(asked, "Heartbeat RegGIDb1 Subb1 RegGIDWorld SubWorld ");
}

TEST_F(LongLinks, AnUnansweredHeartbeatCausesAReconnect) {
  ActiveX link(r);
  ASSERT_TRUE(until(link, [&] { return end.accept(); }));
  ASSERT_TRUE(until(link, [&] { return link.isConnected; }));
  for (int k = 0; k < 150; ++k) link.update();  // the first leaves after three seconds
  const auto sent = chats(link, 13);            // a greeting, the heartbeat, and the greeting again
  ASSERT_EQ(sent.size(), 13u);
  EXPECT_EQ(sent[6]["Type"].str(), "Heartbeat");
  end.say(chat(R"({"Type":"Heartbeat"})") +
          chat(R"({"Type":"MsgHistory","Channel":"World","MsgHistory":[]})"));
  ASSERT_TRUE(until(link, [&] { return link.channel(Chat::world).heard; }));
  const auto connectedFor = [&](int seconds) {
    for (int k = 0; k < seconds * 50 && link.isConnected; ++k) {
      engine::runMainThreadQueue();
      link.update();
    }
    return link.isConnected;
  };
  EXPECT_TRUE(connectedFor(20));
  EXPECT_FALSE(connectedFor(40));  // the second heartbeat gets no answer
  EXPECT_TRUE(until(link, [&] { return end.accept(); }));
}

TEST_F(LongLinks, PausesBetweenAttemptsGrow) {
  struct Knocking : LongLink {
    explicit Knocking(RemoteDatabaseX& r) : LongLink(r, "Knocking", 0) {}
    const Address& server() const override { return nobody; }
    Unpack unpacker() const override {
      ++attempts;
      return {};
    }
    void greet() override {}
    void sendHeartbeat() override {}
    void received(Message) override {}
    const Address nobody{"127.0.0.1", RawLinkEnd().port()};
    mutable int attempts = 0;
  } link(r);
  std::vector<int> seconds;
  for (int step = 0; step < 140 * 50; ++step) {
    engine::runMainThreadQueue();
    link.update();
    if (link.attempts > int(seconds.size())) seconds.push_back(step / 50);
  }
  EXPECT_EQ(seconds, (std::vector<int>{0, 5, 15, 30, 50, 75, 105, 135}));
}

TEST_F(LongLinks, MapAnswersReachTheirHandlers) {
  RTSX link(r);
  std::string handled;
  link.answers.on("rtsxPushCallback",
                  [&](BSONObject answer) { handled += "push " + answer["n"].ToString() + " "; });
  ASSERT_TRUE(until(link, [&] { return end.accept(); }));
  FrameReader reader;
  std::optional<Frame> frame;
  ASSERT_TRUE(until(link, [&] {
    reader.feed(end.heard());
    return (frame = reader.next()).has_value();
  }));
  EXPECT_EQ(frame->header.ToString(), R"({"c":"valor","v":"1.0","u":"u1"})");
  const auto body = decodeBody(frame->body, r.tempkey).value();
  EXPECT_EQ(body["ServiceName"].str() + body["ubid"].str() + body["nation"].str(),
            "InitRTSSessionPhase2b1US");

  const auto push = [&](int n, std::string_view key) {
    const auto answer = BSONObject::obj({{"ServiceName", "Push"}, {"request", "success"}, {"n", n}});
    return encodeFrame(BSONObject::obj({{"c", "valor"}}), encodeBody(answer, key));
  };
  end.say(push(1, r.tempkey) + push(2, "a key of another") + push(3, r.tempkey));
  EXPECT_TRUE(until(link, [&] { return handled == "push 1 push 3 "; })) << handled;

  // The header of any message may tell that the server is in maintenance, also without a body.
  end.say(encodeFrame(BSONObject::Parse(R"({"c":"error","globalSettings":{"globalStatus":false}})"), ""));
  EXPECT_TRUE(until(link, [&] { return !r.globalStatus(); }));
}

}  // namespace
}  // namespace game
