#include "rules/ledger.h"

#include <filesystem>
#include <thread>
#include <utility>

#include "data/durations.h"
#include "data/file_io.h"
#include "data/inventory_kinds.h"
#include "data/member_at.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "net/rtsx.h"
#include "rules/arena.h"
#include "rules/attack.h"
#include "rules/bro_army.h"
#include "rules/brotherhood.h"
#include "rules/campaigns.h"
#include "rules/casino.h"
#include "rules/cities.h"
#include "rules/city_war.h"
#include "rules/council.h"
#include "rules/foreign_ministry.h"
#include "rules/gem_offers.h"
#include "rules/inventory.h"
#include "rules/opponents.h"
#include "rules/reports.h"
#include "rules/shields.h"
#include "rules/shop.h"
#include "running/leaving.h"
#include "tests/play/played.h"
#include "ui/view.h"
#include "worldmap/battlefields.h"
#include "worldmap/marches.h"

namespace game {
namespace {

// How the game ends right after orders were paid.
struct End {
  const char* name;
  bool arrived;    // the server has carried out the orders, but no answer was dealt with
  bool elsewhere;  // the player goes on with another device; the server knows what was paid
};
constexpr End ends[] = {{"KilledBeforeItLeft", false, false},
                        {"KilledBeforeTheAnswer", true, false},
                        {"GoneElsewhereBeforeItLeft", false, true},
                        {"GoneElsewhereBeforeTheAnswer", true, true}};
void PrintTo(const End& end, std::ostream* out) { *out << end.name; }

// What happens before the player goes on.
enum class Then : uint8_t { nothing, restart, shortRun };
constexpr const char* thenNames[] = {"", "AndTheServerIsRestarted", "AndTheNextRunEndsAtOnce"};
void PrintTo(Then then, std::ostream* out) { *out << thenNames[size_t(then)]; }

// An order that the player pays for. It raises the number `had` by `by`.
struct Deed {
  const char* name;
  std::function<bool()> pay;
  std::function<int64_t()> had;
  int64_t by = 1;
};

struct Round {
  std::function<void()> prepare;  // before the orders, and again in the next run
  std::vector<Deed> deeds;
};

class PaidFor : public Played {
 protected:
  XSONObject open() const {
    const auto orders = db()["playerInfo"]["openOrders"];
    return orders.exists() ? orders : XSONObject::obj();
  }
  std::function<int64_t()> number(const std::string& path) {
    return [=, this] { return memberIfThere(db(), path).n(0); };
  }

  void changeMachine() { useMachine((isAtOffice_ = !isAtOffice_) ? "office" : "machine"); }
  void enter() {
    startGame();
    i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    if (i()->startup->panel() == Startup::Panel::welcome) i()->accounts->login("emperor", "secret");
    untilPlaying();
  }
  void enterAndSettle() {
    enter();
    untilSettled();
  }
  void untilSettled() {
    until([&] { return i()->sync->isAnswered() && open().Count() == 0 && !i()->r->isPaying(); });
    heartbeat();
    heartbeat();
  }

 private:
  bool isAtOffice_ = false;
};

class EndsRightAfterOrders : public PaidFor, public testing::WithParamInterface<std::tuple<End, Then>> {
 protected:
  std::set<std::string> joined() const {  // battlefields
    std::set<std::string> all;
    for (const auto& [none, field] : i()->battlefields->list())
      if (i()->battlefields->isJoined(field["uaid"].str())) all.insert(field["uaid"].str());
    return all;
  }

  bool isAnyQueued() const {
    for (const auto& [key, order] : open())
      if (i()->r->isQueued(order["command"].str())) return true;
    return false;
  }

  bool serverKnowsOrders() {
    const auto told = onServer()["playerInfo"]["openOrders"];
    return told.exists() && told.Count() == open().Count();
  }

