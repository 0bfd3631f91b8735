#include "rules/messages.h"

#include "rules/ledger.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class ServerMessages : public Ruled {
 protected:
  void receive(std::string_view json) { i->messages->receive(BSONObject::Parse(json)); }
  void save() {
    i->d->syncLocalDB();
    i->d->finishSaves();
  }
  bool isConfirmed() { return i->r->isQueued("confirmMessage"); }
  int64_t gems() { return info()["gem"].n(); }
};

TEST_F(ServerMessages, GiveTheirRewardsOnceAndAreConfirmedAfterASave) {
  const auto gift = R"([{"umid":"m1","hide":true,"rewards":{"gem":5,"chest":2,"vipPoints":3}}])";
  const auto before = gems();
  receive(gift);
  receive(gift);  // while nothing has been saved
  EXPECT_FALSE(isConfirmed());
  save();
  i->d->serverTime += 1000;
  receive(gift);
  EXPECT_TRUE(isConfirmed());
  EXPECT_EQ(gems(), before + 5);
  EXPECT_EQ(info()["items"]["box1"].n() + info()["items"]["box2"].n(), 2);
  EXPECT_EQ(i->vip->getVIPPoints(), 4);

  // The key lasts a day longer each time its message comes.
  i->d->serverTime += 24 * 3'600'000 - 1;
  i->messages->trimSyncKeys();
  receive(gift);
  i->d->serverTime += 24 * 3'600'000 - 1;
  i->messages->trimSyncKeys();
  receive(gift);
  EXPECT_EQ(gems(), before + 5);
  i->d->serverTime += 24 * 3'600'000;
  i->messages->trimSyncKeys();
  EXPECT_FALSE(info()["syncKeys"].HasField("m1"));
}

TEST_F(ServerMessages, PaymentsMadeOnAnotherDeviceAreBookedOnce) {
  const struct {
    std::string_view spent, path;
    int64_t from, to;
  } cases[] = {
      {R"({"resource":{"money":50,"pearls":1}})", "playerInfo.money.curPoints", 30, -20},
      {R"({"gem":3,"usedGem":4})", "playerInfo.gem", 10, 3},
      {R"({"honor":7})", "battles.gloryMedals", 10, 3},
      {R"({"tsCost":7})", "playerInfo.timeSand.curPoints", 10, 3},
      {R"({"usedStamina":7})", "playerInfo.pvpData.currentStamina", 10, 3},
      {R"({"usedStamina":7})", "playerInfo.pvpData.usedStamina", 10, 17},
      {R"({"rtsItems":{"bomb1":1}})", "playerInfo.rts.items.bomb1.own", 3, 2},
      {R"({"rtsItems":{"bomb1CD":77}})", "playerInfo.rts.items.bomb1.cd", 0, 77},
      {R"({"scroll":{"scroll20":2,"scroll999":1}})", "scrolls.scroll20.lv1Count", 5, 3},
      {R"({"item":{"item3":1}})", "items.item3.count", 1, 0},
      {R"({"units":{"navy":{"own":4},"dragons":{"own":1}}})", "units.navy.own", 9, 5},
  };
  int number = 0;
  for (const auto& [spent, path, from, to] : cases) {
    i->d->get(path).SetNumber(from);
    const auto key = "k" + std::to_string(++number);
    const auto message = R"([{"umid":"u)" + key + R"(","hide":true,"syncKey":")" + key +
                         R"(","reduceData":)" + std::string(spent) + "}]";
    for (int k = 0; k < 2; ++k) receive(message);
    EXPECT_EQ(i->d->get(path).n(), to) << spent;
    EXPECT_TRUE(i->d->ramSynckeys.HasField(key));
  }

  // The server also reports the player's own payments: they are not booked again.
  i->ledger->spend({{"playerInfo.gem", -2}});
  const auto own = i->d->ramSynckeys.keys().back();
  const auto before = gems();
  receive(R"([{"umid":"x","hide":true,"syncKey":")" + own + R"(","reduceData":{"usedGem":2}}])");
  EXPECT_EQ(gems(), before);
}

