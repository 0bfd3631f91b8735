#include "rules/chat.h"

#include "tests/rules/ruled.h"

namespace game {
namespace {

class Talking : public Ruled {
 protected:
  Talking() {
    i->a.make<ActiveX>(*i->r).isConnected = true;
    i->chat->followChat();
    db()["interact"].SetField("ubid", "b1");
  }
  int64_t gems() { return info()["gem"].n(); }
  int64_t done(const char* task) { return info()["dailyTask"][task]["current"].n(); }
  std::string shownToast() {
    u->toasts->advance(0.01);
    const auto* line = u->toasts->shown();
    return line ? line->text : "";
  }
};

TEST_F(Talking, WorldChatIsFreeForSomeMessagesADayAndThenCostsGems) {
  auto settings = db()["gameSettings"];
  settings.SetField("maxFreeWorldChat", 2);
  settings.SetField("worldChatPrice", 10);
  info().SetField("gem", 19);
  EXPECT_FALSE(i->chat->say(Chat::world, "\\\xF0\x9F\x98\x80"));  // all of it is filtered out
  for (int k = 0; k < 3; ++k) EXPECT_TRUE(i->chat->say(Chat::world, "Hello")) << k;
  EXPECT_EQ(gems(), 9);
  EXPECT_FALSE(i->chat->say(Chat::world, "Hello"));
  EXPECT_EQ(i->chat->getFreeWorldChatCount(), -1);
  EXPECT_EQ(i->chat->getPrice(Chat::nation), 0);
  EXPECT_EQ(done("task12"), 1);

  i->d->serverTime = info()["nextFreeChatReset"].n() - 1;
  EXPECT_FALSE(i->chat->say(Chat::world, "Hello"));
  ++i->d->serverTime;
  info()["dailyTask"]["task12"].SetField("current", 0);
  EXPECT_TRUE(i->chat->say(Chat::world, "Hello"));
  EXPECT_EQ(i->chat->getFreeWorldChatCount(), 1);
  EXPECT_EQ(gems(), 9);
}

TEST_F(Talking, WithoutALinkOnlyFreeMessagesWait) {
  i->a->isConnected = false;
  EXPECT_TRUE(i->chat->say(Chat::world, "Hello"));
  EXPECT_EQ(shownToast(), i->lng->getLocalizedText("MsgServerNotAvailable"));
  db()["gameSettings"].SetField("maxFreeWorldChat", 0);
  const auto before = gems();
  EXPECT_FALSE(i->chat->say(Chat::world, "Hello"));
  EXPECT_EQ(gems(), before);
}

TEST_F(Talking, BrotherhoodChatHasARateLimit) {
  for (int k = 0; k < 20; ++k) {
    EXPECT_TRUE(i->chat->say(Chat::brotherhood, "Hello")) << k;
    i->d->serverTime += 400;
  }
  EXPECT_FALSE(i->chat->say(Chat::brotherhood, "Hello"));
  EXPECT_EQ(shownToast(), i->lng->getLocalizedText("MsgTooFast"));
  i->d->serverTime += 59'000;
  EXPECT_FALSE(i->chat->say(Chat::brotherhood, "Hello"));
  i->d->serverTime += 1000;
  for (int k = 0; k < 40; ++k) {  // slow enough: one message in 0.53 seconds
    EXPECT_TRUE(i->chat->say(Chat::brotherhood, "Hello")) << k;
    i->d->serverTime += 530;
  }
  EXPECT_EQ(done("task11"), 1);
  db()["interact"].SetField("ubid", "");
  EXPECT_FALSE(i->chat->say(Chat::brotherhood, "Hello"));
}

TEST_F(Talking, NewBrotherhoodMessagesShowABadge) {
  i->a->messageCame(Chat::world, BSONObject::obj());
  EXPECT_FALSE(u->badges->newBroChatReceived);
  i->a->messageCame(Chat::brotherhood, BSONObject::obj());
  EXPECT_TRUE(u->badges->newBroChatReceived);
}

}  // namespace
}  // namespace game
