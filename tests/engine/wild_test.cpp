#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/footprint.h"
#include "engine/random.h"
#include "engine/routine.h"
#include "engine/scene.h"
#include "tests/stage/written.h"

using namespace engine;

namespace {

Random dice(0);
bool oneIn(int64_t count) { return dice.whole(0, count) == 0; }
Signal<> rumour;
int depth = 0, population = 0;

}  // namespace

// Does something random in each call, and checks the rules that must hold all the same.
class Wild : public Component {
 public:
  Wild() { ++population; }
  ~Wild() override {
    --population;
    expect(!created_ || removed_, "removed before deletion");
  }

  void created() override {
    expect(!std::exchange(created_, true), "created once");
    rumour.connect(this, &Wild::heard);
    act();
  }
  void shown() override {
    expect(!std::exchange(shown_, true) && isVisible(), "shown when it becomes visible");
    act();
  }
  void hidden() override {
    expect(std::exchange(shown_, false) && !isVisible(), "hidden when it was shown");
    act();
  }
  void started() override {
    expect(!std::exchange(started_, true), "started once");
    running();
  }
  void fixedStep() override { running(); }
  void eachFrame() override {
    frame_ = gameClock().frames();
    running();
  }
  void lateFrame() override {
    expect(isThisFrame(), "eachFrame before lateFrame");
    running();
  }
  void removed() override {
    expect(!std::exchange(removed_, true) && !shown_, "removed once, when hidden");
    act();
  }
  void overlapBegan(Object&) override {
    ++overlaps_;
    act();
  }
  void overlapEnded(Object&) override {
    expect(--overlaps_ >= 0, "an overlap begins before it ends");
    act();
  }

  void checkDrawn() const {
    expect(shown_ == isVisible(), "shown while visible");
    expect(!isVisible() || isThisFrame(), "eachFrame before the drawing");
  }

 private:
  static void expect(bool holds, const char* rule) { EXPECT_TRUE(holds) << rule; }
  bool isThisFrame() const { return frame_ == gameClock().frames(); }

  void running() {
    expect(created_ && started_ && shown_ && isVisible() && !ended(), "called only while it is there");
    act();
  }
  void heard() {
    expect(!ended(), "a connection ends with its component");
    act();
  }
  Routine work() {
    for (int k = 0; k < 5; ++k) {
      expect(!ended(), "a routine ends with its component");
      act();
      co_await nextFrame();
    }
  }

  void act() {
    if (depth > 3 || !oneIn(4)) return;
    const bool room = population < 40;
    const struct Deeper {
      Deeper() { ++depth; }
      ~Deeper() { --depth; }
    } deeper;
    const auto parent = object().parent();
    switch (dice.whole(0, 9)) {
      case 0:
        return hide();
      case 1:
        return object().remove();
      case 2:
        return void(room ? make("Wild", object()) : nullptr);
      case 3:
        return void(room && parent ? copy(object(), *parent) : nullptr);
      case 4:
        for (const auto& child : object().children()) child->show(oneIn(2));
        return;
      case 5:
        if (isVisible() && parent && parent->parent()) object().putUnder(*parent->parent());
        return;
      case 6:
        return void(start(work()));
      case 7:
        return rumour();
      default:
        if (oneIn(20)) throw std::runtime_error("wild");
    }
  }

  bool created_ = false, shown_ = false, started_ = false, removed_ = false;
  int frame_ = -1, overlaps_ = 0;
};
COMPONENT(Wild);

TEST(Wild, RulesHoldWhateverComponentsDo) {
  const auto before = std::exchange(Stage::fail, [](const char* file, int line, const std::string& text) {
    if (text.find("wild") == text.npos) ADD_FAILURE_AT(file, line) << text;
  });
  const std::string tree = "<scene><layer name='top'><use template='Wild'/></layer></scene>";
  for (uint64_t seed = 0; seed < 10 && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    dice = Random(seed);
    WrittenStage stage("<layer name='top'/>", {{"scenes/next.xml", tree},
                                               {"templates/wild.xml",
                                                "<templates><template name='Wild'><panel component='Wild' "
                                                "footprint='20 20'/></template></templates>"}});
    for (int frame = 0; frame < 40; ++frame) {
      const auto top = stage.find("top");
      while (top->children().size() < 5) make("Wild", *top);
      for (const auto& object : top->children()) object->show();
      if (oneIn(30)) loadScene("next").allowSwitch();
      stage.step();
      for (const auto& object : stage.find("top")->children()) object->get<Wild>()->checkDrawn();
    }
  }
  Stage::fail = before;
}
