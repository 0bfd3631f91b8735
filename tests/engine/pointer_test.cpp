#include "engine/pointer.h"

#include <gtest/gtest.h>

#include "engine/button.h"
#include "engine/camera.h"
#include "engine/footprint.h"
#include "engine/input_field.h"
#include "engine/inside/input.h"
#include "engine/program.h"
#include "engine/scene.h"
#include "engine/scroll.h"
#include "engine/slider.h"
#include "engine/words.h"
#include "tests/stage/written.h"

using namespace engine;

namespace {

std::string said;
std::string take() { return std::exchange(said, {}); }

}  // namespace

// Adds to `said` what the pointer does to its object.
class Touched : public Component {
 public:
  ACTIONS(note);
  void note(const std::string& text) { said += object().name() + "." + text + " "; }
  void pressed(Pointer) override { note("pressed"); }
  void released(Pointer) override { note("released"); }
  void clicked(Pointer) override { note("clicked"); }
};
COMPONENT(Touched);

class Dragged : public Component {
 public:
  void dragged(Pointer pointer) override { x = pointer.at.x; }
  float x = 0;
};
COMPONENT(Dragged);

class Hovered : public Component {
 public:
  void entered(Pointer) override { said += object().name() + ".in "; }
  void exited(Pointer) override { said += object().name() + ".out "; }
};
COMPONENT(Hovered);

class Neighbour : public Component {
 public:
  SCENE(bool, shy);
  void overlapBegan(Object& other) override {
    said += object().name() + "+" + other.name() + " ";
    if (shy) hide();
  }
  void overlapEnded(Object& other) override { said += object().name() + "-" + other.name() + " "; }
};
COMPONENT(Neighbour);

TEST(Pointer, FindsTheFrontmostThatReacts) {
  struct Case {
    const char *scene, *calls;
  };
  const std::string begin = "<layer name='l' component='Touched'>", box = " width='100' height='100'";
  for (const auto& [scene, calls] : {
           Case{"<button name='t' component='Touched'/>", "t.pressed t.released t.clicked "},
           {"<button name='t' component='Touched' usable='false'/>", ""},
           {"<panel name='t' component='Touched'/><text text='words'/>", "t.pressed t.released t.clicked "},
           {"<panel name='t' component='Touched'><image sprite='gem'/></panel>",
            "t.pressed t.released t.clicked "},
           {"<panel name='t' component='Touched'/><image sprite='gem'/>", "l.pressed l.released l.clicked "},
           {"<panel name='t' component='Touched'/><image sprite='gem' pointer='pass'/>",
            "t.pressed t.released t.clicked "},
           {"<panel name='t' component='Touched'/><panel name='s' component='Touched' pointer='see'/>",
            "s.pressed t.pressed s.released t.released s.clicked t.clicked "},
           {"<panel name='t' component='Touched'/><image sprite='gem' z='1'/>",
            "t.pressed t.released t.clicked "},
           {"<panel name='t' component='Touched'><button/></panel>", ""},
           {"<panel name='t' component='Touched' press='note(scene)'/>",
            "t.pressed t.scene t.released t.clicked "},
           {"<panel width='10' clip='true' x='200'><image sprite='gem' x='-200'/></panel>",
            "l.pressed l.released l.clicked "},
       }) {
    WrittenStage stage(begin + scene + "</layer>");
    const auto frame = [](const auto& events) { runFrame(1.0 / 30, events); };
    frame([] { input().pointerDown({480, 320}); });
    frame([] { input().pointerUp({480, 320}); });
    EXPECT_EQ(take(), calls) << scene;
  }
}

// `pointInReach` finds the point that the guide's hand points at.
TEST(Pointer, FindsAPointInReachThatNothingCovers) {
  struct Case {
    const char* over;
    std::optional<Vec2> at;
  };
  const Vec2 middle{480, 320};
  for (const auto& [over, at] : {Case{"", middle},
                                 {"<text text='words'/>", middle},
                                 {"<image width='90' height='90' pointer='pass'/>", middle},
                                 {"<image width='40' height='200'/>", Vec2{510, 320}},  // beside the image
                                 {"<image width='200' height='200'/>", std::nullopt}}) {
    WrittenStage stage("<layer><image name='thing' width='100' height='100'/>" + std::string(over) +
                       "</layer><layer name='glass'><image width='300' height='300'/></layer>");
    EXPECT_EQ(pointInReach(*stage.find("thing"), *stage.find("glass")), at) << over;
  }
}