TEST_F(ServerMessages, ThatFailHalfwayAreNotAppliedAgain) {
  const auto broken =
      R"([{"umid":"m1","hide":true,"rewards":{"gem":5},"hotfix":7,"confirmedSynckeys":["old"]},
          {"umid":"m2","hide":true,"syncKey":"k2"},
          {"umid":"m3","hide":true,"rewards":{"gem":1}}])";
  info()["syncKeys"].SetField("old", now);
  const auto before = gems();
  for (int k = 0; k < 2; ++k) receive(broken);
  EXPECT_EQ(gems(), before + 6);
  EXPECT_FALSE(info()["syncKeys"].HasField("old"));
  save();
  receive(broken);
  EXPECT_TRUE(isConfirmed());
}

TEST_F(ServerMessages, LettersAreKeptForTwoDays) {
  const auto mail = [&](const char* umid, int64_t hoursAgo, const char* more = "") {
    receive(R"([{"umid":")" + std::string(umid) + R"(","content":"Hello","timeStamp":)" +
            std::to_string(now - hoursAgo * 3'600'000) + more + "}]");
  };
  const auto kept = [&] {
    std::string ids;
    for (const auto& [unused, message] : db()["interact"]["messages"]) ids += message["umid"].str() + " ";
    return ids;
  };
  for (int k = 0; k < 2; ++k) mail("a", 1);
  EXPECT_FALSE(isConfirmed());  // the letter stays for the player's other devices
  EXPECT_TRUE(u->badges->newMsgReceieved);
  u->badges->newMsgReceieved = false;
  mail("a", 1);
  EXPECT_FALSE(u->badges->newMsgReceieved);
  mail("a", 0);  // dated anew, as the player may not have seen it
  EXPECT_TRUE(u->badges->newMsgReceieved);
  receive(R"([{"umid":"empty","content":""}])");
  EXPECT_TRUE(isConfirmed());
  mail("old", 49);
  mail("claimed", 2, R"(,"rewardClaimed":true)");
  mail("city", 13, R"(,"rewardClaimed":false,"msgType":"BroCityRewards")");
  mail("open", 13, R"(,"rewardClaimed":false,"msgType":"SoloMission")");
  EXPECT_EQ(kept(), "a open ");
  db()["gameSettings"].SetField("messageTrim", 2);
  const auto letter = R"(,"rewards":{},"rewardClaimed":false)",
             gift = R"(,"rewards":{"gem":1},"rewardClaimed":false)";
  for (const char* umid : {"b", "c", "d"}) mail(umid, 0, letter);
  EXPECT_EQ(kept(), "c d ");
  for (const char* umid : {"gift1", "gift2", "gift3"}) mail(umid, 0, gift);
  mail("e", 0, letter);
  EXPECT_EQ(kept(), "gift1 gift2 gift3 ");  // no goods are lost
}

TEST_F(ServerMessages, ClaimedAndDeletedLettersDoNotComeBack) {
  const auto letters = R"([{"umid":"a","content":"Hello","rewards":{"gem":5},"rewardClaimed":false},
                           {"umid":"b","content":"Hello"},{"umid":"c","content":"Hello"}])";
  receive(letters);
  const auto before = gems();
  i->messages->claimRewards("a");
  u->badges->newMsgReceieved = false;
  receive(R"([{"umid":"a","content":"Hello","timeStamp":1}])");  // dated anew before the claim was reported
  EXPECT_FALSE(u->badges->newMsgReceieved);
  i->messages->deleteMessageByUMID("a");
  i->messages->deleteMessageByUMID("b");
  receive(letters);
  EXPECT_FALSE(isConfirmed());  // nothing is saved yet
  save();
  receive(letters);
  EXPECT_TRUE(isConfirmed());
  EXPECT_EQ(i->messages->getAllMessages().Count(), 1);
  EXPECT_EQ(gems(), before + 5);
}

}  // namespace
}  // namespace game
