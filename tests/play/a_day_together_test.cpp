#include "data/file_io.h"
#include "rules/attack.h"
#include "rules/bro_war.h"
#include "rules/brotherhood.h"
#include "rules/cities.h"
#include "rules/city_war.h"
#include "rules/council.h"
#include "rules/opponents.h"
#include "rules/rewards.h"
#include "rules/units.h"
#include "tests/play/on_the_map.h"
#include "ui/popups.h"

namespace game {
namespace {

// The president of a brotherhood plays through a day, from one screen to the next.
class ADayTogether : public OnTheMap {
 protected:
  void untilNotWaiting() {
    until([&] { return !u()->wait->isWaiting() && !i()->r->isPaying() && !i()->r->hasSharedChanges(); });
    stage->step(12);
  }
  void open(const char* button) {
    u()->popups->closeAll();
    stage->step(2);
    stage->tap(button);
    stage->step(16);  // what appears under a tap can be tapped only after 0.5 s
  }
  XSONObject own() const { return db()["brotherhood"]; }
  int64_t coins() const { return db()["playerInfo"]["broCoin"].n(); }

  void bringGifts() {
    u()->open("donationUI");
    stage->step(12);
    const auto money = own()["money"].n(), before = coins();
    const auto& row = stage->find("donationUI/resourceContainer")->below().front();
    row->find("count/number")->get<InputField>()->type("20000");
    stage->step();
    stage->tap("donateButton");
    untilNotWaiting();
    heartbeat();
    EXPECT_EQ(own()["money"].n(), money + 20'000);
    EXPECT_EQ(coins(), before + 20);
  }

  void fightAWar() {
    u()->open("broWarUI");
    stage->step(12);
    stage->tap("startWarButton");
    until([&] { return i()->broWar->isBrotherhoodInWar(); });
    stage->step(12);
    const auto chances = i()->broWar->getChancesLeft();
    stage->tap("battleButton");
    until([&] { return i()->opponents->mode() == "broWar" && !u()->wait->isWaiting(); });
    stage->step(12);
    tapWhenUsable("attackButton");
    until([&] { return i()->attack->canBattle(); });
    pass(11);
    untilNotWaiting();
    heartbeat();
    EXPECT_EQ(i()->broWar->getChancesLeft(), chances - 1);
  }

  void takeAPlace() {
    enter();
    std::string free;
    for (const auto& [place, record] : i()->battlefields->active()["cities"])
      if (record["cityType"].str() == "normal" &&
          i()->battlefields->holderOf(record) == Battlefields::Holder::nobody)
        free = place;
    send("rally1", 1000);
    send(free, 1000);
    arrive(free, "emperor");
    // Other players may attack the place, too: then there are battles first.
    until([&, frame = 0]() mutable {
      if (++frame % 30 == 0) pass(20);
      return i()->battlefields->isOurs(free) && at(free) > 0;
    });
    stage->tap("BtnQuit");
    until([&] { return !u()->view->isMap() && !u()->view->isChanging(); });
  }

  void fightForACity() {
    until([&] { return i()->cities->initCitiesDataReceieved(); });
    std::string ucid;
    for (const auto& city : i()->fio->citiesHash.keys())
      if (ucid.empty() && i()->cityWar->isCityDeployable(city) && !i()->cityWar->isCityOwner(city))
        ucid = city;
    ASSERT_NE(ucid, "");
    const auto fought = db()["playerInfo"]["wwBattleCount"].n(0);
    i()->cityWar->chosen.city = ucid;
    u()->open("worldWarUI");
    u()->openOver("wwPreDeployUI");
    stage->step(12);
    stage->tap("wwPreDeployUI/deployButton");
    stage->step(12);
    stage->type("wwDeployUI/rows/lightInfantryUI/count/number", "50");
    stage->step();
    stage->tap("wwDeployUI/deployButton");
    stage->step(12);
    if (stage->find("yesButton")) stage->tap("yesButton");  // accepts illusions
    untilNotWaiting();
    EXPECT_EQ(db()["playerInfo"]["wwBattleCount"].n(0), fought + 1);
  }

  void visitTheCouncil() {
    open("BtnCouncil");
    const auto respect = i()->council->getCouncilRespect();
    stage->tap("respectButton");
    stage->step(12);
    stage->tap("councilRespectUI/donateBtn");
    untilNotWaiting();
    heartbeat();
    EXPECT_GT(i()->council->getCouncilRespect(), respect);
  }

  void spend() {
    open("BtnShop");
    stage->tap("brotherhoodTab");
    stage->step(3);
    const auto before = coins();
    stage->tapRow("brotherhoodPage/shopList", 1, "buyButton");
    stage->step(16);
    stage->tap("confirmYes");
    stage->step(2);
    EXPECT_LT(coins(), before);

    open("BtnCasino");
    stage->tap("vipBet/betButton");
    until([&] { return !i()->rewards->onShow().empty(); });
    i()->rewards->close();
  }
};

TEST_F(ADayTogether, EndsWithClientAndServerInAgreement) {
  playAs("emperor");
  bringGifts();
  fightAWar();
  takeAPlace();
  fightForACity();
  visitTheCouncil();
  spend();
  expectAgreement();

  // The war ends while the player is away, and the next day another device shows the same.
  const auto wars = i()->broWar->getAllBroWarReports().Count();
  pass(25 * 3600);
  heartbeat();
  heartbeat();
  expectAgreement();
  EXPECT_EQ(i()->broWar->getAllBroWarReports().Count(), wars + 1);
  i()->d->finishSaves();
  useMachine("another");
  playAs("emperor");
  EXPECT_EQ(i()->broWar->getAllBroWarReports().Count(), wars + 1);
}

}  // namespace
}  // namespace game
