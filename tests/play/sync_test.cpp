#include "rules/sync.h"

#include <ranges>

#include "data/debug_log.h"
#include "data/lng_manager.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "rules/gem_offers.h"
#include "rules/resources.h"
#include "rules/server_clock.h"
#include "rules/shields.h"
#include "rules/training.h"
#include "tests/play/played.h"
#include "tests/server/test_client.h"
#include "ui/toasts.h"

namespace game {
namespace {

constexpr int64_t hour = 3'600'000;

// A place in the player's tree, and how a rule marks a change there.
struct Place {
  std::string_view path;
  void (*mark)(Sync&);
};
constexpr Place places[] = {
    {"buildings", [](Sync& sync) { sync.setBuilding(); }},
    {"units", [](Sync& sync) { sync.setUnits(); }},
    {"intel", [](Sync& sync) { sync.setIntel(); }},
    {"strategies.WaterBait", [](Sync& sync) { sync.setStrategy(); }},
    {"buff", [](Sync& sync) { sync.setBuff(); }},
    {"missions", [](Sync& sync) { sync.setMission(); }},
    {"bet", [](Sync& sync) { sync.setBet(); }},
    {"civilizations", [](Sync& sync) { sync.setCivilizations(); }},
    {"playerInfo.items", [](Sync& sync) { sync.setPlayerItems(); }},
    {"playerInfo.king", [](Sync& sync) { sync.setKingData(); }},
    {"playerInfo.arena", [](Sync& sync) { sync.setArenaData(); }},
    {"playerInfo.pvpData", [](Sync& sync) { sync.setPVPData(); }},
    {"playerInfo.expedition", [](Sync& sync) { sync.setExpedition(); }},
    {"playerInfo.dailyTask", [](Sync& sync) { sync.setDailyTaskData(); }},
    {"playerInfo.dailyRewards", [](Sync& sync) { sync.setDailyRewards(); }},
    {"playerInfo.rts.items.bomb2", [](Sync& sync) { sync.setRTSItem("bomb2"); }},
    {"scrolls.scroll20", [](Sync& sync) { sync.setScroll("scroll20"); }},
    {"scrolls.scroll21", [](Sync& sync) { sync.setScroll("scroll21"); }},
    {"compoundScrolls.compoundScroll2", [](Sync& sync) { sync.setCompoundScroll("compoundScroll2"); }},
    {"items.item3", [](Sync& sync) { sync.setItem("item3"); }},
    {"tasks.task3", [](Sync& sync) { sync.setTask("task3"); }},
};

class TwoSides : public Played {
 protected:
  void enter() {
    startGame();
    i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  }
  void playOn() {
    enter();
    untilPlaying();
  }
  void change(const Place& place, int64_t value) { i()->d->get(place.path).SetField("probe", value); }
  int64_t probe(const Place& place) {
    auto node = onServer();
    for (const auto& name : std::views::split(place.path, '.'))
      node = node[std::string_view(name.begin(), name.end())];
    return node["probe"].n(0);
  }
  int64_t gems() { return db()["playerInfo"]["gem"].n(); }
  int64_t money() { return db()["playerInfo"]["money"]["curPoints"].n(); }
};

TEST_F(TwoSides, AgreeThoughAnotherClientPlayedAndTheServerDied) {
  TestClient first(server);
  first.enroll("Ada", "secret1");
  enter();
  i()->accounts->login("Ada", "secret1");
  untilPlaying();
  EXPECT_EQ(first.heartbeat()["failReason"].str(), "multiLogin");
  heartbeat();

  Training::Amounts ten{};
  ten[UnitType::heavyInfantry] = 10;
  EXPECT_TRUE(i()->training->train(ten));
  until([&] { return !i()->r->isQueued("trainUnits"); });
  server.stop();
  EXPECT_TRUE(i()->training->train(ten));
  for (const auto& place : places) {
    change(place, 7);
    place.mark(*i()->sync);
  }
  i()->d->syncLocalDB();
  i()->r->settings.retryPause = 0;
  until([&] { return !i()->r->globalStatus(); });  // the client gives up
  restartServer();

  enter();
  i()->heartbeatInterval = 3;
  until([&] { return probe(places[0]) == 7; });
  untilPlaying();
  untilAnswered();
  for (const auto& place : places) EXPECT_EQ(probe(place), 7) << place.path;
  EXPECT_EQ(onServer()["units"]["heavyInfantry"]["own"].n(), 20);
  expectAgreement();
}

TEST_F(TwoSides, HearOfEachChangeWheneverItWasMade) {
  playAsGuest();
  stage->step(2);
  heartbeat();
  int number = 0;
  const auto changeEvery = [&](int rest) {
    for (int k = rest; k < std::ssize(places); k += 3) {
      change(places[k], ++number);
      places[k].mark(*i()->sync);
    }
  };
  changeEvery(0);
  i()->sync->heartbeat();
  until([&] { return i()->r->isBusy && i()->r->currentCommand == "heartbeat"; });
  changeEvery(1);  // the heartbeat has left already
  i()->r->commandFailed();
  EXPECT_TRUE(i()->sync->allowHeartbeat());
  changeEvery(2);
  i()->sync->heartbeat();  // the first heartbeat still waits for its retry
  untilAnswered();
  EXPECT_GT(probe(places[0]), 0);
  until([&] { return probe(places[1]) > 0; });  // changes made meanwhile follow by themselves
  untilAnswered();
  for (const auto& place : places) EXPECT_GT(probe(place), 0) << place.path;
  expectAgreement();

  change(places[0], 99);  // an unmarked change goes only with the full heartbeat, once a day
  heartbeat();
  EXPECT_NE(probe(places[0]), 99);
  i()->d->serverTime += 24 * hour;
  stage->step();
  heartbeat();
  EXPECT_EQ(probe(places[0]), 99);

  change(places[0], 100);  // everything also goes after an answer that doesn't confirm what was sent
  stage->expectError("heartbeat");
  i()->r->answers.add("heartbeatCallback", BSONObject::obj({{"request", "success"}}));
  stage->step(3);
  heartbeat();
  EXPECT_EQ(probe(places[0]), 100);

  // A brotherhood whose list lacks the player must not stop the heartbeat.
  sidesMayDiffer = true;
  db()["interact"].SetField("ubid", "owls");
  db().SetField("brotherhood",
                BSONObject::obj({{"members", BSONObject::obj()}, {"memberBuff", BSONObject::obj()}}));
  change(places[0], 101);
  places[0].mark(*i()->sync);
  heartbeat();
  EXPECT_EQ(probe(places[0]), 101);
}

TEST_F(TwoSides, AServerThatRefusesIsNotAskedAgainAtOnce) {
  playAsGuest();
  int asked = 0;
  change(places[0], 99);  // not marked, but after a refusal everything is reported again
  const auto take = std::exchange(i()->sync->take, [&](const BSONObject&) { return ++asked, false; });
  i()->sync->heartbeat();
  const auto from = i()->d->serverTime;
  until([&] { return i()->d->serverTime > from + 20'000; });
  EXPECT_LT(asked, 10);
  i()->sync->take = take;
  heartbeat();
  EXPECT_EQ(probe(places[0]), 99);

  i()->sync->setUnits();
  until([&] { return i()->sync->hasSentAll(); }, 5);  // no fight begins before that
}

TEST_F(TwoSides, UnitsNeverReachTheServerBeforeTheirPrice) {
  playAsGuest();
  Training::Amounts ten{};
  ten[UnitType::heavyInfantry] = 10;
  const auto before = onServer()["playerInfo"]["timeSand"]["curPoints"].n();
  i()->sync->heartbeat();
  until([&] { return i()->r->isBusy; });  // this heartbeat has left, with the old balance
  EXPECT_TRUE(i()->training->train(ten));
  until([&] { return onServer()["units"]["heavyInfantry"]["own"].n() == 10; });
  EXPECT_LT(onServer()["playerInfo"]["timeSand"]["curPoints"].n(), before);
}

TEST_F(TwoSides, AClientThatWasReplacedLoadsThePlayerAnew) {
  playAsGuest();
  const auto name = i()->d->username, password = i()->d->password;
  heartbeat();
  server.advance(hour);
  TestClient second(server);
  second.login(name, password);
  second.heartbeat(XSONObject::obj({{"gem", 3}, {"lastServerTime", server.now()}}));
  i()->sync->heartbeat();
  until([&] { return !i()->r->globalStatus(); });
  EXPECT_EQ(i()->r->maintenanceMsg(), i()->lng->getLocalizedText("multiLogin"));
  i()->resources->incGem(100);
  i()->d->syncLocalDB();

  playOn();
  EXPECT_EQ(gems(), 3);
  heartbeat();
  expectAgreement();
}

TEST_F(TwoSides, AGiftIsGivenOnceHoweverOftenItComes) {
  playAsGuest();
  const auto name = i()->d->username, password = i()->d->password;
  const auto before = gems();
  const auto send = [&] {
    server.send(name, XSONObject::obj({{"hide", true}, {"rewards", XSONObject::obj({{"gem", 5}})}}));
  };
  send();
  heartbeat();
  EXPECT_EQ(gems(), before + 5);
  playOn();  // the server doesn't know yet that the gift has arrived
  heartbeat();
  EXPECT_EQ(gems(), before + 5);

  // The balance that the server hears of contains the next gift, which this machine may not have saved yet.
  send();
  heartbeat();
  heartbeat();
  stage.reset();
  useMachine("another");
  enter();
  i()->accounts->login(name, password);
  untilPlaying();
  EXPECT_EQ(gems(), before + 10);
  heartbeat();
  expectAgreement();
}

TEST_F(TwoSides, AnAbsenceIsPaidAndItsAttacksAreSettledOnce) {
  playAsGuest();
  heartbeat();
  server.advance(40 * hour);  // the shield lasts a day
  playOn();
  const auto reports = [&] { return db()["battles"]["defenseReports"]; };
  const auto attacks = reports().Count();
  EXPECT_GT(attacks, 0);
  for (const auto& [unused, report] : reports()) EXPECT_TRUE(report["handled"].b());
  EXPECT_EQ(money(), db()["playerInfo"]["money"]["maxPoints"].n());
  i()->resources->incMoney(-money());
  i()->d->syncLocalDB();

  playOn();
  heartbeat();
  EXPECT_LT(money(), 1000);
  EXPECT_EQ(reports().Count(), attacks);
  expectAgreement();
}

TEST_F(TwoSides, ClockAndIncomeCatchUpAfterASleep) {
  playAs("captain");
  i()->resources->incMoney(-money());
  server.advance(8 * hour);
  i()->r->failedTimes = 14;  // failures from before the sleep
  i()->gemOffers->offer({.event = "test", .text = "", .price = 77, .isWanted = [] { return true; }});
  engine::gameClock().noteSleep(8 * 3600);
  stage->step();
  EXPECT_NEAR(double(i()->d->serverTime), double(server.now()), 5000);
  EXPECT_TRUE(i()->r->isAwaited("heartbeat"));  // to hear at once what others did
  EXPECT_EQ(i()->r->failedTimes, 0);
  EXPECT_EQ(i()->gemOffers->shown(), nullptr);  // its price is out of date after the sleep
  const auto paid = money();
  EXPECT_GT(paid, 10'000);
  heartbeat();
  EXPECT_LT(money(), paid + 1000);
}

// The answer to a heartbeat from before the sleep carries the time before or after it, and arrives before or
// after the first frame.
TEST_F(TwoSides, ASleepCountsOnceThoughAnAnswerWasUnderWay) {
  playAs("captain");
  const auto sleep = [&](const std::function<void()>& before) {
    i()->resources->incMoney(-money());
    server.advance(8 * hour);
    before();
    engine::gameClock().noteSleep(8 * 3600);
    stage->step();
  };
  const auto isToday = [&] { return std::abs(i()->d->serverTime - server.now()) < 5000; };
  sleep([&] { i()->serverClock->set(server.now()); });
  EXPECT_TRUE(isToday());
  const auto paid = money();
  heartbeat();
  EXPECT_LT(money(), paid + 1000);

  sleep([&] { i()->serverClock->set(server.now() - 8 * hour); });
  EXPECT_TRUE(isToday());
  i()->serverClock->set(server.now() - 8 * hour);
  EXPECT_TRUE(isToday());
  heartbeat();
  EXPECT_LT(money(), paid + 1000);
}

TEST_F(TwoSides, ARefusedShieldIsRefunded) {
  playAs("captain");
  constexpr int64_t tooLong = 24 * 365, price = tooLong * 3600;
  auto sand = db()["playerInfo"]["timeSand"]["curPoints"];
  sand.SetNumber(price + 7);
  i()->shields->addShieldTime(tooLong);
  EXPECT_EQ(sand.n(), 7);
  EXPECT_GT(i()->shields->getShieldAvaiableCountdown(), 0);
  until([&] { return !i()->r->isAwaited("protectStart"); });
  EXPECT_GE(sand.n(), price + 7);  // and what the palace yields meanwhile
  EXPECT_EQ(i()->shields->getShieldAvaiableCountdown(), 0);
  until([&] { return u()->toasts->shown(); }, 5);
}

// The stand-in server takes these changes from commands; other servers may want them in the heartbeat.
TEST_F(TwoSides, APresidentsHeartbeatCarriesTheBrotherhoodsChanges) {
  playAs("emperor");
  sidesMayDiffer = true;
  for (const char* part : {"strategy", "buff"}) db()["brotherhood"].AddField(part, XSONObject::obj());
  const auto log = folder.path / "log.txt";
  engine::log().setFile(log.string());
  xDebug::allowRLog = xDebug::allowDebug = true;
  auto& sync = *i()->sync;
  for (int copies : {2, 3}) sync.setBrotherhoodScroll(20, 1, copies);
  sync.setBrotherhoodCompoundScroll(2, 3, 1);
  sync.setBrotherhoodItem(7, 4);
  sync.setBrotherhoodUnits();
  sync.setBrotherhoodStrategy();
  sync.setBrotherhoodBuff();
  heartbeat();
  xDebug::allowRLog = xDebug::allowDebug = false;
  engine::log().setFile("");

  const auto told = engine::Files(folder.path).read("log.txt").value_or("");
  for (const char* part :
       {R"("mode":"upload")", R"("scrolls":{"scroll20":{"lv1Count":5}})",
        R"("compoundScrolls":{"compoundScroll2":{"lv3Count":1}})", R"("items":{"item7":{"count":4}})",
        R"("withUnits":true)", R"("withStrategy":true)", R"("withBuff":true)"})
    EXPECT_NE(told.find(part), told.npos) << part;
}

TEST_F(TwoSides, AgreeAboutAnEmperor) {
  enter();
  i()->accounts->login("emperor", "secret");
  untilPlaying();
  stage->step(2);
  heartbeat();
  expectAgreement();
}

TEST_F(TwoSides, AFirstHeartbeatThatCannotBeMadeIsTriedAgain) {
  playAsGuest();
  startGame();
  i()->heartbeatInterval = 3;
  i()->r->provide("gameSettingsVersion", []() -> BSONObject { throw MissingField("for now"); });
  stage->expectError("for now");
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  until([&] { return i()->phase == Phase::loading && i()->r->currentCommand == "heartbeatInit"; });
  stage->step(5);
  EXPECT_EQ(i()->phase, Phase::loading);
  i()->r->provide("gameSettingsVersion", [] { return BSONObject(1); });
  untilPlaying();
}

// Data that a start can't do without is checked before it is used.
TEST_F(TwoSides, ABrokenSaveIsFetchedAgainAndABrokenAnswerIsNotKept) {
  playAsGuest();
  const auto before = onServer()["playerInfo"]["money"]["curPoints"].n();
  db()["playerInfo"].SetField("money", "much");
  i()->d->syncLocalDB();
  playOn();
  EXPECT_GE(money(), before);

  auto broken = db().clone();
  broken["units"]["navy"].RemoveField("own");
  stage->expectError("units.navy.own");
  i()->r->answers.add("loginSucceeded", BSONObject::obj({{"request", "success"}, {"player", broken}}));
  stage->step(5);
  playOn();
}

TEST_F(TwoSides, AStartThatFailsBecauseOfTheSaveFetchesThePlayerAgain) {
  playAsGuest();
  db()["playerInfo"]["pvpData"].RemoveField("currentStamina");
  i()->d->syncLocalDB();
  startGame();
  stage->expectError("currentStamina");
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  untilPlaying();
  EXPECT_TRUE(db()["playerInfo"]["pvpData"].HasField("currentStamina"));
}

// The server was restarted with other building times.
TEST_F(TwoSides, TheTablesAreThoseOfTheServer) {
  playAs("captain");
  const auto time = [&] { return db()["Buildings"]["Palace"]["lv5"]["buildTime"].n(); };
  const auto before = time(), had = gems();
  server.stop();
  i()->resources->incGem(5);  // the server isn't told in this run
  i()->d->syncLocalDB();
  i()->d->finishSaves();
  stage.reset();
  Server hasty(inFolder({.shortTimes = 100}));
  hasty.start();
  engine::settings().set("gatewayPort", hasty.port());
  playOn();
  EXPECT_EQ(time(), before / 100);
  EXPECT_EQ(gems(), had + 5);
  stage.reset();
}

TEST_F(TwoSides, NewerTextsComeOnceAndStay) {
  playAsGuest();
  server.stop();
  const engine::Files world(folder.path / "world");
  world.write("texts.json", R"({"EN":{"version":2,"texts":{"Palace":"Castle"}},
                                "DE":{"version":2,"texts":{"Palace":"Burg"}}})");
  restartServer();
  playOn();
  EXPECT_EQ(i()->lng->getLocalizedText("Palace"), "Castle");
  EXPECT_EQ(db()["playerInfo"]["lngVersions"]["DEVersion"].n(), 0);  // not a language of this player

  world.write("texts.json", R"({"EN":{"version":2,"texts":{"Palace":"not new"}}})");
  server.stop();
  restartServer();
  playOn();
  heartbeat();
  EXPECT_EQ(i()->lng->getLocalizedText("Palace"), "Castle");

  const auto table = i()->d->uuid + "/EN.bytes";
  stage.reset();
  engine::files().write(table, R"({"Palace":"Castle;"Barrack":"Camp"})");
  playOn();
  EXPECT_EQ(i()->lng->getLocalizedText("Palace"), "not new") << "a damaged table comes again";
}

}  // namespace
}  // namespace game
