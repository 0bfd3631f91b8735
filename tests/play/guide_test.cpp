#include "rules/guide.h"

#include "city/ctl_back_layer.h"
#include "engine/camera.h"
#include "rules/buildings.h"
#include "rules/tasks.h"
#include "tests/play/played.h"
#include "ui/popups.h"

namespace game {
namespace {

// A newcomer after the tutorial: a palace stands, and the guide takes him by the hand.
class Guided : public Played {
 protected:
  Guided() : Played({.shortTimes = 10, .readyCity = false}) {
    startGame();
    i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    i()->accounts->autoRegister();
    until([&] { return i()->cityStands(); });
    i()->buildings->finishNow(i()->buildings->initSetting("Palace", {0, 0, 0}));
    i()->guide->finishTutorial();
    stage->step(130);
  }
  // Taps where the hand points.
  void follow(const std::string& notice) {
    stage->step(10);
    EXPECT_EQ(i()->guide->active(), notice);
    expectTextsFit(notice);
    picture("notice-" + notice);
    const auto hand = stage->find("pointing")->find("circle");
    ASSERT_TRUE(hand && hand->isVisible()) << notice;
    const auto at = hand->position();
    stage->tapAt(Vec2{at.x, at.y} + engine::screenSize() * 0.5f);
    stage->step(3);
  }
  void agree(const std::string& notice) {
    stage->step(10);
    EXPECT_EQ(i()->guide->active(), notice);
    picture("notice-" + notice);
    stage->tap("noteButton");
    stage->step(3);
  }
};

TEST_F(Guided, FollowsTheHandToHisFirstBattle) {
  for (const char* notice : {"n1", "n2", "n3", "n5", "n6", "n6a", "n6b", "n6c"}) follow(notice);
  agree("n6d");
  for (const char* notice : {"n7", "n7a", "n7b", "n7b", "n8"}) follow(notice);
  agree("n9");
  agree("n10");
  follow("n10a");
  until([&] { return i()->guide->active() == "n25"; });
  for (const char* notice : {"n25", "n26", "n27"}) agree(notice);
  until([&] { return i()->guide->active() == "n28"; });
  u()->popups->closeAll();
  for (const char* notice : {"n28", "n29"}) follow(notice);
  until([&] { return !stage->find("attackPage")->find("reportList")->children().empty(); });
  follow("n29");
  agree("n30");
  EXPECT_TRUE(stage->find("inventoryUI")->isVisible());
}

// A tap anywhere puts away what he was told, here before he has built anything.
TEST_F(Guided, WhoDidNotListenMayAsk) {
  EXPECT_EQ(i()->guide->active(), "n1");
  stage->tap("Palace");
  stage->step(10);
  EXPECT_FALSE(stage->find("note")->isVisible());
  u()->popups->closeAll();
  stage->tap("guideBar");
  agree("n4");
  follow("n1");
  u()->close();  // the shop
  stage->step(10);
  stage->tap("guideBar");
  agree("n4");
  for (const char* notice : {"n1", "n2"}) follow(notice);
  stage->tap("guideBar");  // with the barrack in his hand
  follow("n3");
  EXPECT_EQ(i()->guide->openLesson(), "task1");
  stage->tap("Palace");
  stage->tap("guideBar");
  follow("n6");  // its buttons are in nobody's way
}

// He builds a bank on his own, closes the shop in the middle of a lesson, and comes back a day later.
TEST_F(Guided, WhoGoesHisOwnWayIsStillLed) {
  const auto build = [&](const char* card) {
    stage->tapAt({620, 470});
    stage->step(3);
    stage->tap(card);
    stage->step(2);
    stage->tap("TempYes");
    stage->step(40);
  };
  build("popupShopBuilding/shopBank/btnBuild");
  EXPECT_EQ(i()->tasks->getAvaiableGuideTask(), "task1");
  stage->tap("guideBar");
  follow("n6");
  u()->close();
  stage->step(10);
  stage->tap("guideBar");  // the lesson begins anew
  stage->step(2);
  EXPECT_EQ(i()->guide->active(), "n6");
  stage->tapAt({700, 250});  // a tap beside the ground's spot serves as well
  stage->step(10);
  EXPECT_EQ(i()->guide->active(), "n6a");
  u()->close();
  stage->step(3);

  const auto note = stage->find("note");
  stage->tap("guideBar");
  stage->step(10);
  EXPECT_TRUE(note->isVisible());
  stage->tap("Palace");  // a tap anywhere puts it away
  stage->step(10);
  EXPECT_FALSE(note->isVisible());
  EXPECT_EQ(i()->guide->active(), "n6");
  u()->popups->closeAll();

  pass(25 * 3600);
  heartbeat();
  i()->guide->finishActiveNotice();
  stage->step(40);
  EXPECT_EQ(i()->guide->active(), "");  // nothing comes by itself any more
  stage->tap("guideBar");
  for (const char* notice : {"n6", "n6a", "n6b"}) follow(notice);
  stage->step(40);
  stage->tap("guideBar");
  agree("n4");  // before the troops, the barrack
  for (const char* notice : {"n1", "n2", "n3"}) follow(notice);
  EXPECT_EQ(db()["buildings"]["barrackNr"].n(), 1);
}

// Where he looks at the city from, and from how near, is his own affair.
TEST_F(Guided, MayLookElsewhere) {
  const auto ground = stage->find("background")->get<CtlBackLayer>();
  for (int k = 0; k < 20; ++k) stage->wheel({480, 320}, -1);
  stage->step(3);
  for (const char* notice : {"n1", "n2", "n3", "n5", "n6", "n6a", "n6b"}) follow(notice);
  ground->lookAt({700, 500, 0});
  follow("n6c");
  agree("n6d");
  ground->lookAt({-700, -500, 0});  // in the middle of a lesson
  stage->step(5);
  stage->tap("guideBar");
  follow("n7");
  EXPECT_TRUE(stage->find("buttonTrain")->isVisible());
}

// The other lessons of the first day, one after the other from the guide's bar.
TEST_F(Guided, LearnsAllThatACityNeeds) {
  tampered = true;
  for (const char* kind : {"Barrack", "Camp"})
    i()->buildings->finishNow(i()->buildings->initSetting(kind, {kind[0] == 'C' ? 150.0f : -150.0f, 30, 0}));
  db()["playerInfo"].SetField("prestige", 5000);
  db()["playerInfo"]["notice"].SetField("n3Finished", true);
  for (const char* notice : {"n1", "n2", "n5", "n6", "n31"}) i()->guide->finishNotice(notice);
  for (const char* task : {"task2", "task3"}) i()->tasks->finish(task);
  const auto ask = [&] {
    u()->popups->closeAll();
    stage->step(40);
    stage->tap("guideBar");
  };
  ask();
  follow("n11");
  agree("n12");
  ask();
  follow("n13");
  agree("n14");
  follow("n14a");
  for (const char* lesson : {"n15", "n16", "n17", "n18", "n19"}) {
    ask();
    for (const char* step : {"", "a", "b"}) follow(lesson + std::string(step));
    stage->step(5);
    EXPECT_EQ(i()->guide->active(), lesson + std::string("c"));
  }
  ask();
  for (const char* step : {"n20", "n20a", "n20b"}) follow(step);
  until([&] { return db()["buildings"]["palaceLv"].n() == 2; });
  ask();
  follow("n21");
  for (const char* words : {"n22", "n23", "n24"}) agree(words);
  EXPECT_TRUE(i()->guide->isIntroduced());
  EXPECT_EQ(i()->tasks->getAvaiableGuideTask(), "task13");
}

// From the first scroll to the last word, whether it can be activated or not.
TEST_F(Guided, LearnsWhatScrollsAreFor) {
  tampered = true;
  i()->buildings->finishNow(i()->buildings->initSetting("Barrack", {150, 30, 0}));
  for (const char* notice : {"n1", "n2", "n5"}) i()->guide->finishNotice(notice);
  u()->open("inventoryUI");
  stage->step(20);
  follow("n31");
  for (const char* notice : {"n33", "n32", "n33a", "n33e", "n33b"}) agree(notice);
  EXPECT_EQ(i()->guide->active(), "");
}

}  // namespace
}  // namespace game