// A finger is larger than a small button and hides it.
TEST(Pointer, FindsAButtonThatItNarrowlyMisses) {
  WrittenStage stage(R"(<layer name="ground" component="Touched">
      <button name="a" component="Touched" width="20" height="20"/>
      <button name="b" component="Touched" width="40" height="40" x="45"/>
      <button name="off" usable="false" width="20" height="20" x="-100"/>
      <button name="under" component="Touched" width="20" height="20" y="100"/>
      <panel name="window" component="Touched" width="100" height="60" x="50" y="100"/>
      <button name="beneath" component="Touched" width="20" height="20" x="-200"/>
      <image sprite="gem" width="100" height="100" x="-200"/>
      <button name="over" component="Touched" width="20" height="20" x="-200" y="8"/></layer>)");
  struct Case {
    Vec2 at;  // from the middle
    const char* found;
  };
  for (const auto& [at, found] : {Case{{0, 28}, "a"},
                                  {{0, 32}, "ground"},
                                  {{16, 0}, "a"},  // `a` is nearer than `b`
                                  {{20, 0}, "b"},
                                  {{26, 0}, "b"},
                                  {{-100, 20}, "ground"},
                                  {{20, 100}, "window"},
                                  {{-15, 100}, "under"},
                                  {{-220, 4}, "over"}}) {  // as near as "beneath", which is covered
    stage.step(10);
    stage.tapAt({480 + at.x, 320 + at.y});
    const std::string name = found;
    EXPECT_EQ(take(), name + ".pressed " + name + ".released " + name + ".clicked ") << at.x << " " << at.y;
  }
}

TEST(Pointer, ATapMaySlipOffItsButtonALittle) {
  WrittenStage stage("<layer><button name='t' component='Touched' width='100' height='100'/></layer>");
  for (const auto& [slip, clicks] : {std::pair(13, "t.clicked "), {15, ""}}) {
    stage.step(10);
    input().pointerDown({480 + 49, 320});
    input().pointerUp({480 + 49 + float(slip), 320});
    EXPECT_EQ(take(), std::string("t.pressed t.released ") + clicks) << slip;
  }
}

TEST(Pointer, ReleasedArrivesEvenIfTheButtonIsHidden) {
  WrittenStage stage("<layer><button name='t' component='Touched' width='100' height='50'/></layer>");
  const auto touch = [&](const auto& events) { runFrame(1.0 / 30, events); };
  touch([] { input().pointerDown({480, 320}); });
  EXPECT_TRUE(pointer().down);
  stage.find("t")->hide();
  touch([] { input().pointerUp({900, 10}); });
  EXPECT_EQ(take(), "t.pressed t.released ");
  stage.find("t")->show();
  const auto button = stage.find("t")->get<Button>();
  button->click();
  button->setUsable(false);
  button->click();
  EXPECT_EQ(take(), "t.clicked ");
}

void tap(int times, double frame = 1.0 / 30) {
  runFrame(frame, [times] {
    for (int k = 0; k < times; ++k) input().pointerDown({480, 320}), input().pointerUp({480, 320});
  });
}

// A panel with pointer="see" covers everything, as the guide does in the game.
TEST(Pointer, ASecondTapNeverReachesWhatTheFirstHasUncoveredOrBroughtUp) {
  for (const std::string change : {"hide(above)", "show(question)"}) {
    WrittenStage stage("<layer><button name='below' component='Touched'/><button name='above' click='" +
                       change +
                       "'/><button name='question' component='Touched' hidden='true'/></layer>"
                       "<layer><panel name='glass' pointer='see' click='show(glass)'/></layer>");
    tap(3);
    tap(1, 0.8);  // during so long a frame the old screen was still on show
    EXPECT_EQ(take(), "");
    stage.step();
    tap(1);
    const std::string found = change == "hide(above)" ? "below" : "question";
    EXPECT_EQ(take(), found + ".pressed " + found + ".released " + found + ".clicked ");
  }
}

// Shortly after a change, a tap is still meant for what was there before. The close buttons of two windows
// may be tapped one after the other, though: both call the same action of the same named object.
TEST(Pointer, ATapIgnoresWhatHasJustAppeared) {
  for (const auto& [deed, clicked] : {std::pair("note(x)", "l.x "),
                                      {"l.note(x)", "l.x l.x "},
                                      {"own.note(x)", "own.x "}}) {  // each button has its own object "own"
    const auto button = [&](const std::string& name) {
      return "<button name='" + name + "' click='" + deed + "; hide(" + name +
             ")'><panel name='own' component='Touched' pointer='pass'/></button>";
    };
    WrittenStage stage("<layer name='l' component='Touched'>" + button("below") + button("above") +
                       "</layer>");
    tap(1);
    stage.step(12);
    tap(1);
    EXPECT_EQ(take(), clicked);
  }
}

