#include "rules/guide.h"

#include "city/ctl_building_animation.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/inside/hit.h"
#include "engine/inside/seen.h"
#include "engine/pointer.h"
#include "engine/slider.h"
#include "engine/words.h"
#include "rules/buildings.h"
#include "rules/inventory.h"
#include "rules/tasks.h"
#include "rules/training.h"
#include "screens/guide/pointing.h"
#include "tests/play/played.h"
#include "ui/badges.h"
#include "ui/popups.h"
#include "ui/wait.h"

namespace game {
namespace {

// A new player after the tutorial: the palace stands, and the guide points at what comes next.
class Guided : public Played {
 protected:
  explicit Guided(Vec2 window = engine::smallestScreen) : Played({.shortTimes = 10, .readyCity = false}) {
    startGame(window);
    i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    i()->accounts->autoRegister();
    until([&] { return i()->isCityReady(); });
    i()->buildings->finishNow(i()->buildings->initSetting("Palace", {0, 0, 0}));
    i()->guide->finishTutorial();
    stage->step(130);
  }

  // Checks that a notice is on show, and taps where its hand points.
  void tapAsShown(const std::string& notice) {
    stage->step(16);  // what appears under a tap can be tapped only after 0.5 s
    EXPECT_EQ(i()->guide->active(), notice);
    picture("notice-" + notice);
    ASSERT_TRUE(guidesHand()->isVisible()) << notice;
    tapAtHand();
  }
  static Vec2 pointedAt() {
    const auto at = guidesHand()->position();
    return Vec2{at.x, at.y} + engine::screenSize() * 0.5f;
  }
  void tapAtHand() {
    stage->tapAt(pointedAt());
    stage->step(3);
  }
  void tapNote(const std::string& notice) {
    stage->step(10);
    EXPECT_EQ(i()->guide->active(), notice);
    picture("notice-" + notice);
    const auto at = engine::placeOnScreen(*stage->find("noteButton"))->middle;
    for (int tap = 0; tap < 2; ++tap) stage->tapAt(at);  // the second tap must not close the next notice
    stage->step(3);
  }
  // Checks that the guide's note doesn't cover `object`.
  void expectUncovered(const Object& object) {
    stage->step(20);
    const auto note = *engine::placeOnScreen(*stage->find("noticeUI/note")),
               its = *engine::placeOnScreen(object);
    const Vec2 apart = note.middle - its.middle, both = (note.size + its.size) * 0.5f;
    EXPECT_TRUE(std::abs(apart.x) >= both.x || std::abs(apart.y) >= both.y) << object.name();
  }
};

TEST_F(Guided, FollowsTheHandToTheFirstBattle) {
  for (const char* notice : {"n1", "n2", "n3", "n5", "n6", "n6a", "n6b", "n6c"}) tapAsShown(notice);
  tapNote("n6d");
  for (const char* notice : {"n7", "n7a", "n7b", "n7b", "n8"}) tapAsShown(notice);
  tapNote("n9");
  tapNote("n10");
  tapAsShown("n10a");
  until([&] { return i()->guide->active() == "n25"; });
  expectUncovered(*stage->find("oppPlayerHonorEstimate"));
  for (const char* notice : {"n25", "n26"}) tapNote(notice);
  // While the server doesn't know the current army, the notice that leads into the battle stays.
  until([&] { return i()->sync->allowHeartbeat() && !i()->r->isBusy; });
  server.stop();
  i()->sync->setUnits();
  i()->sync->heartbeat();
  until([&] { return i()->sync->hasSentAll(); });  // the heartbeat has left, and gets no answer
  i()->sync->setUnits();
  tapNote("n27");
  EXPECT_EQ(i()->guide->active(), "n27");
  restartServer();
  until([&] { return i()->sync->hasSentAll(); });
  tapNote("n27");
  until([&] { return i()->guide->active() == "n28"; });
  u()->popups->closeAll();
  u()->badges->newMsgReceieved = true;  // the screen opens with the letters then
  stage->step(10);
  stage->tap("BtnMessages/title");
  stage->step(10);
  EXPECT_TRUE(guidesHand()->isVisible());
  u()->popups->closeAll();
  tapAsShown("n28");
  const auto reports = db()["battles"]["attackReports"].clone();
  for (int k = 0; k < 4; ++k) db()["battles"]["attackReports"].Add(reports[0].clone());
  expectUncovered(*stage->find("messageUI/BtnClose"));
  db()["battles"].SetField("attackReports", reports);
  tapAsShown("n29");
  // The row of the swordsmen that were lost.
  expectUncovered(*stage->find("attackers")->below()[1]->find("unitNr"));
  tapNote("n30");
  EXPECT_TRUE(stage->find("inventoryUI")->isVisible());
}

TEST_F(Guided, TheNoteCanBeTappedAndTheBuildingDragged) {
  const auto note = engine::scene().find("noticeUI")->find("note");
  tapAsShown("n1");
  stage->step(10);
  EXPECT_EQ(stage->text("noteWords"), "Tap");
  stage->tapAt(engine::placeOnScreen(*note)->middle);
  stage->step(10);
  EXPECT_EQ(i()->guide->active(), "n3");
  stage->drag("Barrack", 200, -30);
  stage->step(10);
  EXPECT_TRUE(note->isVisible());  // a tap closes the note, dragging doesn't
  tapAsShown("n3");
  EXPECT_EQ(db()["buildings"]["barrackNr"].n(), 1);
}

// A tap anywhere closes a notice, and the guide's bar shows it again; here before anything is built.
TEST_F(Guided, TheGuideBarShowsAClosedNoticeAgain) {
  EXPECT_EQ(i()->guide->active(), "n1");
  stage->drag("Palace", 10, -8);  // a tap that slips a little
  stage->step(10);
  u()->popups->closeAll();
  stage->step(10);
  EXPECT_FALSE(stage->find("note")->isVisible());
  stage->tap("guideBar");
  tapNote("n4");
  tapAsShown("n1");
  u()->close();  // the shop
  stage->step(10);
  stage->tap("guideBar");
  tapNote("n4");
  for (const char* notice : {"n1", "n2"}) tapAsShown(notice);
  stage->tap("guideBar");  // while the barrack is being placed
  tapAsShown("n3");
  EXPECT_EQ(i()->guide->openLesson(), "task1");
  i()->lng->changeLanguage("DE");  // as when another account logs in
  stage->step();
  EXPECT_EQ(stage->text("guideTitle"), i()->lng->getLocalizedText("task1Name"));
  stage->tap("Palace");
  stage->tap("guideBar");
  tapAsShown("n6");  // the open buttons of the palace are in nobody's way
}

// The player builds a bank unasked, closes the shop in the middle of a lesson, and comes back a day later.
TEST_F(Guided, TheGuideGoesOnAfterStepsThatItDidNotAskFor) {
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
  tapAsShown("n6");
  u()->close();
  stage->step(10);
  stage->tap("guideBar");  // the lesson begins anew
  stage->step(2);
  EXPECT_EQ(i()->guide->active(), "n6");
  stage->tapAt({700, 250});  // any free ground will do, not only the spot that the hand points at
  stage->step(10);
  EXPECT_EQ(i()->guide->active(), "n6a");
  u()->close();
  stage->step(3);

  const auto note = stage->find("note");
  stage->tap("guideBar");
  stage->step(10);
  EXPECT_TRUE(note->isVisible());
  stage->tap("Palace");  // a tap anywhere closes the note
  stage->step(10);
  EXPECT_FALSE(note->isVisible());
  EXPECT_EQ(i()->guide->active(), "n6");
  u()->popups->closeAll();

  pass(25 * 3600);
  heartbeat();
  i()->guide->finishActiveNotice();
  stage->step(40);
  EXPECT_EQ(i()->guide->active(), "");  // after the first day notices only come when asked for
  stage->tap("guideBar");
  for (const char* notice : {"n6", "n6a", "n6b"}) tapAsShown(notice);
  stage->step(40);
  stage->tap("guideBar");
  tapNote("n4");  // the barrack comes before the soldiers
  for (const char* notice : {"n1", "n2", "n3"}) tapAsShown(notice);
  EXPECT_EQ(db()["buildings"]["barrackNr"].n(), 1);
}

// The lessons work wherever the player has moved the view, and at any zoom.
TEST_F(Guided, WorksWhereverTheViewIs) {
  const auto ground = stage->find("background")->get<CtlBackLayer>();
  for (int k = 0; k < 20; ++k) stage->wheel({480, 320}, -1);
  stage->step(3);
  for (const char* notice : {"n1", "n2", "n3", "n5", "n6", "n6a", "n6b"}) tapAsShown(notice);
  ground->lookAt({700, 500, 0});
  tapAsShown("n6c");
  tapNote("n6d");
  ground->lookAt({-700, -500, 0});  // in the middle of a lesson
  stage->step(5);
  stage->tap("guideBar");
  tapAsShown("n7");
  EXPECT_TRUE(stage->find("buttonTrain")->isVisible());
}

// The other lessons of the first day, one after the other from the guide's bar.
TEST_F(Guided, LearnsAllThatACityNeeds) {
  sidesMayDiffer = true;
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
  tapAsShown("n11");
  tapNote("n12");
  ask();
  tapAsShown("n13");
  tapNote("n14");
  tapAsShown("n14a");
  for (const char* lesson : {"n15", "n16", "n17", "n18", "n19"}) {
    ask();
    for (const char* step : {"", "a", "b"}) tapAsShown(lesson + std::string(step));
    stage->step(5);
    EXPECT_EQ(i()->guide->active(), lesson + std::string("c"));
  }
  ask();
  for (const char* step : {"n20", "n20a", "n20b"}) tapAsShown(step);
  until([&] { return db()["buildings"]["palaceLv"].n() == 2; });
  ask();
  tapAsShown("n21");
  for (const char* words : {"n22", "n23", "n24"}) tapNote(words);
  EXPECT_TRUE(i()->guide->isIntroOver());
  EXPECT_EQ(i()->tasks->getAvaiableGuideTask(), "task13");
}

struct GuidedOnAPhone : Guided {
  GuidedOnAPhone() : Guided({800, 480}) {}
};

// The lesson about scrolls, from its first notice to the last. The player may look at other pages before.
TEST_F(GuidedOnAPhone, LearnsWhatScrollsAreFor) {
  sidesMayDiffer = true;
  i()->buildings->finishNow(i()->buildings->initSetting("Barrack", {150, 30, 0}));
  for (const char* notice : {"n1", "n2", "n5"}) i()->guide->finishNotice(notice);
  u()->open("inventoryUI");
  stage->step(20);
  EXPECT_TRUE(guideAppears());
  stage->tap("inventoryUI/scrollTab");
  stage->step(20);
  EXPECT_FALSE(guideAppears());
  u()->close();
  stage->step(20);
  stage->tap("BtnInventory/button");
  stage->step(20);
  tapAsShown("n31");
  // Without and with a scroll to activate, the note leaves free what the activation takes.
  for (const bool hasScroll : {false, true}) {
    if (hasScroll) i()->inventory->addScroll(XSONObject::arr({"scroll18"}));
    expectUncovered(*stage->find("inventoryUI/operateUI/requirements"));
  }
  for (const char* notice : {"n33", "n32", "n33a", "n33e", "n33b"}) tapNote(notice);
  EXPECT_EQ(i()->guide->active(), "");
}

// After a notice has been closed, the next screen still shows its own. After the first day, no screen shows
// one by itself.
TEST_F(Guided, AClosedNoticeIsClosedForThisScreenOnly) {
  sidesMayDiffer = true;
  i()->buildings->finishNow(i()->buildings->initSetting("Barrack", {150, 30, 0}));
  for (const char* notice : {"n1", "n2", "n5"}) i()->guide->finishNotice(notice);
  for (const auto& [screen, expected] : {std::pair("kingUI", "n35"), {"inventoryUI", "n31"}}) {
    u()->openOver(screen);
    stage->step(20);
    EXPECT_EQ(i()->guide->active(), expected);
    EXPECT_TRUE(guideAppears());
    stage->tapAt({10, 300});
    stage->step(20);
  }
  u()->popups->closeAll();
  stage->step(20);
  db()["playerInfo"].SetField("createTime", i()->d->serverTime - 25 * 3600'000);
  u()->open("inventoryUI");
  stage->step(20);
  EXPECT_FALSE(guideAppears());
}

class FirstDay;

// Something that happens each time the guide shows a new notice.
struct Disturbance {
  const char* name;
  void (FirstDay::*happens)() = nullptr;
  Vec2 window = engine::smallestScreen;
  const char* language = "EN";
};

std::ostream& operator<<(std::ostream& out, const Disturbance& disturbance) {
  return out << disturbance.name;
}

// Follows the hand through all lessons.
class FirstDay : public Guided, public testing::WithParamInterface<Disturbance> {
 public:
  FirstDay() : Guided(GetParam().window) { showLanguage(GetParam().language); }

  void theGameIsClosed() {
    i()->d->finishSaves();
    restartGame();
    stage->step(40);
    EXPECT_TRUE(guidesHand()->isVisible() ||
                i()->guide->isFinished("n5"));  // after this notice the player has to ask for lessons
  }
  // The player does what the current lesson asks for without its help: it isn't taught again.
  void playerNeedsNoHelp() {
    if (temp()->isOn() || i()->guide->openLesson() == "task13") return;
    const auto lesson = i()->guide->openLesson();
    const std::map<std::string, const char*> kinds = {
        {"barrack", "Barrack"}, {"task1", "Camp"},      {"task6", "Bank"},          {"task7", "Treasury"},
        {"task8", "Factory"},   {"task9", "Warehouse"}, {"task10", "EvolutionLab"},
    };
    const std::map<std::string, const char*> screens = {{"task3", "battleEntranceUI"},
                                                        {"task4", "inventoryUI"},
                                                        {"task5", "missionUI"},
                                                        {"task12", "rankUI"}};
    u()->popups->closeAll();
    pass(60);  // what was begun before is built
    if (kinds.contains(lesson)) {
      temp()->build(kinds.at(lesson), {float(150 * buildings().size()) - 600, 250, 0});
      stage->step(5);
      temp()->confirm();
    } else if (screens.contains(lesson)) {
      u()->open(screens.at(lesson));
    } else if (lesson == "task2") {
      EXPECT_TRUE(i()->training->train({{0, 10}}));
    } else {
      EXPECT_TRUE(i()->buildings->directUpgardePalaceToLv(2));
    }
    stage->step(40);
    u()->popups->closeAll();
    EXPECT_NE(i()->guide->openLesson(), lesson);
  }
  // The hand points at the way out of moving a building, then at the lesson again.
  void aBuildingIsMoved() {
    if (!u()->popups->isNothingOpen() || temp()->isOn()) return;
    const auto building = buildings().front();
    temp()->relocate(*building->get<CtlBuildingAnimation>());
    expectHandAtYes();
    moveOntoAnother(*building);
    tapAtHand();
    EXPECT_FALSE(temp()->isOn());
  }
  void thereIsNoRoom() {
    if (temp()->isOn()) moveOntoAnother(*buildings().back());
  }
  void buttonsCoverTheTarget() {
    const auto ground = stage->find("background")->get<CtlBackLayer>();
    for (const auto& building : buildings())
      if (building->name() == "Barrack") ground->lookAt(building->position() + Vec3{0, 270, 0});
  }

 protected:
  static Ref<Placement> temp() { return engine::scene().find("temp")->get<Placement>(); }
  static List<Object> buildings() { return engine::scene().find("buildingUIRoot")->children(); }
  static bool isIn(const Object& object, const Object& other) {
    for (const auto* up = &object; up; up = up->parent().orNull())
      if (up == &other) return true;
    return false;
  }

  void moveOntoAnother(Object& building) {
    const Vec3 place = building.position();
    for (const auto& other : buildings())
      if (other.orNull() != &building) building.setPosition(other->position());
    if (building.position() == place) return;  // there is no other building
    expectHandAt(building);
    EXPECT_EQ(stage->text("noteWords"), i()->lng->getLocalizedText("Notice3a"));
    picture("no-room-" + i()->guide->active());
    building.setPosition(place);
    expectHandAtYes();
  }
  void expectHandAt(const Object& object) {
    stage->step(10);
    ASSERT_TRUE(guidesHand()->isVisible()) << i()->guide->active();
    const auto hit = engine::hitAt(pointedAt());
    EXPECT_TRUE(!hit.empty() && isIn(*hit.back(), object)) << i()->guide->active();
  }
  void expectHandAtYes() { expectHandAt(*engine::scene().find("TempYes")); }

  // "questList/*/claimButton": whether the object or one around it has the last name, one further out the
  // name before that, and so on.
  static bool matchesPath(const Object* object, std::string_view path) {
    const auto cut = path.rfind('/');
    const auto name = path.substr(cut + 1);
    while (object && name != "*" && object->name() != name) object = object->parent().orNull();
    return object && (cut == path.npos || matchesPath(object->parent().orNull(), path.substr(0, cut)));
  }
  void expectHandAtTarget(const std::string& notice) {
    const std::string targets = engine::scene().find("noticeUI/pointing")->get<Pointing>()->target;
    const auto hit = engine::hitAt(pointedAt());
    ASSERT_FALSE(hit.empty()) << notice;
    const auto isHit = [&](std::string_view target) {
      return matchesPath(hit.back(), target == "freeGround" ? "background" : target);
    };
    EXPECT_TRUE(std::ranges::any_of(engine::wordsOf(targets), isHit))
        << notice << " points at " << targets << " and reaches " << hit.back()->name();
  }
  // Checks that the guide's note covers no control that can be used.
  void expectFreeControls(const std::string& notice) {
    const auto& guide = *engine::scene().find("guide");
    const auto note = *engine::placeOnScreen(*engine::scene().find("noticeUI")->find("note"));
    constexpr float rim = 3;
    for (const auto& seen : engine::seenObjects()) {
      const auto& object = *seen.object;
      const bool isControl = object.maybe<Button>() || object.maybe<engine::Slider>();
      if (isIn(object, guide) || !isControl || !engine::isUsable(object)) continue;
      const auto its = *engine::placeOnScreen(object);
      const Vec2 apart = its.middle - note.middle, both = (its.size + note.size) * 0.5f - Vec2{rim, rim};
      EXPECT_FALSE(std::abs(apart.x) < both.x && std::abs(apart.y) < both.y &&
                   engine::pointInReach(object, guide))
          << notice << " lies on " << object.parent()->name() << "/" << object.name();
    }
  }

  void followGuide();

  std::set<std::string> seenNotices_;
};

void FirstDay::followGuide() {
  const auto button = engine::scene().find("noteButton");
  pass(0.5);
  stage->step(10);
  const bool isGuideShown = guideAppears();
  if (const auto notice = i()->guide->active(); isGuideShown && seenNotices_.insert(notice).second) {
    picture(std::string(GetParam().name) + "-" + std::to_string(seenNotices_.size() + 10) + "-" + notice);
    if (guidesHand()->isVisible()) expectHandAtTarget(notice);
    if (engine::scene().find("noticeUI")->find("note")->isVisible()) expectFreeControls(notice);
    if (GetParam().happens) return (this->*GetParam().happens)();
  }
  if (button->isVisible()) return tapWhenUsable("noteButton");
  if (guidesHand()->isVisible()) return tapAtHand();
  if (u()->popups->isOpen()) return u()->popups->closeAll();
  stage->tap("guideBar");
}

TEST_P(FirstDay, IsLedByTheHand) {
  for (int k = 0; k < 250 && i()->guide->openLesson() != "task13" && !HasFailure(); ++k) followGuide();
  EXPECT_EQ(i()->guide->openLesson(), "task13");
  const bool hasFought = db()["battles"]["gloryMedals"].n() != 100;
  EXPECT_TRUE(hasFought || GetParam().happens);
}

INSTANTIATE_TEST_SUITE_P(Though, FirstDay,
                         testing::Values(Disturbance{"NothingHappens"},
                                         Disturbance{"ThePhoneIsLong", nullptr, {2400, 1080}, "DE"},
                                         Disturbance{"TheScreenIsHigh", nullptr, {1024, 768}, "RU"},
                                         Disturbance{"TheGameIsClosed", &FirstDay::theGameIsClosed},
                                         Disturbance{"ThePlayerNeedsNoHelp", &FirstDay::playerNeedsNoHelp},
                                         Disturbance{"ABuildingIsMoved", &FirstDay::aBuildingIsMoved},
                                         Disturbance{"ThereIsNoRoom", &FirstDay::thereIsNoRoom},
                                         Disturbance{"TheButtonsCoverIt", &FirstDay::buttonsCoverTheTarget}),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace game
