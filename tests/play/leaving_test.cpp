#include "running/leaving.h"

#include "engine/device.h"
#include "engine/services.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "tests/play/played.h"
#include "ui/popups.h"
#include "ui/toasts.h"

namespace game {
namespace {

// How the game ends or moves on, because of an answer of the server or by the player's wish.
class Leavings : public Played {
 protected:
  Leavings() { engine::services().browser = std::make_unique<RecordingBrowser>(place); }
  ~Leavings() override { engine::services().browser = std::move(usual); }

  // Notes the address or the store page that the game opens.
  struct RecordingBrowser : engine::Browser {
    explicit RecordingBrowser(std::string& place) : place(place) {}
    bool open(std::string_view address) override { return place = address, true; }
    bool openStore(std::string_view id) override { return place = "store " + std::string(id), true; }
    std::string& place;
  };
  std::string place;
  std::unique_ptr<engine::Browser> usual = std::move(engine::services().browser);

  void answer(const char* callback, const char* json) {
    i()->r->answers.add(callback, BSONObject::Parse(json));
    stage->step(3);
  }
  bool isOn(const char* name) { return stage->find(name)->isVisible(); }
};

TEST_F(Leavings, AnAccountInUseElsewhereEndsTheGameWithTheReason) {
  playAsGuest();
  stage->step(30);
  until([&] { return !u()->toasts->shown(); });  // the messages of the first day
  answer("heartbeatCallback", R"({"request":"failed","failReason":"multiLogin"})");
  EXPECT_EQ(stage->text("maintenanceUI/info"), "Your account was opened on another device.");
  EXPECT_FALSE(u()->toasts->shown()) << u()->toasts->shown()->text;
  stage->tap("exitTitle");
  until([] { return engine::device().quitting(); });
}

TEST_F(Leavings, AnAnswerWithoutAPlayerLeadsBackToTheWelcome) {
  startGame();
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  stage->expectError("the player's data");
  answer("loginSucceeded", R"({"request":"success","player":{"playerInfo":{"uuid":"../../etc"}}})");
  EXPECT_TRUE(isOn("initUI"));
  EXPECT_FALSE(isOn("waitUI"));
}

TEST_F(Leavings, ARefusedFirstHeartbeatLeadsToTheLogIn) {
  startGame();
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  i()->accounts->login("settler", "secret");
  until([&] { return i()->phase == Phase::loading; });
  i()->r->clearCommands();
  answer("heartbeatInitCallback", R"({"request":"failed","failReason":"authenticationFailed"})");
  EXPECT_EQ(u()->toasts->shown()->text, "Name or password is wrong.");
  EXPECT_TRUE(isOn("initUI"));
  EXPECT_FALSE(isOn("waitUI"));
}

TEST_F(Leavings, ThePlayerIsAskedBeforeTheGameCloses) {
  playAsGuest();
  stage->step(2);
  stage->tap("BtnSettings/button");
  stage->step(8);
  stage->tap("BtnQuitGame");
  stage->step(2);
  stage->tap("noButton");
  stage->step(8);
  EXPECT_EQ(i()->phase, Phase::playing);
  EXPECT_FALSE(u()->popups->isOpen());  // the city is on show again
  stage->tap("BtnSettings/button");
  stage->step(8);
  stage->tap("BtnQuitGame");
  stage->step(2);
  stage->tap("okButton");
  until([] { return engine::device().quitting(); });
}

// Without the server the game closes quickly. What has changed is reported at the next start.
TEST_F(Leavings, NothingIsLostWhenTheServerIsAway) {
  playAsGuest();
  const auto name = i()->d->username;
  server.stop();
  i()->resources->incMoney(4321);
  const auto money = db()["playerInfo"]["money"]["curPoints"].n();
  i()->leaving->quitGame();
  until([] { return engine::device().quitting(); }, 8);
  restartServer();
  EXPECT_LT(server.player(name)["playerInfo"]["money"]["curPoints"].n(), money);
  startGame();
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  untilPlaying();
  EXPECT_GE(server.player(name)["playerInfo"]["money"]["curPoints"].n(), money);
}

TEST_F(Leavings, PaidCommandsAreSentFirst) {
  playAsGuest();
  const auto name = i()->d->username;
  const auto before = onServer()["battles"]["protectUntil"].n();
  i()->r->queue("getRank");
  i()->r->queue("protectStart", BSONObject::obj({{"addHours", 8}}));
  i()->leaving->quitGame();
  until([] { return engine::device().quitting(); });
  EXPECT_GT(server.player(name)["battles"]["protectUntil"].n(), before);
}

TEST_F(Leavings, ANewVersionComesFromWhereTheServerSays) {
  startGame();
  i()->r->needUpgrade = true;
  i()->leaving->exitProcess("ClientVersionError");
  stage->step(2);
  EXPECT_EQ(stage->text("exitTitle"), "Update");
  for (const auto& [url, expected] : {std::pair{"", "store war.city"},
                                      {"Store", "store war.city"},
                                      {"redirect:new.city", "store new.city"}}) {
    i()->r->lastestURL = url;
    stage->tap("exitTitle");
    EXPECT_EQ(place, expected);
    stage->step(10);
  }
  stage->step(25 * 30);
  EXPECT_FALSE(engine::device().quitting());
}

// Two machines of one player.
TEST_F(Leavings, ProgressOnAnotherMachineIsLoaded) {
  const auto enter = [&](const char* machine) {
    useMachine(machine);
    startGame();
    i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    if (i()->startup->panel() == Startup::Panel::welcome) i()->accounts->login("settler", "secret");
    untilPlaying();
    return db()["playerInfo"]["money"]["curPoints"].n();
  };
  enter("home");
  enter("office");
  i()->resources->incMoney(5000);
  const auto money = db()["playerInfo"]["money"]["curPoints"].n();
  i()->leaving->quitGame();
  until([] { return engine::device().quitting(); });
  EXPECT_GE(enter("home"), money);
  stage->step(40);
  EXPECT_EQ(stage->find("buildingUIRoot")->children().size(), size_t(db()["buildings"]["buildingCount"].n()));
}

TEST_F(Leavings, AGameThatHasMovedSendsItsPlayersOn) {
  playAsGuest();
  auto settings = db()["gameSettings"].clone();
  settings["googlePlayRevControl"].SetField("warcity", BSONObject::obj({{"redirect", ""}}));
  i()->leaving->redirectCheck(settings);
  EXPECT_EQ(i()->phase, Phase::playing);
  settings["googlePlayRevControl"]["warcity"].SetField("redirect", "new#war#city");
  i()->leaving->redirectCheck(settings);
  stage->step(2);
  EXPECT_EQ(i()->leaving->grandRedirectID(), "new.war.city");
  EXPECT_EQ(stage->text("grandRedirectUI/info"),
            "The game has moved. Please install the new version to keep your city.");
  picture("redirect");
  stage->tap("grandRedirectUI/download");
  until([] { return engine::device().quitting(); });
  EXPECT_EQ(place, "store new.war.city");
  EXPECT_EQ(engine::settings().number("redirectPromoted"), 1);
}

TEST_F(Leavings, AGameThatHasMovedStaysMovedAtItsNextStart) {
  playAsGuest();
  db()["gameSettings"]["googlePlayRevControl"]["warcity"].SetField("redirect", "new#war#city");
  i()->d->syncLocalDB();
  startGame();
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  until([&] { return i()->leaving->grandRedirectID() == "new.war.city"; });
  stage->step(60);
  EXPECT_EQ(i()->phase, Phase::leaving);
}

TEST_F(Leavings, AnnouncementsAreShownOnceToThoseTheyAreFor) {
  playAsGuest();
  db()["playerInfo"]["notice"].SetField("n24Finished", true);
  const auto publish = [&](int version, const char* language, const char* words = "A new age\\nbegins.") {
    auto news = BSONObject::obj({{"announcementVersion", version},
                                 {"announcementValid", server.now() + 3'600'000},
                                 {"announcementMsgEN", words},
                                 {"clientLngs", BSONObject::arr({language})}});
    server.setGlobalSettings(BSONObject::obj({{"globalStatus", true}, {"announcement", news}}));
    heartbeat();
    stage->step(2);
    return u()->popups->info();
  };
  EXPECT_EQ(publish(1, "DE"), "");
  publish(4, "EN", "");  // an announcement without text doesn't hold up the next one
  EXPECT_EQ(publish(2, "EN"), "A new age\nbegins.");
  picture("news");
  u()->popups->closeInfo();
  EXPECT_EQ(publish(2, "EN"), "");
}

}  // namespace
}  // namespace game