// A double tap must not pay twice, but may turn two pages.
TEST(Pointer, ADoubleTapClicksOnceAndPressesTwice) {
  WrittenStage stage("<layer name='l' component='Touched'><button press='note(page)'/></layer>");
  tap(2);
  EXPECT_EQ(take(), "l.page l.page ");

  const std::string whole = "t.pressed t.released t.clicked ";
  WrittenStage row("<layer><button name='t' component='Touched'/></layer>");
  for (int again = 0; again < 2; ++again) {
    tap(3);
    EXPECT_EQ(take(), whole);
    row.step(10);
  }
  input().pointerDown({480, 320});
  forgetTap();  // as when an answer changes the row under the finger
  input().pointerUp({480, 320});
  EXPECT_EQ(take(), "t.pressed t.released ");

  WrittenStage ground("<layer><panel name='t' component='Touched Dragged'/></layer>");
  tap(2);
  EXPECT_EQ(take(), whole + "t.pressed t.released ");
  input().pointerDown({480, 320});
  input().pointerMoved({500, 320});
  EXPECT_EQ(ground.find("t")->get<Dragged>()->x, 500);
  take();
}

// The two taps of a double tap may slip and hit different points of a button. Taps on one row after the other
// all count.
TEST(Pointer, TellsADoubleTapFromTapsOnTwoRows) {
  WrittenStage stage(R"x(<layer><button name="pay" component="Touched" width="200" height="40"/>
      <button name="next" component="Touched" width="200" height="40" y="-43"/>
      <button name="window" component="Touched" width="200" height="200" y="150" click="hide(window); show(question)"/>
      <button name="question" component="Touched" width="40" height="40" x="30" y="150" hidden="true"/></layer>)x");
  struct Case {
    Vec2 down, up, again;  // from the middle
    const char* clicked;
  };
  for (const auto& [down, up, again, clicked] : {Case{{-80, 0}, {-80, 0}, {80, 0}, "pay "},
                                                 {{0, 0}, {14, 0}, {0, 0}, "pay "},
                                                 {{0, 0}, {0, 0}, {0, -43}, "pay next "},
                                                 {{0, 150}, {0, 150}, {30, 150}, "window "}}) {
    const Vec2 middle{480, 320};
    stage.step(10);
    input().pointerDown(middle + down);
    input().pointerUp(middle + up);
    input().pointerDown(middle + again);
    input().pointerUp(middle + again);
    const std::string all = take();
    std::string found;
    for (const auto word : wordsOf(all))
      if (word.ends_with(".clicked")) found += std::string(word.substr(0, word.find('.'))) + " ";
    EXPECT_EQ(found, clicked) << down.x << " " << up.x << " " << again.y;
  }
}

// A finger that comes down while no finger is the pointer becomes it, even if another one rests on the
// screen.
TEST(Pointer, IsWhicheverFingerComesFirst) {
  WrittenStage stage("<layer><button name='t' component='Touched'/></layer>");
  const std::string whole = "t.pressed t.released t.clicked ";
  input().fingerDown(1, {100, 100});
  input().fingerDown(2, {480, 320});
  input().fingerUp(1, {100, 100});
  input().fingerUp(2, {480, 320});
  EXPECT_EQ(take(), "");
  input().fingerDown(1, {100, 100});
  input().fingerDown(2, {900, 100});
  input().fingerUp(1, {100, 100});
  input().fingerDown(3, {480, 320});
  input().fingerUp(3, {480, 320});
  EXPECT_EQ(take(), whole);
  input().fingerUp(2, {900, 100});
}

// Each pull begins at the same point of the screen, where there is another row by now.
TEST(Pointer, QuickDragsOfAListAllScroll) {
  std::string rows;
  for (int k = 0; k < 20; ++k) rows += "<button width='200' height='40' component='Touched'/>";
  WrittenStage stage("<layer><scroll name='list' width='200' height='200'><column>" + rows +
                     "</column></scroll></layer>");
  const auto list = stage.find("list")->get<Scroll>();
  for (int pull = 0; pull < 3; ++pull) {
    const auto before = list->scrollY();
    runFrame(1.0 / 30, [] {
      input().pointerDown({480, 320});
      input().pointerMoved({480, 370});
      input().pointerUp({480, 370});
    });
    EXPECT_LT(list->scrollY(), before);
  }
  take();
}

