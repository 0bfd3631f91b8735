#include "data/file_io.h"
#include "engine/button.h"
#include "engine/device.h"
#include "engine/inside/input.h"
#include "engine/services.h"
#include "net/remote_database_x.h"
#include "rules/city_lists.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "running/leaving.h"
#include "screens/start/nation_chooser.h"
#include "tests/play/played.h"
#include "ui/toasts.h"
#include "ui/wait.h"

namespace game {
namespace {

class FirstStart : public Played {
 protected:
  enum { olympus, avalon };
  void enterServer(size_t server) {
    stage->tapRow("itemList", server, "enterBtn");
    stage->step();
  }
  void enterAsGuest(size_t server) {
    enterServer(server);
    enterCityAsGuest();
  }
  void enterCityAsGuest() {
    stage->tap("BtnTrial");
    untilPlaying();
    stage->step(3);
  }
  void logOut() {
    stage->tap("BtnSettings/button");
    stage->step();
    stage->tap("BtnLogout");
    until([] { return !hubs().i; });
    untilServers();
  }
  void fill(const std::string& form, const std::string& name, const std::string& password) {
    stage->type(form + "/username", name);
    stage->type(form + "/password", password);
  }
  bool isOn(const char* name) { return stage->find(name)->isVisible(); }
};

TEST_F(FirstStart, AGuestPlaysAndIsKnownTheNextTime) {
  startFromLoading();
  picture("servers");
  enterServer(olympus);
  picture("welcome");
  stage->tap("BtnTrial");
  untilPlaying();
  stage->step(5);
  picture("city");
  EXPECT_FALSE(isOn("titlePicture"));
  const auto uuid = i()->d->uuid;
  i()->resources->incMoney(1234);
  const auto money = db()["playerInfo"]["money"]["curPoints"].n();

  logOut();
  enterServer(olympus);
  untilPlaying();
  EXPECT_EQ(i()->d->uuid, uuid);
  EXPECT_GE(db()["playerInfo"]["money"]["curPoints"].n(), money);
  EXPECT_GE(onServer()["playerInfo"]["money"]["curPoints"].n(), money);
}

TEST_F(FirstStart, ANewPlayerTakesAFreeNameAndANation) {
  startFromLoading();
  enterServer(olympus);
  stage->tap("BtnRegister");
  until([&] { return stage->find("nationList")->children().size() == 16; });

  stage->tap("BtnDoRegister");
  untilToast("A name has at least 3 letters.");
  fill("registerUI", "settler", "mine");
  stage->tap("BtnDoRegister");
  untilToast("Please choose your nation.");
  stage->tapRow("nationList", 2);
  EXPECT_EQ(stage->text("nationName"), "Japan");
  picture("register");
  stage->tap("BtnDoRegister");
  untilToast("This name is taken. Please choose another.");
  picture("taken");

  stage->type("registerUI/username", "Tomoe");
  stage->type("registerUI/invitationCode", "captain");
  stage->tap("BtnDoRegister");
  untilPlaying();
  EXPECT_EQ(server.player("captain")["interact"]["invited"].n(), 1);
  EXPECT_EQ(onServer()["playerInfo"]["nation"].str(), "JP");
  EXPECT_EQ(onServer()["playerInfo"]["location"]["longitude"].n(), 13969);
}

// As when a password manager made the password. Registration keeps only the first 18 letters of both.
TEST_F(FirstStart, ALongNameAndPasswordAlsoOpenTheAccountOnAnotherMachine) {
  const std::string name = "Boudica Queen of the Iceni", password = "correct \\horse battery staple";
  startFromLoading();
  enterServer(olympus);
  stage->tap("BtnRegister");
  until([&] { return stage->find("nationList")->below().size() > 2; });
  stage->step(2);
  stage->tapRow("nationList", 2);
  fill("registerUI", name, password);
  stage->tap("BtnDoRegister");
  untilPlaying();
  const auto uuid = i()->d->uuid;

  useMachine("another");
  startFromLoading();
  enterServer(olympus);
  stage->tap("BtnLogin");
  fill("loginUI", name, password + "r");  // with a slip at the end, which the player corrects
  stage->tap("loginUI/password");
  for (const char* key : {"end", "backspace"}) engine::input().keyDown(key, false, false);
  stage->tap("loginUI/BtnDoLogin");
  untilPlaying();
  EXPECT_EQ(i()->d->uuid, uuid);
}

// The device's position determines the nation. Players who keep that nation get this position, and in any
// other nation that of its capital.
TEST_F(FirstStart, TheNationFollowsFromWhereTheDeviceIs) {
  struct Somewhere : engine::Location {
    bool allowed() override { return true; }
    void start(double, double) override { ++searches; }
    State state() override { return now; }
    Reading reading() override { return {48.2, 16.37}; }
    void stop() override {}
    State now = State::starting;
    int searches = 0;
  };
  auto usual = std::exchange(engine::services().location, std::make_unique<Somewhere>());
  auto& device = static_cast<Somewhere&>(*engine::services().location);
  startFromLoading();
  enterServer(olympus);
  stage->tap("BtnRegister");
  until([&] { return device.searches == 1; });
  stage->step(21 * 30);
  EXPECT_EQ(u()->toasts->shown()->text,
            "Your position could not be found. Choose your nation from the list.");

  device.now = engine::Location::State::running;
  stage->tap("locationBtn");
  untilToast("Your nation was found by your position.");
  const auto chooser = stage->find("nationChooser")->get<CtlNationChooser>();
  const auto home = [&] {
    const auto& home = chooser->home();
    return home.nation + " " + std::to_string(home.latitude) + " " + std::to_string(home.longitude);
  };
  const auto here = home();
  EXPECT_NE(here.find(" 4820 1637"), here.npos) << here;
  stage->step(60);
  picture("located");
  chooser->setChosenNationIcon("JP");
  EXPECT_EQ(home(), "JP 3568 13969");
  chooser->setChosenNationIcon(here.substr(0, 2));
  EXPECT_EQ(home(), here);

  stage->tap("BtnRegisterReturn");
  stage->tap("BtnRegister");
  stage->step(3);
  EXPECT_EQ(device.searches, 2);  // the position found is kept
  stage.reset();
  engine::services().location = std::move(usual);
}

TEST_F(FirstStart, AClosedServerTakesNobodyInAndAHiddenOneShowsToItsOwnPlayers) {
  startFromLoading();
  const auto shown = [&] {
    for (int k = 0; k < 2; ++k) {  // the second time while the list still fills
      stage->find("startServerUI")->hide();
      stage->find("startServerUI")->show();
    }
    stage->step(3);
    return stage->find("itemList")->children();
  };
  EXPECT_EQ(shown().size(), 2u);
  auto first = i()->accounts->serverList()[0], second = i()->accounts->serverList()[1];
  first.SetField("status", false);
  second.SetField("hidden", true);
  const auto rows = shown();
  picture("closed");
  ASSERT_EQ(rows.size(), 1u);
  EXPECT_FALSE(rows[0]->find("enterBtn")->get<Button>()->usable());
  i()->d->accounts.write({"mei", "Mei", "secret", second["serverName"].str()});
  EXPECT_EQ(shown().size(), 2u);
}

TEST_F(FirstStart, EachServerHasItsAccountsAndTwoOnOneAreChosenFrom) {
  startFromLoading();
  enterAsGuest(olympus);
  const auto first = i()->d->username;
  logOut();
  enterAsGuest(avalon);
  EXPECT_NE(i()->d->username, first);
  logOut();
  enterServer(olympus);
  untilPlaying();
  EXPECT_EQ(i()->d->username, first);
  stage->step(3);

  stage->tap("BtnSwitchAccount");
  stage->step();
  fill("switchLoginUI", "settler", "wrong");
  stage->tap("switchLoginUI/BtnDoLogin");
  untilToast("Name or password is wrong.");
  picture("addAccount");
  const auto settler = server.player("settler")["playerInfo"]["uuid"].str();
  i()->d->accounts.write(
      {settler, "settler", "old", i()->accounts->activeServerName()});  // the server has a newer password
  fill("switchLoginUI", "settler", "secret");
  stage->tap("switchLoginUI/BtnDoLogin");
  until([] { return !hubs().i; });
  untilServers();
  enterServer(olympus);
  EXPECT_EQ(stage->find("accountsList")->children().size(), 2u);
  picture("accounts");
  for (size_t k = 0; k < 2; ++k)
    if (stage->find("accountsList")->children()[k]->find("username")->get<Text>()->text() == "settler") {
      stage->tapRow("accountsList", k);
      break;
    }
  untilPlaying();
  EXPECT_EQ(i()->d->username, "settler");
}

TEST_F(FirstStart, AGuestTakesANameAndKeepsTheCity) {
  startFromLoading();
  enterAsGuest(olympus);
  const auto uuid = i()->d->uuid;
  stage->tap("BtnSettings/button");
  stage->step();
  picture("settings");
  stage->tap("bindButton");
  stage->step(5);
  fill("registerUI", "Boudica", "iceni");
  stage->type("registerUI/invitationCode", "captain");
  stage->tapRow("nationList", 4);
  picture("bind");
  stage->tap("BtnDoRegister");
  until([&] { return i()->d->username == "Boudica"; });
  stage->step(3);
  EXPECT_FALSE(isOn("registerUI"));
  EXPECT_EQ(onServer()["playerInfo"]["uuid"].str(), uuid);
  EXPECT_EQ(i()->d->accounts.read(uuid)->password, "iceni");
  EXPECT_EQ(server.player("captain")["interact"]["invited"].n(), 1);
}

// The server has stored the new name, but the client never got the answer.
TEST_F(FirstStart, AGuestWhoseNewNameWasNeverAnsweredStillGetsIn) {
  playAsGuest();
  const auto uuid = i()->d->uuid;
  const auto favourite = i()->fio->citiesHash.keyAt(3);
  i()->cityLists->addCityToFavoriate(favourite);
  i()->resources->incGem(7);
  const auto gems = db()["playerInfo"]["gem"].n();
  i()->d->finishSaves();
  i()->accounts->bindAccount({"Boudica", "iceni", "", "FR"});
  until([&] { return i()->r->currentCommand == "bindAccount"; });
  for (int k = 0; k < 2000 && !server.player("Boudica").exists(); ++k)
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  startGame();
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  untilPlaying();
  EXPECT_EQ(i()->d->uuid, uuid);
  EXPECT_EQ(i()->d->username, "Boudica");
  EXPECT_EQ(i()->d->accounts.read(uuid)->password, "iceni");
  EXPECT_TRUE(i()->cityLists->isCityFavoriate(favourite));  // favourites are stored on this machine only
  EXPECT_EQ(db()["playerInfo"]["gem"].n(), gems);
}

// After a restart the server wants name and password again: the old ones, as it doesn't know the new ones
// yet.
TEST_F(FirstStart, AGuestTakesANameThoughTheServerWasRestarted) {
  playAsGuest();
  server.stop();
  restartServer();
  i()->r->queue("bindAccount", BSONObject::obj({{"username", "Boudica"},
                                                {"password", "iceni"},
                                                {"invitationCode", ""},
                                                {"nation", "FR"},
                                                {"longitude", 235},
                                                {"latitude", 4885}}));
  until([&] { return !i()->r->isAwaited("bindAccount"); });
  stage->step(2);
  EXPECT_EQ(i()->d->username, "Boudica");
}

TEST_F(FirstStart, EveryTextHasRoomInEveryLanguage) {
  for (const char* language :
       {"en_US", "de_DE", "zh_CN", "ar_EG", "zh_TW", "ja_JP", "fr_FR", "es_ES", "ru_RU"}) {
    setenv("LC_ALL", language, 1);
    useMachine(language);  // a new machine, without accounts
    startFromLoading();
    const auto look = [&](const std::string& screen) {
      stage->step(3);
      picture(std::string(language) + "-" + screen);
    };
    look("servers");
    enterServer(olympus);
    look("welcome");
    stage->tap("BtnLogin");
    look("login");
    stage->tap("loginUI/closeButton");
    stage->tap("BtnRegister");
    until([&] { return stage->find("nationList")->children().size() == 16; });
    stage->tapRow("nationList", 4);
    look("register");
    stage->tap("BtnRegisterReturn");
    enterCityAsGuest();
    for (const char* tab : {"otherTab", "languageTab", "feedbackTab"}) {
      stage->tap("BtnSettings/button");
      stage->step();
      stage->tap(tab);
      look(tab);
      u()->close();
      stage->step();
    }
    u()->open("confirmQuitUI");
    look("quit");
    i()->leaving->exitProcess("GameFileBroken");
    look("maintenance");
  }
  unsetenv("LC_ALL");
}

TEST_F(FirstStart, CitiesCanBeReadInEveryLanguage) {
  for (const char* player : {"settler", "captain", "emperor"}) {
    useMachine(player);
    startFromLoading();
    enterServer(olympus);
    stage->tap("BtnLogin");
    fill("loginUI", player, "secret");
    stage->tap("loginUI/BtnDoLogin");
    untilPlaying();
    for (const auto language : languages) {
      showLanguage(language);
      stage->step(30);
      const auto what = "city_" + std::string(player) + "_" + std::string(language);
      picture(what);
    }
  }
}

TEST_F(FirstStart, AServerThatComesBackIsWaitedFor) {
  server.stop();
  stage.emplace("Loading");
  until([] { return hubs().i && hubs().i->r->failedTimes > 0; });
  stage->step(30);
  EXPECT_TRUE(isOn("waitUI"));
  picture("waiting");
  restartServer();
  untilServers();
  EXPECT_FALSE(isOn("waitUI"));
}

TEST_F(FirstStart, AServerThatStaysAwayEndsTheGame) {
  // No server is there; the port of the test's own server might be another test's by now.
  engine::settings().set("gatewayPort", 1);
  stage.emplace("Loading");
  until([] { return hubs().i && !hubs().i->r->globalStatus(); }, 60);
  stage->step(2);
  EXPECT_EQ(stage->text("maintenanceUI/info"),
            "The server does not answer. Please check your connection and start again later.");
  EXPECT_FALSE(isOn("waitUI"));
  picture("maintenance");
  stage->step(19 * 30);
  EXPECT_FALSE(engine::device().quitting());
  stage->step(2 * 30);
  EXPECT_TRUE(engine::device().quitting());
}

TEST_F(FirstStart, ADamagedSaveIsReplacedFromTheServer) {
  startFromLoading();
  enterAsGuest(olympus);
  const auto uuid = i()->d->uuid;
  logOut();
  engine::files().write(uuid + "/pi.bytes", "broken");
  enterServer(olympus);
  untilPlaying();
  EXPECT_EQ(i()->d->uuid, uuid);
  EXPECT_EQ(db()["playerInfo"]["uuid"].str(), uuid);
}

TEST_F(FirstStart, AnAccountThatTheServerDoesNotKnowLeadsToTheWelcome) {
  startFromLoading();
  enterAsGuest(olympus);
  server.stop();
  std::filesystem::remove_all(folder.path / "world");
  restartServer();
  startFromLoading();
  enterServer(olympus);
  untilToast("Name or password is wrong.");
  EXPECT_TRUE(isOn("initUI"));
  enterCityAsGuest();
}

TEST_F(FirstStart, ClosingTheWindowKeepsWhatWasDone) {
  startFromLoading();
  enterAsGuest(olympus);
  const auto name = i()->d->username;
  i()->d->syncLocalDB();  // a save is being written
  i()->resources->incMoney(77);
  const auto money = db()["playerInfo"]["money"]["curPoints"].n();
  engine::device().askToClose();
  until([] { return engine::device().quitting(); });
  EXPECT_GE(server.player(name)["playerInfo"]["money"]["curPoints"].n(), money);

  startFromLoading();
  enterServer(olympus);
  untilPlaying();
  EXPECT_GE(db()["playerInfo"]["money"]["curPoints"].n(), money);
}

}  // namespace
}  // namespace game
