#include "rules/casino.h"

#include "engine/camera.h"
#include "engine/inside/input.h"
#include "engine/inside/seen.h"
#include "engine/program.h"
#include "rules/rewards.h"
#include "tests/play/played.h"

namespace game {
namespace {

class AtTheCasino : public Played {};

// If the game is killed right after a bet, the bet is paid and its prize kept, also on the server.
TEST_F(AtTheCasino, PriceAndPrizesAreKeptTogether) {
  playAs("emperor");
  stage->tap("BtnCasino");
  stage->step(12);
  picture("casino");
  const auto isOn = [&](const char* bet) { return stage->find(bet)->isVisible(); };
  EXPECT_TRUE(isOn("vipBet") && !isOn("gemTenTimes"));
  for (Rounds rounds; i()->casino->play(Casino::Bet::vip); ++rounds) i()->rewards->close();
  stage->step(2);
  EXPECT_TRUE(isOn("gemTenTimes") && !isOn("vipBet"));  // no free bet is left
  const auto before = db()["playerInfo"]["gem"].n(), price = i()->casino->getPrice(Casino::Bet::gemOnce);
  EXPECT_TRUE(i()->casino->play(Casino::Bet::gemOnce));
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), before - price);
  stage->step(2);
  i()->rewards->close();
  restartGame();
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), before - price);
  EXPECT_GT(db()["bet"]["gemBet"]["inputSum"].n(), 0);

  u()->open("vipUI");
  stage->step(12);
  picture("vip");
  stage->tap("minusBtn");
  EXPECT_EQ(stage->text("level"), "VIP Lv. 9");
  for (Rounds rounds; stage->text("level") != "VIP Lv. 2"; ++rounds) stage->tap("minusBtn");
  const auto minus = engine::middleOnScreen(*stage->find("minusBtn")).value();
  engine::runFrame(1.0 / 30, [&] {  // two taps before the button disappears
    for (int k = 0; k < 2; ++k) {
      engine::input().fingerDown(1, minus);
      engine::input().fingerUp(1, minus);
    }
  });
  stage->step();
  EXPECT_EQ(stage->text("level"), "VIP Lv. 1");
}

}  // namespace
}  // namespace game
