// Buttons for developers, on the workshop page of the settings.
#include <optional>

#include "data/database.h"
#include "data/number_guard.h"
#include "data/value.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "game/hubs.h"
#include "rules/behavior_reaction.h"
#include "rules/tasks.h"
#include "ui/banners.h"

namespace game {
namespace {

// Runs a test message across the screen.
class BtnTestBroadcast : public GameComponent {
 public:
  void pressed(Pointer) override { u->banners->addTestBroadcast(); }
};
COMPONENT(BtnTestBroadcast);

// Edits the player's gems in memory, as cheats do, and puts them back. The log then says "MemoryEdited".
class BtnTestHack : public GameComponent {
 public:
  void pressed(Pointer) override {
    auto gem = i->d->db["playerInfo"]["gem"];
    gem.EnableMD5Check();
    const auto before = gem.n();
    editInMemory(gem, before + 1);
    gem.IncNumber(before - gem.n());
  }
};
COMPONENT(BtnTestHack);

// Checks the guide's tasks and the daily reset at once.
class BtnTaskRefreshGuide : public GameComponent {
 public:
  void pressed(Pointer) override {
    i->tasks->checkGuideTasks();
    i->tasks->checkDailyReset();
  }
};
COMPONENT(BtnTaskRefreshGuide);

// Stress test: puts 900 objects into the city at once.
class OOInstantiate : public engine::Component {
 public:
  SCENE(Object, BuildingUICanvas);

  void pressed(Pointer) override {
    for (int a = 0; a < 30; ++a)
      for (int b = 0; b < 30; ++b)
        engine::make("Art/Test", *BuildingUICanvas)->setPosition({float(90 + a), float(90 + b), 0});
  }
};
COMPONENT(OOInstantiate);

// Plays a bet of the model that the casino is tuned with; the log tells how it ended.
class BtnBetModel : public engine::Component {
 public:
  void pressed(Pointer) override {
    if (!model_) model_.emplace();
    model_->determineMode();
    model_->doBet(5);
  }

 private:
  std::optional<BehaviorReaction> model_;
};
COMPONENT(BtnBetModel);

// Ends the program without telling the server.
class BtnApplicationTerminate : public GameComponent {
 public:
  void pressed(Pointer) override { engine::device().quit(); }
};
COMPONENT(BtnApplicationTerminate);

// Draws at one fixed level; the player's own choice holds again from the next start on.
class BtnSetQuality : public engine::Component {
 public:
  SCENE(int, qualityLevel);
  void pressed(Pointer) override { engine::device().setQuality(qualityLevel); }
};
COMPONENT(BtnSetQuality);

// Shows in the log that a click arrives.
class ButtonEvent : public engine::Component {
 public:
  void clicked(Pointer) override { OnButtonClick("dddddddddd"); }
  void OnButtonClick(std::string_view text) { engine::log().info("clicked" + std::string(text)); }
};
COMPONENT(ButtonEvent);

// Checks once that numbers of a tree compare correctly with plain ones.
class NTest : public engine::Component {
 public:
  void created() override {
    constexpr int64_t plain = 1'513'661'167'605;
    const Value wrapped(1'513'661'167'626);
    const bool right = plain <= wrapped && !(plain > wrapped) && !(wrapped + 10 < plain);
    if (!right) engine::reportFault("numbers", "a plain number and one of a tree compare wrongly");
  }
};
COMPONENT(NTest);

}  // namespace
}  // namespace game
