#include <array>
#include <filesystem>
#include <thread>

#include "data/durations.h"
#include "data/file_io.h"
#include "data/member_at.h"
#include "engine/clock.h"
#include "rules/attack.h"
#include "rules/bro_army.h"
#include "rules/brotherhood.h"
#include "rules/campaigns.h"
#include "rules/chat.h"
#include "rules/city_lists.h"
#include "rules/council.h"
#include "rules/messages.h"
#include "rules/missions.h"
#include "rules/opponents.h"
#include "rules/payments.h"
#include "rules/reports.h"
#include "rules/resources.h"
#include "rules/shields.h"
#include "rules/spies.h"
#include "rules/training.h"
#include "tests/play/played.h"
#include "tests/server/test_client.h"
#include "ui/popups.h"
#include "ui/wait.h"

namespace game {
namespace {

// A player with a phone and a tablet, a bad connection, and a server that is restarted now and then.
class TwoDevices : public Played {
 protected:
  // Starts the game on a device. On the other one it was killed, or is still open.
  void playWith(const char* device, const char* player = "captain") {
    if (stage) i()->d->finishSaves();
    useMachine(device);
    startGame();
    i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    if (i()->startup->panel() == Startup::Panel::welcome) i()->accounts->login(player, "secret");
    untilPlaying();
    untilSettled();
  }
  void untilSettled() {
    until([&] { return i()->sync->isAnswered() && !i()->r->isPaying() && !i()->r->hasSharedChanges(); });
    heartbeat();
  }

