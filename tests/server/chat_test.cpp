#include "server_test.h"

namespace game {
namespace {

XSONObject command(const TestClient& sender, const char* command, const char* channel, const std::string& gid,
                   const std::string& content = "") {
  return XSONObject::obj({{"Type", "Cmd"},
                          {"Cmd", command},
                          {"Channel", channel},
                          {"GID", gid},
                          {"Content", content},
                          {"SenderID", sender.uuid},
                          {"sessionID", command == std::string_view("Sub") ? sender.session : ""},
                          {"SenderName", "somebody else"}});
}

class ChatTest : public ServerTest {
 protected:
  ChatTest() {
    ada.enroll("Ada", "secret1");
    bob.enroll("Bob", "secret2");
  }

  TestClient ada{server}, bob{server};
};

TEST_F(ChatTest, PostsReachSubscribersUnderTheSendersRealName) {
  TestChat first(server), second(server);
  for (auto* chat : {&first, &second}) {
    chat->say(command(chat == &first ? ada : bob, "Sub", "World", "World"));
    EXPECT_EQ(chat->hear()["Type"].str(), "MsgHistory");
  }
  // The chat of a brotherhood that Ada does not belong to stays silent.
  first.say(command(ada, "Sub", "Brotherhood", server.player("emperor")["interact"]["ubid"].str()));
  first.say(command(ada, "Pub", "World", "World", std::string(99, 'x') + "\u00e9\u00e9"));
  for (auto* chat : {&first, &second}) {
    const auto message = chat->hear();
    EXPECT_EQ(message["SenderName"].str(), "Ada");
    EXPECT_EQ(message["Content"].str(), std::string(99, 'x') + "\u00e9");
  }
  second.say(XSONObject::obj({{"Type", "Heartbeat"}}));
  EXPECT_EQ(second.hear()["Type"].str(), "Heartbeat");

  // The history survives a restart of the server.
  server.advance(1);
  stopServerFor(0);
  TestClient again(server);
  again.login("Ada", "secret1");
  TestChat chat(server);
  chat.say(command(again, "Sub", "World", "World"));
  const auto history = chat.hear()["MsgHistory"];
  EXPECT_EQ(history[history.Count() - 1]["SenderName"].str(), "Ada");
}

TEST_F(ChatTest, AConnectionCannotPostOrReadForAnotherPlayer) {
  auto stranger = ada;
  stranger.session = bob.session;
  TestChat unknown(server), chat(server);
  unknown.say(command(stranger, "Sub", "World", "World"));  // Ada's id with another session
  unknown.say(command(ada, "Pub", "World", "World", "I am not she"));
  chat.say(command(bob, "Sub", "World", "World"));
  chat.hear();
  chat.say(command(ada, "Sub", "Nation", "US"));  // a connection belongs to one player
  chat.say(command(ada, "Pub", "World", "World", "Nor am I"));
  chat.say(command(bob, "Pub", "World", "World", "I am Bob"));
  EXPECT_EQ(chat.hear()["Content"].str(), "I am Bob");
  unknown.say(XSONObject::obj({{"Type", "Heartbeat"}}));
  EXPECT_EQ(unknown.hear()["Type"].str(), "Heartbeat");
}

TEST_F(ChatTest, LeavingABrotherhoodEndsItsChatForThePlayer) {
  TestClient emperor(server), captain(server);
  emperor.login("emperor", "secret");
  captain.login("captain", "secret");
  const auto ubid = server.player("captain")["interact"]["ubid"].str();
  TestChat leaders(server), chat(server);
  leaders.say(command(emperor, "Sub", "Brotherhood", ubid));
  leaders.hear();
  for (const auto& [channel, gid] : {std::pair("Brotherhood", ubid), {"World", "World"}}) {
    chat.say(command(captain, "Sub", channel, gid));
    EXPECT_EQ(chat.hear()["GID"].str(), gid);
  }
  captain.ask("BrotherhoodOperation", XSONObject::obj({{"mode", "quit"}, {"memberID", captain.uuid}}));
  leaders.say(command(emperor, "Pub", "Brotherhood", ubid, "He is gone"));
  EXPECT_EQ(leaders.hear()["Content"].str(), "He is gone");
  chat.say(command(captain, "Pub", "World", "World", "I am free"));
  EXPECT_EQ(chat.hear()["Content"].str(), "I am free");
}

}  // namespace
}  // namespace game
