#include "rules/ledger.h"

#include "tests/rules/ruled.h"

namespace game {
namespace {

class Payments : public Ruled {
 protected:
  Payments() {
    info().SetField("gem", 100);
    i->r->answers.refusal = [this](const BSONObject& answer) {
      shownRefusal = answer["refusedText"].str("?");
    };
  }
  int64_t gems() { return info()["gem"].n(); }
  int open() { return info()["openOrders"].exists() ? info()["openOrders"].Count() : 0; }
  std::string key() { return info()["openOrders"].keyAt(0); }
  void answer(const char* json, const std::string& syncKey, Refused refused = {}) {
    i->r->answers.add("", BSONObject::Parse(json), "protectStart", std::move(refused), syncKey);
    for (int k = 0; k < 3; ++k) i->r->answers.update();
  }

  const Order shield{
      .command = "protectStart",
      .parameter = BSONObject::obj({{"addHours", 8}}),
      .entries = {{"playerInfo.gem", -60}, {"battles.shieldNextAvaiable", 500}, {"playerInfo.gem", -30}},
      .refusedText = "ShieldRefused"};
  std::string shownRefusal;
};

TEST_F(Payments, AreBookedOnlyWhenEveryBalanceSuffices) {
  EXPECT_FALSE(i->ledger->covers({{"playerInfo.gem", -60}, {"playerInfo.gem", -60}}));
  EXPECT_FALSE(i->ledger->covers({{"playerInfo.nothing.there", -1}}));
  EXPECT_TRUE(i->ledger->covers({{"playerInfo.gem", -101}, {"playerInfo.gem", 1}}));
  EXPECT_FALSE(i->ledger->spend({{"playerInfo.gem", -101}}));

  const auto next = db()["battles"]["shieldNextAvaiable"].n();
  EXPECT_TRUE(i->ledger->order(shield));
  EXPECT_FALSE(i->ledger->order(shield));  // 10 gems are left, and the same command is queued
  EXPECT_EQ(gems(), 10);
  EXPECT_EQ(db()["battles"]["shieldNextAvaiable"].n(), next + 500);
  EXPECT_EQ(open(), 1);
}

TEST_F(Payments, AreRefundedWhenTheCommandIsNeverSent) {
  EXPECT_TRUE(i->ledger->order(shield));
  i->r->clearCommands();
  EXPECT_EQ(gems(), 100);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(shownRefusal, "ShieldRefused");
}

TEST_F(Payments, AreRefundedAfterLeavingTheBrotherhood) {
  db().SetField("brotherhood", XSONObject::Parse(R"({"units":{"navy":{"own":5}}})"));
  EXPECT_TRUE(i->ledger->order({.command = "brotherhoodBorrowUnits",
                                .entries = {{"brotherhood.units.navy.own", -5}, {"playerInfo.gem", -60}}}));
  EXPECT_EQ(gems(), 40);
  db().SetField("brotherhood", XSONObject::obj());
  i->r->clearCommands();
  EXPECT_EQ(gems(), 100);
  EXPECT_EQ(db()["brotherhood"].ToString(), "{}");
}

// The game ends between the payment and the answer; the next run sends the order again with the same key.
TEST_F(Payments, SurviveARestart) {
  EXPECT_TRUE(i->ledger->order(shield));
  const auto before = key();
  i->r->init();  // a new run: the queue is empty
  EXPECT_EQ(gems(), 10);
  EXPECT_FALSE(i->r->isQueued("protectStart"));
  i->ledger->frame();
  EXPECT_FALSE(i->r->isQueued("protectStart"));  // the first heartbeat is not answered yet

  answer(R"({"request":"success"})", before);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(i->ledger->answered()["parameter"]["addHours"].n(), 8);
  answer(R"({"request":"success"})", "");
  EXPECT_FALSE(i->ledger->answered().exists());
  EXPECT_EQ(gems(), 10);
}

TEST_F(Payments, AreReportedOnceTheServerAgrees) {
  EXPECT_TRUE(i->ledger->order(shield));
  const auto orderKey = key();
  EXPECT_TRUE(i->d->ramSynckeys.HasField(orderKey));
  EXPECT_FALSE(i->r->isQueued("uploadSyncData"));
  answer(R"({"request":"success"})", orderKey);
  EXPECT_TRUE(i->r->isQueued("uploadSyncData"));
}

// The server tells other devices of a gift under this key, so that they don't pay it again.
TEST_F(Payments, AreReportedUnderTheKeyOfAGift) {
  info()["money"].SetField("curPoints", 100);
  EXPECT_TRUE(i->brotherhood->donateToBrotherhood(XSONObject::Parse(R"({"resource":{"money":60}})")));
  EXPECT_EQ(info()["openOrders"][key()]["parameter"]["syncKey"].str(), key());
}

// A server may call a refusal "failed" or "error".
TEST_F(Ruled, EveryKindOfRefusalShowsAMessage) {
  for (const char* word : {"failed", "error"}) {
    i->r->answers.tellWhy("TryLater")(BSONObject::obj({{"request", word}}));
    u->toasts->advance(0.5);
    ASSERT_NE(u->toasts->shown(), nullptr) << word;
    EXPECT_EQ(u->toasts->shown()->text, i->lng->getLocalizedText("TryLater"));
    for (Rounds rounds; u->toasts->shown(); ++rounds) u->toasts->advance(1);
  }
}

}  // namespace
}  // namespace game
