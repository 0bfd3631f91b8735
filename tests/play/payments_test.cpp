#include "rules/payments.h"

#include <thread>

#include "engine/input_field.h"
#include "engine/inside/input.h"
#include "rules/shop.h"
#include "rules/tasks.h"
#include "tests/net/other_end.h"
#include "tests/play/played.h"

namespace game {
namespace {

class RealMoney : public Played {
 protected:
  void choosePackage() { i()->shop->tryBuy(i()->shop->vipTreasure("smallGemPkg")); }
  int64_t gems() { return db()["playerInfo"]["gem"].n(); }
  // Fills in the form with the keyboard, going on with the Tab key, and pays. East Asian keyboards also type
  // wide digits.
  void pay(const std::string& number) {
    stage->tap("cardNumber");
    for (const auto& words :
         std::vector<std::string>{number, "8", "２０２９", "123", "Roland \"Rolly\" Weber\\"}) {
      engine::input().edited()->selectAll();
      engine::input().typed(words);
      engine::input().keyDown("tab", false, false);
    }
    stage->tap("payButton");
    until([&] { return !i()->r->isAwaited("qorPurchase"); });
    stage->step(2);
  }
};

// A refused card isn't saved. One that has paid is, without its security code, and can pay again.
TEST_F(RealMoney, BuysGemsAtOnceAndKeepsTheCardThatPaid) {
  playAs("captain");
  const auto before = gems();
  choosePackage();
  stage->step(12);
  picture("payment");
  pay("4242424242424240");
  EXPECT_EQ(i()->payments->cards().Count(), 0);

  pay("4242424242424242");
  until([&] { return gems() > before; });
  ASSERT_EQ(i()->payments->cards().Count(), 1);
  EXPECT_FALSE(i()->payments->cards()[0].HasField("cardCVC"));
  EXPECT_EQ(i()->payments->cards()[0]["holderName"].str(), "Roland 'Rolly' Weber");
  // The path, which logs show, doesn't contain the number.
  EXPECT_EQ(i()->payments->cards()[0].path(), "$.playerInfo.cards");

  const auto once = gems();
  choosePackage();
  stage->step(12);
  picture("a saved card");
  const auto price = stage->find("cardList")->children()[0]->find("price")->get<Text>()->text();
  EXPECT_EQ(stage->text("payButton/price"), "Pay " + price);
  stage->tapRow("cardList", 0, "useButton");
  EXPECT_FALSE(i()->payments->payWithSavedCard("4242424242424242"));  // one payment at a time
  until([&] { return gems() > once; });
  i()->payments->deleteCard("4242424242424242");
  EXPECT_EQ(i()->payments->cards().Count(), 0);
}

TEST_F(RealMoney, IsPaidOnceWhenTheAnswerIsLost) {
  playAs("captain");
  const auto points = [&] { return db()["playerInfo"]["vip"]["currentPoints"].n(); };
  until([&] { return i()->tasks->getDailyCountdown() > 0; });  // today's VIP point has been given
  const auto before = points();
  choosePackage();
  i()->payments->payWithCard(BSONObject::obj({{"cardNumber", "4242424242424242"}}));
  until([&] { return i()->r->isBusy && i()->r->currentCommand == "qorPurchase"; });
  for (Rounds rounds; !onServer()["playerInfo"]["firstPurchased"].b(); ++rounds)
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  server.stop();
  restartServer();
  restartGame();
  until([&] { return points() > before; });
  for (int k = 0; k < 2; ++k) heartbeat();
  EXPECT_EQ(points(), before + 100);
}

// The system's wallet may refuse either step; then no purchase is sent.
TEST_F(RealMoney, MayComeFromAWallet) {
  playAs("captain");
  choosePackage();
  const auto before = gems();
  i()->payments->createAlipaySourceCallback(engine::Answer::failed);
  i()->payments->createAlipayTokenCallback("");
  EXPECT_FALSE(i()->r->isAwaited("qorPurchase"));
  i()->payments->createAlipaySourceCallback(engine::Answer::done);
  i()->payments->createAlipayTokenCallback(R"(token "1"\)");
  until([&] { return gems() > before; });
}

// A wallet that answers when the test tells it to.
struct SlowWallet : engine::Purchases {
  bool listed(std::string_view) override { return false; }
  std::string price(std::string_view) override { return ""; }
  void buy(std::string_view, std::function<void(engine::Answer)>) override {}
  void wallet(int64_t, std::string_view, std::function<void(engine::Answer)> source,
              std::function<void(engine::Answer, std::string)> token) override {
    answer = [=] {
      source(engine::Answer::done);
      token(engine::Answer::done, "token 2");
    };
  }
  std::function<void()> answer;
};

TEST_F(RealMoney, TimesOutWhenTheServerHangsAndIsNotTakenAfterLeaving) {
  const auto wallet = new SlowWallet;
  std::unique_ptr<engine::Purchases> usual(wallet);
  std::swap(engine::services().purchases, usual);
  playAs("captain");
  choosePackage();
  const RawLinkEnd silent;
  i()->payments->payWithWallet();
  until([&] { return !i()->r->isBusy; });
  i()->r->xioServer.port = silent.port();
  wallet->answer();
  until([&] { return i()->r->failedTimes > 0; }, 10);

  restartGame();
  choosePackage();
  i()->payments->payWithWallet();
  restartGame();
  wallet->answer();
  EXPECT_FALSE(i()->r->isAwaited("qorPurchase"));
  std::swap(engine::services().purchases, usual);
}

}  // namespace
}  // namespace game