TEST(Pointer, EntersAndLeaves) {
  WrittenStage stage("<layer><image name='t' sprite='gem' component='Hovered'/></layer>");
  input().pointerMoved({480, 320});
  input().pointerMoved({481, 321});
  input().pointerMoved({10, 10});
  EXPECT_EQ(take(), "t.in t.out ");
}

TEST(Stage, SaysWhyNothingCanBeTouched) {
  struct Case {
    const char *scene, *why;
  };
  for (const auto& [scene, why] : {
           Case{"<button name='t' hidden='true'/>", "\"t\" is hidden"},
           {"<panel name='p' hidden='true'><button name='t'/></panel>", "\"p\" is hidden"},
           {"<button name='t' usable='false'/>", "not usable"},
           {"<button name='t'/><image name='front' sprite='gem'/>", "\"front\" covers it"},
           {"<button name='t' x='2000'/>", "outside"},
           {"<text name='t' text='words'/>", "goes through"},
       }) {
    WrittenStage stage("<layer>" + std::string(scene) + "</layer>");
    const auto before = std::exchange(Stage::fail, nullptr);
    try {
      stage.tap("t");
      ADD_FAILURE() << scene;
    } catch (const std::runtime_error& fault) {
      EXPECT_NE(std::string(fault.what()).find(why), std::string::npos) << fault.what();
    }
    Stage::fail = before;
  }
}

TEST(Slider, FiresChangeForThePlayerButNotForSetValue) {
  WrittenStage stage(
      "<layer component='Touched'><slider name='s' width='200' height='20' knob='gem' "
      "change='note(moved)'/></layer>");
  const auto slider = stage.find("s")->get<Slider>();
  slider->setValue(0.5);
  EXPECT_EQ(take(), "");
  slider->moveTo(0.5);
  EXPECT_EQ(take(), "");
  slider->moveTo(7);
  EXPECT_EQ(slider->value(), 1);
  slider->setValue(NAN);
  EXPECT_EQ(slider->value(), 0);
  take();
  stage.drag("s", 40, 0);
  EXPECT_FLOAT_EQ(slider->value(), 0.75f);
  EXPECT_NE(take().find(".moved"), std::string::npos);
}

TEST(Scroll, ShowsItsOwnBarWhileItsContentDoesNotFit) {
  WrittenStage stage(
      "<layer><scroll name='s' bar='true' width='100' height='100'><column width='100%'><panel name='long' "
      "height='300'/></column></scroll></layer>",
      {{"styles.xml", "<styles><style name='scrollbar' width='10'/></styles>"}});
  const auto bar = stage.find("s")->children()[1];
  stage.step();
  EXPECT_TRUE(bar->isVisible());
  EXPECT_EQ(bar->local(), (Vec3{45, 0, 0}));
  EXPECT_EQ(stage.find("long")->size().x, 84);
  stage.find("long")->setSize({50, 50});
  stage.step();
  EXPECT_FALSE(bar->isOn());
}

TEST(Scroll, MovesItsContent) {
  const std::string rows = "<column width='100%'><panel name='r' height='30'/><panel height='970'/></column>";
  WrittenStage stage("<layer><scroll name='s' width='100' height='100'>" + rows +
                     "</scroll><scroll name='small' width='10' height='10' x='300'><panel/></scroll>"
                     "<scrollbar name='b' of='s' knob='gem' width='20' height='200' x='100'/></layer>");
  const auto scroll = stage.find("s")->get<Scroll>();
  EXPECT_EQ(scroll->scrollY(), 1);
  scroll->setScrollY(0);
  EXPECT_EQ(stage.find("r")->position(), (Vec3{0, 50 + 900 - 15, 0}));
  scroll->setScrollY(1);
  stage.drag("s", 0, 50);
  const float let = stage.find("r")->position().y;
  EXPECT_GE(let, 50 - 15 + 50);
  stage.step(3);
  EXPECT_GT(stage.find("r")->position().y, let + 1);  // gliding
  scroll->setScrollY(0.5);
  stage.step(3);
  EXPECT_FLOAT_EQ(scroll->scrollY(), 0.5f);
  stage.drag("b", 0, 45);
  EXPECT_FLOAT_EQ(scroll->scrollY(), 0.75f);
  const auto small = stage.find("small")->get<Scroll>();
  small->setScrollX(1);
  small->setScrollY(0);
  EXPECT_EQ(small->scrollX(), 0);
  EXPECT_EQ(small->scrollY(), 1);

  // A list that is shown again is at its beginning, or where code has put it meanwhile.
  stage.find("s")->hide();
  stage.find("s")->show();
  EXPECT_EQ(scroll->scrollY(), 1);
  stage.find("s")->hide();
  scroll->setScrollY(0.25);
  stage.find("s")->show();
  EXPECT_FLOAT_EQ(scroll->scrollY(), 0.25f);
}

