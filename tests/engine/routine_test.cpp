#include "engine/routine.h"

#include <gtest/gtest.h>

#include "engine/scene.h"
#include "tests/stage/written.h"

using namespace engine;

namespace {
std::string said;
}

class Worker : public Component {
 public:
  Routine count(std::string name, int to) {
    for (int k = 0; k < to; ++k) {
      said += name + std::to_string(k) + " ";
      co_await nextFrame();
    }
    said += name + "end ";
  }
  Routine fails() {
    co_await nextFrame();
    throw std::runtime_error("routine fault");
  }
  Routine waitsForFault() {
    co_await until([]() -> bool { throw std::runtime_error("condition fault"); });
  }
  Routine stays() {
    const struct Leaving {
      Worker* worker;
      ~Leaving() { said += "left " + worker->object().name() + " "; }
    } leaving{this};
    co_await seconds(1000);
  }
  Routine waits() {
    try {
      co_await fails();
    } catch (const std::runtime_error&) {
      said += "caught ";
    }
    try {
      co_await waitsForFault();
    } catch (const std::runtime_error&) {
      said += "caught ";
    }
    co_await count("in", 1);
    co_await seconds(0.1);
    said += "later ";
    co_await until([this] { return ready; });
    const auto other = start(count("x", 2));
    co_await finished(other);
    said += "done ";
  }
  bool ready = false;
};
COMPONENT(Worker);

// Starts a routine on a new object below its own while that is being removed.
class LastWish : public Component {
 public:
  void hidden() override {
    const auto worker = make("Worker", object())->get<Worker>();
    worker->start(worker->stays());
  }
};
COMPONENT(LastWish);

TEST(Routines, GoOneStepAFrameWhileHidden) {
  said.clear();
  WrittenStage stage("<panel name='a' component='Worker'/>");
  const auto worker = stage.find("a")->get<Worker>();
  const auto running = worker->start(worker->count("a", 3));
  EXPECT_EQ(said, "a0 ");
  worker->hide();
  stage.step();
  EXPECT_EQ(said, "a0 a1 ");
  stage.step(2);
  EXPECT_EQ(said, "a0 a1 a2 aend ");
  EXPECT_TRUE(running.done());
}

TEST(Routines, WaitForOthersAndCatchTheirExceptions) {
  said.clear();
  WrittenStage stage("<panel name='a' component='Worker'/>");
  const auto worker = stage.find("a")->get<Worker>();
  const auto running = worker->start(worker->waits());
  stage.step(3);
  EXPECT_EQ(said, "caught caught in0 inend ");
  stage.step(2);
  EXPECT_EQ(said, "caught caught in0 inend ");
  stage.step(8);
  EXPECT_EQ(said, "caught caught in0 inend later ");
  worker->ready = true;
  stage.step(5);
  EXPECT_EQ(said, "caught caught in0 inend later x0 x1 xend done ");
  EXPECT_TRUE(running.done());
  worker->start(worker->fails());
  stage.expectError("routine of Worker: routine fault");
  stage.step(2);
}

TEST(Routines, EndWithTheirObject) {
  said.clear();
  WrittenStage stage("<panel name='a' component='Worker'/>");
  const auto worker = stage.find("a")->get<Worker>();
  const auto running = worker->start(worker->count("a", 9));
  auto stopped = worker->start(worker->count("b", 9));
  stopped.stop();
  stage.step();
  worker->object().remove();
  EXPECT_TRUE(running.done());
  stage.step(2);
  EXPECT_EQ(said, "a0 b0 a1 ");
}

TEST(Routines, AreDestroyedBeforeTheirComponent) {
  said.clear();
  WrittenStage stage("<panel name='a' component='Worker'/><panel name='b' component='LastWish'/>",
                     {{"scenes/next.xml", "<scene><panel name='new'/></scene>"},
                      {"templates/w.xml",
                       "<templates><template name='Worker'><panel name='w' component='Worker'/></template>"
                       "</templates>"}});
  const auto worker = stage.find("a")->get<Worker>();
  const auto running = worker->start(worker->stays());
  stage.find("b")->remove();
  stage.step();
  EXPECT_EQ(said, "left w ");
  loadScene("next").allowSwitch();
  stage.step(4);
  EXPECT_TRUE(stage.find("new"));
  EXPECT_TRUE(running.done());
  EXPECT_EQ(said, "left w left a ");
}
