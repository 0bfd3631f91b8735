#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/component.h"
#include "engine/main_thread.h"
#include "engine/scene.h"
#include "tests/stage/written.h"

using namespace engine;

namespace {

std::string said;

std::string take() { return std::exchange(said, {}); }

}  // namespace

// Adds each call that it gets to `said`, as "name.call". `does` names a call in which it throws, or hides or
// removes its object.
class Teller : public Component {
 public:
  SCENE(std::string, does);
  void say(const char* call) {
    said += object().name() + "." + call + " ";
    if (does == std::string("throw ") + call) throw std::runtime_error("thrown on purpose");
    if (does == std::string("hide ") + call) hide();
    if (does == std::string("remove ") + call) object().remove();
  }
  void created() override { say("created"); }
  void shown() override { say("shown"); }
  void started() override { say("started"); }
  void eachFrame() override { say("frame"); }
  void lateFrame() override { say("late"); }
  void hidden() override { say("hidden"); }
  void removed() override { say("removed"); }
};
COMPONENT(Teller);

// Like Teller, but without the calls of each frame.
class Quiet : public Component {
 public:
  void created() override { said += object().name() + ".created "; }
  void shown() override { said += object().name() + ".shown "; }
  void hidden() override { said += object().name() + ".hidden "; }
};
COMPONENT(Quiet);

TEST(Frame, CallsGoThroughTheTreeInOrder) {
  WrittenStage stage(
      "<panel name='a' component='Teller'><panel name='b' component='Teller'/></panel>"
      "<panel name='c' component='Teller' hidden='true'/>");
  EXPECT_EQ(take(), "a.created b.created c.created a.shown b.shown ");
  stage.step();
  EXPECT_EQ(take(), "a.started b.started a.frame b.frame a.late b.late ");
  stage.find("a")->hide();
  stage.find("a")->hide();
  EXPECT_EQ(take(), "b.hidden a.hidden ");
  stage.find("c")->show();
  stage.find("a")->remove();
  stage.step();
  EXPECT_EQ(take(), "c.shown c.started c.frame c.late a.removed b.removed ");
  scene().clear();
  EXPECT_EQ(take(), "c.hidden c.removed ");
}

// Makes an object in its first `lateFrame` or `eachFrame`. The one made late is a Maker itself and makes
// another.
class Maker : public Component {
 public:
  SCENE(bool, late);
  void made() { make(late ? "Late" : "Last", object()); }
  void lateFrame() override {
    if (late && !std::exchange(done_, true)) made();
  }
  void eachFrame() override {
    if (!late && !std::exchange(done_, true)) made();
  }

 private:
  bool done_ = false;
};
COMPONENT(Maker);

TEST(Frame, ObjectsMadeLateGetEachFrameBeforeTheDrawing) {
  WrittenStage stage("<panel component='Maker' late='true'/>", {{"templates/t.xml", R"(<templates>
      <template name="Late"><panel name="late" component="Teller Maker"/></template>
      <template name="Last"><panel name="last" component="Teller"/></template></templates>)"}});
  stage.step();
  EXPECT_EQ(
      take(),
      "late.created late.shown late.started late.frame last.created last.shown last.started last.frame ");
  stage.step();
  EXPECT_EQ(take(), "late.frame last.frame late.late last.late ");
  scene().clear();
  take();
}

// Shows another object in its `started`.
class Waker : public Component {
 public:
  SCENE(Object, next);
  void started() override { next->show(); }
};
COMPONENT(Waker);

TEST(Frame, StartedComesFirstAlsoInAChainOfShownObjects) {
  WrittenStage stage(
      "<panel component='Waker' next='b'/><panel name='b' component='Waker' next='c' hidden='true'/>"
      "<panel name='c' component='Waker' next='d' hidden='true'/><panel name='d' component='Teller' "
      "hidden='true'/>");
  stage.step();
  EXPECT_EQ(take(), "d.created d.shown d.started d.frame d.late ");
  scene().clear();
  take();
}

struct Case {
  const char *does, *calls;
};

TEST(Frame, AComponentMayHideOrRemoveItselfInAnyCall) {
  for (const auto& [does, calls] : {
           Case{"hide created", "a.created "},
           {"hide shown", "a.created a.shown a.hidden "},
           {"hide started", "a.created a.shown a.started a.hidden "},
           {"hide frame", "a.created a.shown a.started a.frame a.hidden "},
           {"remove created", "a.created a.removed "},
           {"remove shown", "a.created a.shown a.hidden a.removed "},
           {"remove frame", "a.created a.shown a.started a.frame a.hidden a.removed "},
           {"remove hidden", "a.created a.shown a.started a.frame a.late "},
       }) {
    WrittenStage stage("<panel name='a' component='Teller' does='" + std::string(does) + "'/>");
    stage.step();
    EXPECT_EQ(take(), calls) << does;
    scene().clear();
    take();
  }
}

TEST(Frame, AnExceptionEndsOnlyItsCall) {
  WrittenStage stage(
      "<panel name='a' component='Teller' does='throw shown'/>"
      "<panel name='b' component='Teller' does='throw frame'/>");
  stage.expectError("Teller.shown: thrown on purpose");
  stage.expectError("Teller.eachFrame: thrown on purpose");
  stage.step();
  EXPECT_EQ(take(), "a.created b.created a.shown b.shown a.started b.started a.frame b.frame a.late b.late ");
  scene().clear();
  take();
}

// Removes its child in its `removed`.
class Leaver : public Component {
 public:
  SCENE_MAYBE(Object, child);
  void removed() override {
    said += object().name() + ".removed ";
    if (child) child->remove();
  }
};
COMPONENT(Leaver);

TEST(Frame, RemovedComesOnce) {
  WrittenStage stage(
      "<panel name='a' component='Leaver' child='b'><panel name='b' component='Leaver'/></panel><panel "
      "name='c'/>");
  const auto b = stage.find("b"), c = stage.find("c");
  stage.find("a")->remove();
  EXPECT_THROW(b->putUnder(*c), std::logic_error);
  stage.step(2);
  EXPECT_EQ(take(), "a.removed b.removed ");
}