TEST(Scroll, DraggingCancelsTheClickUnlessTheRowWantsDrags) {
  WrittenStage stage(R"(<layer><scroll name="s" width="100" height="100"><column width="100%">
      <button name="row" component="Touched" width="100" height="60"/>
      <button name="free" component="Dragged" width="100" height="40"/>
      <panel height="500"/></column></scroll></layer>)");
  stage.drag("row", 0, 8);
  EXPECT_EQ(take(), "row.pressed row.released row.clicked ");
  stage.drag("free", 20, 20);
  EXPECT_EQ(stage.find("free")->get<Dragged>()->x, 500);
  EXPECT_EQ(stage.find("s")->get<Scroll>()->scrollY(), 1);
  stage.drag("row", 0, 20);
  EXPECT_EQ(take(), "row.pressed row.released ");
  EXPECT_LT(stage.find("s")->get<Scroll>()->scrollY(), 1);
}

// After a turn of the wheel, a tap is meant for the row that is under the pointer now.
TEST(Scroll, ATapAfterTheWheelHitsTheRowThatIsThereNow) {
  std::string rows;
  for (const char* name : {"a", "b", "c", "d"})
    rows += "<button name='" + std::string(name) + "' width='100%' height='60' component='Touched'/>";
  WrittenStage stage("<layer><scroll name='s' width='200' height='60'><column width='100%'>" + rows +
                     "</column></scroll></layer>");
  for (const std::string name : {"a", "b", "c", "d"}) {
    stage.tapAt({480, 320});
    EXPECT_EQ(take(), name + ".pressed " + name + ".released " + name + ".clicked ");
    stage.wheel({480, 320}, -1);
    stage.step(5);
  }
}

// A list that has reached its end, or hardly moves any more, looks still: there a tap clicks.
TEST(Scroll, ATapThatStopsAGlidingListClicksNothing) {
  std::string rows;
  for (int k = 0; k < 30; ++k)
    rows += k == 3 ? "<slider name='amount' width='100%' height='40' knob='gem'/>"
                   : "<button width='100%' height='40' component='Touched'/>";
  WrittenStage stage("<layer><scroll name='s' width='200' height='200'><column width='100%'>" + rows +
                     "</column></scroll></layer>");
  const auto list = stage.find("s")->get<Scroll>();
  const auto tap = [&] {
    take();
    stage.tap("s");
    return take();
  };
  const std::string whole = ".pressed .released .clicked ";
  stage.drag("s", 0, 60);
  stage.tap("amount");
  EXPECT_EQ(stage.find("amount")->get<Slider>()->value(), 0);
  const auto stopped = list->scrollY();
  stage.step(3);
  EXPECT_EQ(list->scrollY(), stopped);
  EXPECT_EQ(tap(), whole);

  stage.step(10);
  stage.drag("s", 0, 60);
  stage.drag("s", 0, 60);  // stops the list and drags it on
  EXPECT_LT(list->scrollY(), stopped - 0.1f);
  EXPECT_EQ(tap(), "");
  stage.drag("s", 0, 60);
  stage.step(20);
  EXPECT_EQ(tap(), whole);

  list->setScrollY(0.05);
  stage.step(10);
  stage.drag("s", 0, 90);
  EXPECT_EQ(list->scrollY(), 0);
  EXPECT_EQ(tap(), whole);
}

