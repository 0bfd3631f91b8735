#include "ui/device_loc.h"

#include <gtest/gtest.h>

#include "engine/log.h"
#include "engine/services.h"
#include "tests/stage/written.h"

namespace game {
namespace {

using State = engine::Location::State;

// A device that needs some seconds, and then has the state that the test wants.
struct Device : engine::Location {
  Device(bool isAllowed, int seconds, State end) : isAllowed(isAllowed), seconds(seconds), end(end) {}
  bool allowed() override { return isAllowed; }
  void start(double, double) override {}
  State state() override { return --seconds >= 0 ? State::starting : end; }
  Reading reading() override { return {48.85837, 2.35, 35, 10, 1500000000.25}; }
  void stop() override {}
  bool isAllowed;
  int seconds;
  State end;
};

TEST(DeviceLoc, TellsTheLogWhereItIs) {
  const struct {
    bool isAllowed;
    int seconds;
    State end;
    std::string logged;
  } cases[] = {{false, 0, State::running, ""},
               {true, 3, State::running, "Location: 48.85837 2.35 35 10 1500000000.25"},
               {true, 3, State::failed, "Unable to determine device location"},
               {true, 99, State::running, "Timed out"}};
  for (const auto& [isAllowed, seconds, end, logged] : cases) {
    const Folder folder;
    std::filesystem::create_directories(folder.path);
    engine::services().location = std::make_unique<Device>(isAllowed, seconds, end);
    WrittenStage stage("<panel name='a' component='DeviceLoc'/>");
    engine::log().setFile(folder.path / "log");
    const auto loc = stage.find("a")->get<DeviceLoc>();
    const auto task = loc->start(loc->getLocation());
    stage.step(25 * 30);
    engine::log().setFile("");
    EXPECT_TRUE(task.done());
    const auto log = engine::Files(folder.path).read("log").value_or("");
    EXPECT_TRUE(logged.empty() ? log.empty() : log.find(logged) != log.npos) << log;
  }
}

}  // namespace
}  // namespace game
