#include "data/database.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/text.h"
#include "rules/buff_manager.h"
#include "rules/casino.h"
#include "rules/vip.h"
#include "texts/council_texts.h"
#include "ui/marks.h"

namespace game {
namespace {

// A card on the casino's table: places one of the bets, for the price shown.
class BtnBet : public GameComponent {
 public:
  SCENE(int, bet);  // a Casino::Bet
  SCENE(Button, betButton);
  SCENE(Text, price);
  ACTIONS(play);

  void eachFrame() override {
    const auto which = Casino::Bet(bet);
    price->setText(which == Casino::Bet::vip
                       ? text("FREE", {std::to_string(std::max<int64_t>(0, i->vip->getVIPBetLeft()))})
                       : std::to_string(i->casino->getPrice(which)));
    setUsable(*betButton, i->casino->isPossible(which));
  }
  void play() { i->casino->play(Casino::Bet(bet)); }
};
COMPONENT(BtnBet);

// The casino's table. While free bets are left, their card replaces that of the most expensive bet.
class CtlCasinoUI : public GameComponent {
 public:
  SCENE(Text, gold, gem, casinoBuff);
  SCENE(Object, gemTenTimes, vipBet);

  void shown() override { i->vip->refreshVIPBet(); }
  void eachFrame() override {
    const auto info = i->d->db["playerInfo"];
    gold->setText(getNumberText(info["money"]["curPoints"].n()));
    gem->setText(getNumberText(info["gem"].n()));
    const bool isFree = i->vip->getVIPBetLeft() > 0;
    vipBet->show(isFree);
    gemTenTimes->show(!isFree);
    casinoBuff->show(i->bm->getBetPolicyBonus() != 0);
    casinoBuff->setText(u->councilTexts->getCouncilCasinoBuffDesc());
  }
};
COMPONENT(CtlCasinoUI);

}  // namespace
}  // namespace game