// Dragging a list up or down by a slider or number field only scrolls the list. In a list that fits, the
// slider follows at once.
TEST(Scroll, ASliderInAListIsMovedOnlySideways) {
  for (const int rest : {500, 10}) {
    WrittenStage stage(
        "<layer><scroll name='s' width='200' height='100'><column width='100%'>"
        "<slider name='amount' width='200' height='40' knob='gem'/>"
        "<input name='number' kind='number' width='200' height='20'/><panel height='" +
        std::to_string(rest) + "'/></column></scroll></layer>");
    const auto slider = stage.find("amount")->get<Slider>();
    const auto list = stage.find("s")->get<Scroll>();
    const bool moves = rest > 100;
    stage.drag("amount", 5, 30);
    EXPECT_EQ(slider->value() > 0, !moves);
    EXPECT_EQ(list->scrollY() < 1, moves);
    list->setScrollY(1);
    stage.step(10);
    stage.drag("amount", 40, 5);
    EXPECT_GT(slider->value(), 0.7f);
    EXPECT_EQ(list->scrollY(), 1);
    stage.step(10);
    stage.tap("amount");
    EXPECT_FLOAT_EQ(slider->value(), 0.5f);
    stage.drag("number", 5, 30);
    EXPECT_EQ(stage.find("number")->get<InputField>()->edited(), !moves);
    EXPECT_EQ(list->scrollY() < 1, moves);
  }
}

// As when an answer closes the screen under the finger: a field that is gone must not take the focus.
TEST(Scroll, AFieldHiddenOrSwitchedOffUnderTheFingerIsNotEdited) {
  for (const bool isHidden : {false, true}) {
    WrittenStage stage(
        "<layer><scroll width='200' height='100'><column width='100%'><input name='number' kind='number' "
        "width='100%' height='40'/><panel height='500'/></column></scroll></layer>");
    const auto number = stage.find("number")->get<InputField>();
    const Vec2 at{480, 350};
    input().pointerDown(at);
    isHidden ? number->hide() : number->setUsable(false);
    input().pointerUp(at);
    EXPECT_FALSE(number->edited());
  }
}

TEST(Camera, ShowsItsPartOfTheWorld) {
  WrittenStage stage(
      "<camera name='eye' x='100' z='-10' halfHeight='160'/><layer camera='eye'><image name='t' sprite='gem' "
      "x='100' component='Touched'/></layer>");
  const auto eye = stage.find("eye")->get<Camera>();
  EXPECT_EQ(eye->toScreen({100, 0, 0}), (Vec3{480, 320, 10}));
  EXPECT_EQ(eye->toScreen({150, 20, 0}), (Vec3{580, 360, 10}));
  EXPECT_EQ(eye->toWorld({580, 360, 0}), (Vec3{150, 20, -10}));
  EXPECT_EQ(eye->toView({-140, 160, 0}), (Vec3{0, 1, 10}));
  stage.tap("t");
  EXPECT_EQ(take(), "t.pressed t.released t.clicked ");
}

// The wheel must not move a map behind a window.
TEST(Camera, IsFreeWhereNothingCoversWhatItShows) {
  WrittenStage stage(R"(<camera name="eye"/><camera name="other"/>
      <layer camera="eye"><image sprite="gem" width="960" height="640"/></layer>
      <layer camera="eye"><image sprite="gem" width="100" height="100"/></layer>
      <layer camera="other"><image sprite="gem" width="100" height="100" x="200"/></layer>)");
  const auto eye = stage.find("eye")->get<Camera>();
  EXPECT_TRUE(eye->isFree({480, 320, 0}));
  EXPECT_TRUE(eye->isFree({600, 320, 0}));
  EXPECT_FALSE(eye->isFree({680, 320, 0}));
}

TEST(Footprints, TellWhenGroundsMeet) {
  WrittenStage stage(
      "<panel name='a' footprint='20 10' component='Neighbour'/>"
      "<panel name='b' footprint='20 10' component='Neighbour' x='20'/>");
  EXPECT_EQ(stage.find("a")->get<Footprint>()->half(), (Vec2{10, 5}));
  stage.step(2);
  EXPECT_EQ(take(), "");
  stage.find("b")->setPlace({15, 0});
  stage.step(2);
  EXPECT_EQ(take(), "a+b b+a ");
  stage.find("b")->hide();
  EXPECT_EQ(take(), "a-b b-a ");
  stage.find("b")->show();
  stage.step(2);
  take();
  stage.find("a")->remove();
  EXPECT_EQ(take(), "b-a ");
}

TEST(Footprints, OverlapEndedAlwaysFollowsOverlapBegan) {
  const std::string ground = " footprint='20 10' component='Neighbour'";
  WrittenStage stage("<panel name='a' shy='true'" + ground + "/><panel name='b'" + ground +
                     "/><panel name='c'" + ground + "/>");
  stage.step(2);
  EXPECT_EQ(take(), "a+b b+a a-b b-a b+c c+b ");
}
