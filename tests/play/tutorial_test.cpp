#include "engine/button.h"
#include "engine/camera.h"
#include "net/remote_database_x.h"
#include "rules/buildings.h"
#include "rules/guide.h"
#include "running/leaving.h"
#include "tests/play/played.h"
#include "ui/popups.h"

namespace game {
namespace {

// A new guest, whose ground is still empty.
class Newcomer : public Played {
 protected:
  Newcomer() : Played({.readyCity = false}) {}
  void begin() {
    startGame();
    i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    if (i()->startup->panel() == Startup::Panel::welcome) i()->accounts->autoRegister();
    until([&] { return i()->isCityReady(); });
    stage->step(3);
  }
  bool isTutorialOver() { return i()->phase == Phase::playing; }
  int64_t palaces() { return db()["buildings"]["palaceNr"].n(); }
  void look(const std::string& name) {
    stage->step(8);
    picture(name);
  }
};

TEST_F(Newcomer, FoundsACityPageByPage) {
  begin();
  for (int page = 1; page <= 8; ++page) {
    look("tutorial" + std::to_string(page));
    for (const char* language : {"DE", "AR", "EN"}) {
      showLanguage(language);
      stage->step(2);
      expectTextsFit(language + std::to_string(page));
    }
    EXPECT_FALSE(isTutorialOver());
    EXPECT_EQ(stage->text("words"), i()->lng->getLocalizedText("Tutorial" + std::to_string(page)));
    EXPECT_EQ(palaces(), page > 6);
    const auto next = engine::placeOnScreen(*stage->find("nextButton"))->middle;
    for (int tap = 0; tap < 2; ++tap) stage->tapAt(next);  // the second tap must not skip a page
    stage->step(2);
  }
  look("taught");
  EXPECT_TRUE(isTutorialOver());
  stage->step(30);
  picture("welcome");
  EXPECT_TRUE(stage->find("welcome"));
  stage->step(100);
  EXPECT_FALSE(engine::scene().find("welcome"));  // the ribbon has gone for good
  EXPECT_EQ(i()->guide->active(), "n1");
  EXPECT_EQ(db()["buildings"]["palaceLv"].n(), 1);
  heartbeat();
  EXPECT_TRUE(onServer()["playerInfo"]["tutorialFinished"].b());
  EXPECT_EQ(onServer()["buildings"]["palaceLv"].n(), 1);

  // The next new player sees the whole tutorial, too.
  i()->accounts->autoRegister();
  until([&] { return i()->phase == Phase::tutorial; });
  stage->step(3);
  EXPECT_EQ(stage->text("words"), i()->lng->getLocalizedText("Tutorial1"));
}

TEST_F(Newcomer, MayDoTheStepsByHand) {
  begin();
  for (int page = 0; page < 3; ++page) {
    stage->tap("nextButton");
    stage->step(10);
  }
  stage->tapAt({300, 300});  // the ground
  stage->step(8);
  EXPECT_TRUE(u()->popups->isOpen());
  u()->close();
  stage->step(2);
  stage->tapAt({800, 150});
  stage->step(8);
  picture("own shop");
  stage->tap("shopPalace/btnBuild");
  stage->step(2);
  picture("own place");
  stage->tap("TempNo");  // the player cancels, and starts again
  stage->step(2);
  EXPECT_EQ(palaces(), 0);
  stage->tap("nextButton");
  stage->step(8);
  stage->tap("shopPalace/btnBuild");
  stage->step(2);
  stage->drag("Palace", -300, 100);
  stage->tap("TempYes");
  stage->step(2);
  stage->tapAt({100, 500});  // nothing reacts to this tap
  EXPECT_FALSE(u()->popups->isOpen());
  EXPECT_EQ(palaces(), 1);
  stage->tap("nextButton");
  stage->step(10);
  stage->tap("nextButton");
  stage->step(2);
  EXPECT_TRUE(isTutorialOver());
}

// Between the pages the player taps all over the screen.
TEST_F(Newcomer, MayPressAnythingAndGetsThrough) {
  begin();
  for (int press = 0; press < 40 && !isTutorialOver(); ++press) {
    for (int k = 0; k < 6 && !isTutorialOver(); ++k) {
      stage->tapAt({float((press * 211 + k * 157) % 960), float((press * 97 + k * 113) % 640)});
      stage->step(2);
    }
    if (isTutorialOver()) break;
    stage->tap("nextButton");
    stage->step(8);
  }
  EXPECT_TRUE(isTutorialOver());
  EXPECT_EQ(palaces(), 1);
  EXPECT_FALSE(stage->find("waitUI")->isVisible());
}

// After a restart the tutorial begins anew, unless there is a palace already.
TEST_F(Newcomer, GetsThroughWhenTheGameIsKilledAtAnyPage) {
  for (int page = 1; page <= 8; ++page) {
    useMachine(("machine" + std::to_string(page)).c_str());
    begin();
    for (int k = 1; k < page; ++k) {
      stage->tap("nextButton");
      stage->step(10);
    }
    i()->d->finishSaves();
    begin();
    EXPECT_EQ(isTutorialOver(), page > 6) << page;
    EXPECT_EQ(palaces(), page > 6) << page;
    EXPECT_FALSE(i()->buildings->hasOpenPurchase());
  }
}

TEST_F(Newcomer, MayLogOutDuringTheTutorial) {
  begin();
  i()->r->queue("getRank");  // waits, as no command is sent during the tutorial
  const auto name = i()->d->username;
  for (int k = 0; k < 6; ++k) {
    stage->tap("nextButton");
    stage->step(10);
  }
  i()->leaving->logoutGame();
  untilServers();
  EXPECT_EQ(server.player(name)["buildings"]["palaceNr"].n(), 1);
}

}  // namespace
}  // namespace game