  // Places all orders at once, up to the moment at which the game ends.
  void pay(const std::vector<Deed>& deeds) {
    const auto& end = std::get<End>(GetParam());
    until([&] { return i()->sync->allowHeartbeat() && !i()->r->isBusy; });
    if (end.arrived) {  // holds back all answers
      i()->r->answers.on("held", [this](BSONObject, AnswerToken token) { held_ = std::move(token); });
      i()->r->answers.add("held", BSONObject::obj());
      until([&] { return held_ != nullptr; });
    }
    if (end.elsewhere)
      i()->sync->heartbeat();  // the heartbeat leaves first, with all prices
    else if (!end.arrived)
      i()->r->xioServer.port = 1;  // a port without a server
    for (const auto& deed : deeds) EXPECT_TRUE(deed.pay()) << deed.name;
    stage->step();
    if (end.elsewhere) until([&] { return i()->r->isBusy && i()->r->currentCommand == "heartbeat"; });
    if (end.arrived) until([&] { return !isAnyQueued(); });
    // Waits for the heartbeat under way without another frame.
    for (int k = 0; end.elsewhere && !serverKnowsOrders() && k < 10'000; ++k)
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    i()->d->finishSaves();
    held_.reset();
  }

  void meanwhile() {
    const auto& [end, then] = GetParam();
    if (end.elsewhere) changeMachine();
    if (then == Then::nothing) return;
    if (then == Then::shortRun) enter();
    server.stop();
    if (then == Then::shortRun) {
      stage->step();
      i()->leaving->quitGame();
      until([] { return engine::device().quitting(); });
    }
    restartServer();
  }

 private:
  AnswerToken held_;
};

TEST_P(EndsRightAfterOrders, EachOrderIsPaidAndCarriedOutOnce) {
  playAs("emperor");
  for (const char* store : {"money", "material", "timeSand", "civilizationRes"}) overfill(store);
  db()["units"].SetField("broArmy", XSONObject::obj());  // or the player can't borrow again
  i()->sync->setUnits();
  const auto queued = [&](const char* command) { return i()->r->isQueued(command); };
  const auto reports = [&] { return int64_t(i()->reports->all(Reports::attacks).Count()); };
  const auto nothing = [] { return int64_t(0); };

  const auto goToTheMap = [&] {
    i()->battlefields->getRTSInitData();
    until([&] { return i()->rtsX->isConnected && i()->battlefields->hasList(); });
    i()->battlefields->enter(*joined().begin());
    until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
  };

  // Each round has at most one battle or army that leaves the camp: only one can be under way at a time.
  const std::vector<Round> rounds = {
      {[&] {
         i()->opponents->findMatch();
         until([&] { return !i()->opponents->oppID().empty(); });
       },
       {{"a shield",
         [&] {
           i()->shields->addShieldTime(8);
           return queued("protectStart");
         },
         [&] { return db()["battles"]["protectUntil"].n() / hourMs; }, 8},
        {"an attack", [&] { return i()->attack->attack(); }, reports},
        {"other opponents in the arena",
         [&] {
           i()->arena->reMatch();
           return queued("getArenaMatch");
         },
         nothing, 0},
        {"a gift to the brotherhood",
         [&] {
           const auto gift = XSONObject::obj({{"civilizationRes", 5000}});
           return i()->brotherhood->donateToBrotherhood(XSONObject::obj({{"resource", gift}}));
         },
         number("brotherhood.civilizationRes"), 5000},
        {"a blessing", [&] { return i()->brotherhood->broUpgradeBuff("6"); },
         number("brotherhood.memberBuff.6.curLv")},
        {"soldiers of the brotherhood", [&] { return i()->broArmy->broTrain({7}); },
         number("brotherhood.units.lightInfantry.own"), 7},
        {"a bet", [&] { return i()->casino->play(Casino::Bet::goldOnce); }, number("bet.goldBet.inputSum"),
         i()->casino->getPrice(Casino::Bet::goldOnce)},
        {"a bomb",
         [&] {
           return i()->ledger->spend({{"playerInfo.gem", -10}, {"playerInfo.rts.items.bomb2.own", 1}});
         },
         number("playerInfo.rts.items.bomb2.own")}}},

      {[&] {
         i()->arena->getFirstMatch();
         i()->battlefields->getRTSInitData();
         until([&] { return i()->opponents->arenaMatchData().exists() && i()->battlefields->hasList(); });
       },
       {{"an attack in the arena",
         [&] {
           i()->opponents->challenge("arena", i()->opponents->arenaMatchData()["matchData"].keys().back());
           return i()->attack->attack();
         },
         reports},
        {"knowledge for the council", [&] { return i()->council->giveKnowledge(1000); },
         number("councils.current.civPoints"), 1000},
        {"respect for the council", [&] { return i()->council->payRespect(); },
         number("councils.current.respect")},
        {"the brotherhood's barrack", [&] { return i()->broArmy->upgradeBroBarrack(); },
         number("brotherhood.barrackLv")},
        {"a sale from its store",
         [&] { return i()->inventory->sellBroInventoryItem(itemKind, "item1", 1, 3); },
         [&] { return -db()["brotherhood"]["items"]["item1"]["count"].n(); }, 3},
        {"a new member",
         [&] { return i()->foreignMinistry->acceptMember(db()["brotherhood"]["applicants"].keyAt(0)); },
         number("brotherhood.currentMember")},
        {"a way into a battlefield",
         [&] {
           for (const auto& [none, field] : i()->battlefields->list())
             if (!i()->battlefields->isJoined(field["uaid"].str())) return i()->battlefields->join(field);
           return false;
         },
         [&] { return int64_t(joined().size()); }}}},

      {[] {},
       {{"a campaign",
         [&] {
           i()->campaigns->getCampaignMatch();
           return i()->attack->attack();
         },
         reports}}},

      {goToTheMap,
       {{"an army on the map",
         [&] {
           return i()->marches->deploy("camp", "rally1", {{"heavyInfantry", 10}});
         },
         [&] {
           int64_t all = 0;
           for (const auto& [name, unit] : i()->marches->troopsAt("rally1")) all += unit["own"].n();
           return all;
         },
         10}}},

      {[&] { until([&] { return i()->cities->initCitiesDataReceieved(); }); },
       {{"an army for a city",
         [&] {
           for (const auto& ucid : i()->fio->citiesHash.keys())
             if (i()->cityWar->isCityDeployable(ucid) && !i()->cityWar->isCityOwner(ucid))
               return i()->cityWar->deploy(ucid, {5}, 1);
           return false;
         },
         number("playerInfo.wwBattleCount")},
        {"a loan", [&] { return i()->broArmy->borrow(UnitType::heavyInfantry, 5); },
         number("units.broArmy.own"), 5}}},
  };
  for (const auto& [prepare, deeds] : rounds) {
    prepare();
    std::vector<int64_t> had;
    for (const auto& deed : deeds) had.push_back(deed.had());
    pay(deeds);
    std::map<std::string, std::pair<int64_t, int64_t>> balances;
    for (const auto& [key, order] : open())
      for (const auto& [path, by] : order["entries"])
        // The stores and the stamina refill meanwhile.
        balances[path] = {memberAt(db(), path).n(), std::abs(by.n()) / 3};
    meanwhile();
    enterAndSettle();
    for (const auto& [path, balance] : balances) {
      const auto now = memberAt(db(), path).n();
      if (path == "battles.matchBattlingUntil" && now == 0) continue;  // the fight is over already
      EXPECT_NEAR(double(now), double(balance.first), double(balance.second)) << path;
    }
    pass(11);  // the fight is over
    prepare();
    for (size_t k = 0; k < deeds.size(); ++k)
      EXPECT_EQ(deeds[k].had(), had[k] + deeds[k].by) << deeds[k].name;
    expectAgreement();
  }
}
INSTANTIATE_TEST_SUITE_P(Each, EndsRightAfterOrders,
                         testing::Combine(testing::ValuesIn(ends),
                                          testing::Values(Then::nothing, Then::restart, Then::shortRun)),
                         [](const auto& info) {
                           return std::get<End>(info.param).name +
                                  std::string(thenNames[size_t(std::get<Then>(info.param))]);
                         });

// A power failure after the server has received the gift: the next start finds the disk as it was then.
TEST_F(PaidFor, AnOrderThatHasLeftIsOnTheDisk) {
  playAs("emperor");
  const auto scrolls = number("compoundScrolls.compoundScroll1.lv1Count");
  const auto given = [this] {
    return onServer()["brotherhood"]["compoundScrolls"]["compoundScroll1"]["lv1Count"].n();
  };
  const auto had = scrolls(), before = given();
  until([&] { return i()->sync->allowHeartbeat() && !i()->r->isBusy && i()->d->isSecDBFullySync(); });
  EXPECT_TRUE(i()->brotherhood->donateToBrotherhood(
      XSONObject::Parse(R"({"resource":{},"compoundScroll":{"compoundScroll1":1}})")));
  stage->step();  // however slow the disk is, the command waits for it
  EXPECT_TRUE(i()->r->currentCommand != "donateToBrotherhood" || i()->d->isSecDBFullySync());
  until([&] { return given() > before; });
  std::filesystem::copy(folder.path / "machine", folder.path / "later",
                        std::filesystem::copy_options::recursive);
  stage.reset();
  useMachine("later");
  enterAndSettle();
  EXPECT_EQ(scrolls(), had - 1);
  EXPECT_EQ(given(), before + 1);
}

// The connection was down for more than a day, longer than the client keeps its keys; older versions of the
// game noted none.
TEST_F(PaidFor, AnOrderIsPaidOnceHoweverLateItLeaves) {
  playAs("emperor");
  const auto scrolls = number("compoundScrolls.compoundScroll1.lv1Count");
  const auto given = [this] {
    return onServer()["brotherhood"]["compoundScrolls"]["compoundScroll1"]["lv1Count"].n();
  };
  for (const std::string game : {"closed", "older", "open"}) {
    SCOPED_TRACE(game);
    until([&] { return i()->sync->allowHeartbeat() && !i()->r->isBusy; });
    const auto had = scrolls(), before = given();
    const auto port = std::exchange(i()->r->xioServer.port, 1);  // a port without a server
    i()->sync->heartbeat();
    EXPECT_TRUE(i()->brotherhood->donateToBrotherhood(
        XSONObject::Parse(R"({"resource":{},"compoundScroll":{"compoundScroll1":1}})")));
    stage->step();
    if (game == "older") i()->d->ramSynckeys.RemoveField(open().keyAt(0));
    if (game != "open") {
      i()->d->finishSaves();
      stage.reset();
    }
    server.advance(30 * hourMs);
    if (game == "open") {
      engine::gameClock().noteSleep(30 * 3600);
      i()->r->xioServer.port = port;
      untilSettled();
    } else {
      enterAndSettle();
    }
    EXPECT_EQ(scrolls(), had - 1);
    EXPECT_EQ(given(), before + 1);
  }
}

// The server learns of a price at once, and must learn of what was bought, too.
TEST_F(PaidFor, APurchaseIsThereOnAnotherDevice) {
  playAs("emperor");
  const auto gems = number("playerInfo.gem");
  const std::vector<Deed> deeds = {
      {"a bet", [&] { return i()->casino->play(Casino::Bet::gemOnce); }, number("bet.gemBet.inputSum")},
      {"a bomb",
       [&] {
         return i()->ledger->spend({{"playerInfo.gem", -10}, {"playerInfo.rts.items.bomb2.own", 1}});
       },
       number("playerInfo.rts.items.bomb2.own")},
      {"experience from the shop",
       [&] {
         i()->shop->tryBuy(i()->shop->goods("item").back());
         return i()->gemOffers->doGemUsage();
       },
       number("playerInfo.prestige")}};
  for (const auto& [name, pay, had, by] : deeds) {
    SCOPED_TRACE(name);
    const auto before = had();
    EXPECT_TRUE(pay());
    const auto left = gems(), has = had();
    EXPECT_GT(has, before);
    until([&] { return onServer()["playerInfo"]["gem"].n() == left; });
    changeMachine();
    enterAndSettle();
    EXPECT_EQ(gems(), left);
    EXPECT_EQ(had(), has);
  }
}

}  // namespace
}  // namespace game