  // Waits until the server has carried out a command, without a frame in which the game could get the answer.
  void untilArrived(std::string_view command, const std::function<bool()>& hasArrived) {
    // On a busy machine the answer may have come within the same frame.
    until([&] { return hasArrived() || (i()->r->isBusy && i()->r->currentCommand == command); });
    for (int k = 0; k < 10'000 && !hasArrived(); ++k)
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }

  int64_t soldiers() const { return db()["units"]["heavyInfantry"]["own"].n(); }
  void train(int count) {
    u()->open("barrackTrainUI");
    stage->step(12);
    stage->type("trainUI/rows/heavyInfantryUI/count/number", std::to_string(count));
    stage->step();
    stage->tap("BtnDoTrain");
    stage->step(5);
    u()->popups->closeAll();
  }
  void trainAtOnce() {  // a screen would take some frames, in which a heartbeat may be refused
    Training::Amounts one{};
    one[UnitType::heavyInfantry] = 1;
    EXPECT_TRUE(i()->training->train(one));
  }
  int64_t gifts() const { return db()["playerInfo"]["broDonation"].n(); }
  void give(int64_t money) {
    const auto gift = XSONObject::obj({{"resource", XSONObject::obj({{"money", money}})}});
    EXPECT_TRUE(i()->brotherhood->donateToBrotherhood(gift));
    stage->step();  // what has changed is saved at the end of a frame
  }
};

TEST_F(TwoDevices, HaveAllThatWasDoneOnEither) {
  playWith("phone");
  i()->resources->incMoney(20'000);
  const auto soldiersBefore = soldiers(), giftsBefore = gifts();
  train(3);

  // The server is restarted while a gift is under way. The player only sees that it takes a moment.
  server.stop();
  give(1000);
  until([&] { return i()->r->failedTimes > 0; });
  restartServer();
  untilSettled();
  EXPECT_EQ(gifts(), giftsBefore + 1000);
  EXPECT_TRUE(i()->r->globalStatus());
  EXPECT_FALSE(u()->wait->isWaiting());
  i()->chat->say(Chat::world, "Still here");
  until([&] {
    const auto said = i()->a->channel(Chat::world).msgReceived;
    return said.exists() && said.Count() > 0 && said[said.Count() - 1]["Content"].str("") == "Still here";
  });

  // The next gift has arrived when the connection breaks and the server is restarted.
  const auto store = [&] { return onServer()["brotherhood"]["money"].n(); };
  const auto had = store();
  give(1000);
  untilArrived("donateToBrotherhood", [&] { return store() > had; });
  i()->r->commandFailed();
  server.stop();
  restartServer();
  untilSettled();
  EXPECT_EQ(gifts(), giftsBefore + 2000);
  EXPECT_EQ(store(), had + 1000);

  give(1000);  // and the game is killed right after
  playWith("phone");
  playWith("tablet");
  EXPECT_EQ(soldiers(), soldiersBefore + 3);
  EXPECT_EQ(gifts(), giftsBefore + 3000);

  // The player goes on without a connection, until the battery is empty.
  server.stop();
  train(2);
  i()->d->finishSaves();
  stage.reset();
  restartServer();
  playWith("tablet");
  EXPECT_EQ(soldiers(), soldiersBefore + 5);

  playWith("phone");
  EXPECT_EQ(soldiers(), soldiersBefore + 5);
  EXPECT_EQ(gifts(), giftsBefore + 3000);
  train(1);
  playWith("tablet");
  EXPECT_EQ(soldiers(), soldiersBefore + 6);
  EXPECT_EQ(gifts(), giftsBefore + 3000);
}

// The tablet has replaced the phone, and a restart of the server doesn't change that.
TEST_F(TwoDevices, TheReplacedOneStaysOutAfterARestartOfTheServer) {
  const std::pair<const char*, std::function<void()>> deeds[] = {
      {"a gift, before a heartbeat", [this] { give(1000); }},
      {"a training, after one", [this] { trainAtOnce(); }}};
  for (const auto& [name, act] : deeds) {
    SCOPED_TRACE(name);
    playWith("phone");
    TestClient tablet(server);
    tablet.login("captain", "secret");
    const auto known = [this] {
      const auto player = server.player("captain");
      return std::array{player["playerInfo"]["gem"].n(), player["brotherhood"]["money"].n(),
                        player["units"]["heavyInfantry"]["own"].n()};
    };
    const auto before = known();
    server.stop();
    restartServer();
    i()->resources->incGem(1000);
    act();
    until([&] { return !i()->r->globalStatus(); });
    EXPECT_EQ(i()->r->maintenanceMsg(), i()->lng->getLocalizedText("multiLogin"));
    std::this_thread::sleep_for(std::chrono::milliseconds(100));  // in case something has left after all
    EXPECT_EQ(known(), before);
  }
}

// The phone sleeps with the game open; when it wakes, its clock catches up.
TEST_F(TwoDevices, ProgressOnTheTabletIsKeptWhenThePhoneWakes) {
  playWith("phone");
  const auto gems = [&] { return db()["playerInfo"]["gem"].n(); };
  for (const double away : {15, 600}) {
    const auto before = gems();
    TestClient tablet(server);
    tablet.login("captain", "secret");
    tablet.firstHeartbeat(XSONObject::obj({{"lastServerTime", server.now()}}));
    server.advance(int64_t(away * 1000));
    const auto units = onServer()["units"];
    units["heavyInfantry"]["own"].IncNumber(100);
    tablet.heartbeat(
        XSONObject::obj({{"lastServerTime", server.now()}, {"gem", before + 5000}, {"units", units}}));
    engine::gameClock().noteSleep(away + 60);
    const auto men = soldiers();
    trainAtOnce();  // before the phone hears of it
    until([&] { return !i()->r->globalStatus(); });
    EXPECT_EQ(i()->r->maintenanceMsg(), i()->lng->getLocalizedText("multiLogin"));
    playWith("phone");
    EXPECT_EQ(gems(), before + 5000) << away;
    EXPECT_EQ(soldiers(), men + 100) << away;
  }
}

// The answer to the first heartbeat is lost, and the game is closed. If the player has only this device, the
// data isn't loaded anew.
TEST_F(TwoDevices, ALostFirstAnswerDoesNotReloadTheOnlyDevice) {
  playWith("phone");
  sidesMayDiffer = true;
  db()["playerInfo"].SetField("probe", 1);  // a change that the server isn't told of
  i()->d->syncLocalDB();
  i()->d->finishSaves();
  const auto last = [&] { return onServer()["playerInfo"]["lastRuns"].ToString(); };
  const auto before = last();
  startGame();
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  untilArrived("heartbeatInit", [&] { return last() != before; });
  restartGame();
  EXPECT_TRUE(db()["playerInfo"].HasField("probe"));
}

// The disk of the player's only device was full for a while, so its save is older than what the server knows.
TEST_F(TwoDevices, AnOutdatedSaveTakesNothingBack) {
  playWith("phone");
  i()->d->finishSaves();
  std::filesystem::copy(folder.path / "phone", folder.path / "full disk",
                        std::filesystem::copy_options::recursive);
  const auto before = soldiers();
  train(3);
  untilSettled();
  playWith("full disk");
  EXPECT_EQ(soldiers(), before + 3);
}

// The save was written before the player's last order.
TEST_F(TwoDevices, AnOutdatedSaveGetsWhatTheLastOrderBrought) {
  playWith("phone");
  overfill("money");
  heartbeat();
  i()->d->finishSaves();
  std::filesystem::copy(folder.path / "phone", folder.path / "full disk",
                        std::filesystem::copy_options::recursive);
  const auto store = [this] { return onServer()["brotherhood"]["money"].n(); };
  const auto before = gifts(), had = store();
  give(10'000);
  untilArrived("donateToBrotherhood", [&] { return store() > had; });
  playWith("full disk");
  EXPECT_EQ(gifts(), before + 10'000);
}

// An order from the day before is refused, and the connection breaks before the server learns that the client
// knows of the refusal.
TEST_F(TwoDevices, ProgressAfterARefusedOrderIsKept) {
  playWith("phone");
  auto store = memberAt(db(), "brotherhood.units.heavyInfantry.own");
  store.IncNumber(1);  // one more than the server has, as if another member had just borrowed it
  const auto cutConnection = [this] { i()->r->xioServer.port = 1; };
  cutConnection();
  ASSERT_TRUE(i()->broArmy->borrow(UnitType::heavyInfantry, store.n()));
  stage->step();
  i()->d->finishSaves();
  server.advance(25 * hourMs);
  startGame();
  i()->r->answers.opening = [&, open = i()->r->answers.opening](std::string_view key, bool success) {
    open(key, success);
    if (!key.empty()) cutConnection();
  };
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  untilPlaying();
  until([&] { return db()["playerInfo"]["openOrders"].Count() == 0; });
  EXPECT_FALSE(i()->broArmy->hasBorrowedUnits());  // the refused soldiers are given back
  const auto before = soldiers();
  trainAtOnce();
  stage->step();
  playWith("phone");
  EXPECT_EQ(soldiers(), before + 1);
}

// The answer to the last heartbeat has set the client's clock back, and the connection breaks.
TEST_F(TwoDevices, ProgressIsKeptThoughTheClockWasFast) {
  playWith("phone");
  const auto before = soldiers();
  i()->d->serverTime += 120'000;
  heartbeat();
  server.stop();
  for (int k = 0; k < 3; ++k) train(1);
  i()->d->finishSaves();
  stage.reset();
  restartServer();
  playWith("phone");
  EXPECT_EQ(soldiers(), before + 3);
}

// The phone's order has arrived, but not yet the heartbeat that tells its balances.
TEST_F(TwoDevices, AnOrderIsPaidThoughTheTabletTakesOverAtThatMoment) {
  struct Deed {
    const char* command;
    std::function<void()> order;
    const char *price, *gain;
  };
  const Deed deeds[] = {
      {"donateToBrotherhood", [this] { give(1000); }, "playerInfo.money.curPoints", "brotherhood.money"},
      {"payRespectToCouncil", [this] { EXPECT_TRUE(i()->council->payRespect()); },
       "playerInfo.money.curPoints", "councils.current.respect"},
      {"protectStart", [this] { i()->shields->addShieldTime(8); }, "playerInfo.timeSand.curPoints",
       "battles.protectUntil"}};
  for (const auto& [command, order, price, gain] : deeds) {
    SCOPED_TRACE(command);
    playWith("phone", "emperor");
    for (const char* store : {"money", "timeSand"}) overfill(store);
    heartbeat();
    const auto known = [&](const char* path) { return memberAt(onServer(), path).n(); };
    const auto had = known(price), before = known(gain), own = i()->d->get(price).n();
    order();
    const auto paid = own - i()->d->get(price).n();
    EXPECT_GT(paid, 0);
    untilArrived(command, [&, gain = gain] { return known(gain) != before; });
    TestClient tablet(server);
    tablet.login("emperor", "secret");
    until([&] { return !i()->r->globalStatus(); });
    until([&] { return known(price) == had - paid; }, 5);
  }
}

// The answer is lost. The player opens the game on the tablet, closes it at once, and goes on with the phone.
TEST_F(TwoDevices, AnOrderIsPaidOnceWhenItsAnswerIsLost) {
  playWith("phone", "emperor");
  const auto store = [&] { return onServer()["brotherhood"]["items"]["item1"]["count"].n(); };
  const auto own = [&] { return db()["items"]["item1"]["count"].n(); };
  const auto had = store(), before = own();
  EXPECT_TRUE(
      i()->brotherhood->donateToBrotherhood(XSONObject::Parse(R"({"resource":{},"item":{"item1":1}})")));
  untilArrived("donateToBrotherhood", [&] { return store() > had; });
  i()->r->commandFailed();
  TestClient(server).login("emperor", "secret");
  until([&] { return !i()->r->globalStatus(); });
  playWith("phone", "emperor");
  EXPECT_EQ(store(), had + 1);
  EXPECT_EQ(own(), before - 1);
}

// The player leaves the brotherhood before the phone gets the answer to a gift. That answer must not bring
// the brotherhood back.
TEST_F(TwoDevices, ALateAnswerDoesNotBringBackABrotherhood) {
  playWith("phone");
  const auto store = [this] { return onServer()["brotherhood"]["money"].n(); };
  const auto before = gifts(), had = store();
  give(1000);
  untilArrived("donateToBrotherhood", [&] { return store() > had; });
  stage.reset();
  TestClient tablet(server);
  tablet.login("captain", "secret");
  tablet.ask("BrotherhoodOperation", XSONObject::obj({{"mode", "quit"}}));
  playWith("phone");
  EXPECT_EQ(gifts(), before + 1000);
  EXPECT_EQ(db()["brotherhood"].Count(), 0);
}

TEST_F(TwoDevices, KeepTheirOwnLocalData) {
  playWith("phone", "emperor");
  i()->missions->addBetMissionPoints("gem", 4000);
  until([&] { return !i()->r->isAwaited("uploadMissionPoints"); });
  pass(25 * 3600);
  heartbeat();
  stage->step(5);
  const auto prize = [&] {
    for (const auto& [none, letter] : i()->messages->getAllMessages())
      if (letter["msgType"].str("") == "NationMission") return letter;
    return XSONObject();
  };
  const auto has = [&] { return i()->payments->cards().Count() * 10 + i()->cityLists->favourites().Count(); };
  ASSERT_TRUE(prize().exists());
  i()->payments->cards().SetField("4242424242424242", XSONObject::obj({{"cardNumber", "4242424242424242"}}));
  for (int k = 0; k < 3; ++k) i()->cityLists->addCityToFavoriate(i()->fio->citiesHash.keyAt(k));
  const auto reports = [&](std::string_view list) { return i()->reports->all(list).Count(); };
  const auto attacks = reports(Reports::attacks), defences = reports(Reports::defences);
  i()->sync->heartbeat();
  until([&] { return i()->r->isBusy; });  // this heartbeat does not know of the deletions yet
  for (const auto list : {Reports::attacks, Reports::defences})
    i()->reports->remove(list, i()->reports->all(list)[0]["urid"].str());
  heartbeat();

  playWith("tablet", "emperor");
  EXPECT_EQ(has(), 0);
  EXPECT_EQ(reports(Reports::attacks), attacks - 1);  // deleted reports don't come back
  EXPECT_EQ(reports(Reports::defences), defences - 1);
  ASSERT_TRUE(prize().exists());
  i()->messages->claimRewards(prize()["umid"].str());
  untilSettled();
  const auto gems = db()["playerInfo"]["gem"].n();

  playWith("phone", "emperor");
  EXPECT_EQ(has(), 13);
  EXPECT_FALSE(prize().exists());
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems);
}

TEST_F(TwoDevices, ShowTheSameReportOfSpies) {
  playWith("phone");
  ASSERT_TRUE(i()->spies->train(5) && i()->spies->march());
  untilSettled();
  server.advance(5 * hourMs);
  const auto reports = [&] { return i()->reports->all(Reports::attacks); };
  const auto before = reports().Count();
  playWith("tablet");
  ASSERT_EQ(reports().Count(), before + 1);
  const auto report = reports()[before].ToString(), urid = reports()[before]["urid"].str();
  const auto gems = db()["playerInfo"]["gem"].n();

  playWith("phone");
  EXPECT_EQ(i()->reports->byURID(Reports::attacks, urid).ToString(), report);
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems);
  i()->reports->remove(Reports::attacks, urid);
  heartbeat();
  playWith("tablet");
  EXPECT_EQ(reports().Count(), before);
}

// The player has opened the game on the phone for a moment, twice.
TEST_F(TwoDevices, ShowTheSameRaids) {
  playWith("phone");
  server.advance(40 * hourMs);  // the shield lasts a day
  for (int k = 0; k < 2; ++k) {
    restartGame();
    i()->d->finishSaves();
  }
  const auto raids = i()->reports->all(Reports::defences).ToString();
  EXPECT_NE(raids, "[]");
  playWith("tablet");
  EXPECT_EQ(i()->reports->all(Reports::defences).ToString(), raids);

  // Asking for revenge counts on both devices, also if the server is restarted right after that.
  const auto raid = [this](int k) { return i()->reports->all(Reports::defences)[k]; };
  ASSERT_TRUE(raid(0)["canRevenge"].b(false));
  i()->reports->askBrotherhood(raid(0)["urid"].str());
  i()->opponents->getTargetMatch(raid(0)["attackerPlayerInfo"]["uuid"].str(), raid(0)["urid"].str());
  until(
      [&] { return !i()->r->isAwaited("getTargetMatch") && !i()->r->isAwaited("brotherhoodWantedRequest"); });
  EXPECT_FALSE(raid(0)["canRevenge"].b());
  server.stop();
  restartServer();
  playWith("phone");
  EXPECT_FALSE(raid(0)["canRevenge"].b());
  EXPECT_TRUE(raid(0)["broRevengeRequested"].b());
}

// The player opens the tablet only after the next day's mission has ended, too, with another winner.
TEST_F(TwoDevices, KeepThePrizeOfTheDayBefore) {
  playWith("phone", "emperor");
  i()->missions->addBetMissionPoints("gem", 4000);
  until([&] { return !i()->r->isAwaited("uploadMissionPoints"); });
  const auto aDayLater = [&] {
    pass(25 * 3600);
    heartbeat();
    stage->step(5);
  };
  aDayLater();
  std::string prize;
  for (const auto& [none, letter] : i()->messages->getAllMessages())
    if (letter["msgType"].str("") == "NationMission") prize = letter["umid"].str();
  ASSERT_NE(prize, "");
  aDayLater();
  playWith("tablet", "emperor");
  const auto letter = i()->messages->getMessageByUMID(prize);
  ASSERT_TRUE(letter.exists());
  const auto gems = db()["playerInfo"]["gem"].n(), won = letter["rewards"]["gem"].n();
  i()->messages->claimRewards(prize);
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems + won);
  untilSettled();
  playWith("phone", "emperor");
  EXPECT_FALSE(i()->messages->getMessageByUMID(prize).exists());
}

// The phone has borrowed the soldiers, but not reported them yet.
TEST_F(TwoDevices, HaveTheSoldiersThatTheBrotherhoodLent) {
  playWith("phone");
  const auto left = [this] { return onServer()["brotherhood"]["units"]["heavyInfantry"]["own"].n(); };
  const auto before = left();
  // Another member has borrowed one of them meanwhile, so the player gets none at first.
  db()["brotherhood"]["units"]["heavyInfantry"]["own"].SetNumber(before + 1);
  ASSERT_TRUE(i()->broArmy->borrow(UnitType::heavyInfantry, before + 1));
  until([&] { return !i()->r->isPaying() && !i()->broArmy->hasBorrowedUnits(); });
  heartbeat();
  ASSERT_TRUE(i()->broArmy->borrow(UnitType::heavyInfantry, 2));
  untilArrived("brotherhoodBorrowUnits", [&] { return left() < before; });
  const auto lent = db()["units"]["broArmy"].ToString();
  playWith("tablet");
  EXPECT_EQ(left(), before - 2);
  EXPECT_EQ(db()["units"]["broArmy"].ToString(), lent);
}

// The order was still open when the borrowed soldiers fell in a raid.
TEST_F(TwoDevices, DoNotBringBackBorrowedSoldiersWhoFell) {
  playWith("phone");
  i()->r->xioServer.port = 1;  // a port without a server
  ASSERT_TRUE(i()->broArmy->borrow(UnitType::heavyInfantry, 2));
  db()["units"].SetField("broArmy", XSONObject::obj());
  i()->sync->setUnits();
  playWith("phone");
  expectAgreement();
}

// The phone hasn't got the answer to its order yet.
TEST_F(TwoDevices, GetTheGainOfAnOrderThoughItsAnswerIsMissing) {
  struct Deed {
    const char* command;
    std::function<void()> order;
    const char *told, *gain;
    int64_t least;
  };
  const Deed deeds[] = {
      {"donateToBrotherhood", [this] { give(10'000); }, "brotherhood.money", "playerInfo.broCoin", 10},
      {"payRespectToCouncil", [this] { EXPECT_TRUE(i()->council->payRespect()); }, "councils.current.respect",
       "playerInfo.gem", 5}};
  for (const auto& [command, order, told, gain, least] : deeds) {
    SCOPED_TRACE(command);
    playWith("phone");
    overfill("money");
    heartbeat();
    const auto known = [&, told = told] { return memberAt(onServer(), told).n(); };
    const auto before = known(), had = i()->d->get(gain).n();
    order();
    untilArrived(command, [&] { return known() > before; });
    playWith("tablet");
    EXPECT_GE(i()->d->get(gain).n(), had + least);
  }
}

// The player goes on with the tablet before the phone's next heartbeat could report what was done: it must
// count there, too, or it could be done again.
TEST_F(TwoDevices, ShareTheLimitsOfADay) {
  const std::pair<const char*, std::function<bool()>> orders[] = {
      {"payRespectToCouncil", [this] { return i()->council->payRespect(); }},
      {"normalBattle", [this] {
         i()->campaigns->getCampaignMatch();
         return i()->attack->attack();
       }}};
  for (const auto& [command, order] : orders) {
    SCOPED_TRACE(command);
    playWith("phone");
    overfill("money");
    heartbeat();
    ASSERT_TRUE(order());
    const auto open = db()["playerInfo"]["openOrders"];
    const auto key = open.keyAt(0);
    std::map<std::string, int64_t> changed;
    for (const auto& [path, by] : open[key]["entries"])
      if (path != "battles.matchBattlingUntil")  // no limit: the server says when the fight is over
        changed[path] = i()->d->get(path).n();
    untilArrived(command, [&] {
      const auto known = onServer()["playerInfo"]["openOrders"];
      return known.exists() && known.HasField(key);
    });
    playWith("tablet");
    for (const auto& [path, number] : changed) EXPECT_EQ(i()->d->get(path).n(), number) << path;
  }
}

}  // namespace
}  // namespace game
