#include "engine/program.h"

#include <cstdlib>
#include <utility>

#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/footprint.h"
#include "engine/inside/input.h"
#include "engine/inside/plan.h"
#include "engine/inside/window.h"
#include "engine/log.h"
#include "engine/main_thread.h"
#include "engine/routine.h"
#include "engine/scene.h"

namespace engine {
namespace {

// When the display is lost during a frame, the display library calls exit(). Objects that the frame still
// uses must not be destroyed then, so this one, which exit() destroys first, ends the process at once.
thread_local struct Running {
  bool yes = false;
  ~Running() {
    if (yes) std::_Exit(EXIT_FAILURE);
  }
} running;

}  // namespace

void runFrame(double seconds, const std::function<void()>& events) {
  const int steps = gameClock().beginFrame(seconds);
  if (events) guarded("events", events);
  scene().start();
  for (int k = 0; k < steps; ++k) {
    runMainThreadQueue();
    scene().tellAll(Call::fixedStep);
    findOverlaps();
  }
  scene().tellAll(Call::eachFrame);
  stepRoutines();
  scene().catchUp();
  scene().tellAll(Call::lateFrame);
  scene().advanceControls(gameClock().frameTime());
  scene().deleteRemoved();
  guarded("change of scene", continueLoading);
  scene().catchUp();
  input().endFrame();
}

void runProgram(const std::string& title, std::string_view name) {
  using namespace std::chrono;
  becomeMainThread();
  files().claim();
  renewLibrary();
  Window window(title);
  scene().enter(name);
  auto last = steady_clock::now();
  auto lasting = secondsSinceBoot();
  running.yes = true;
  while (!device().quitting()) {
    const auto now = steady_clock::now();
    const auto before = std::exchange(lasting, secondsSinceBoot());
    if (const auto slept = lasting - before - duration<double>(now - last).count(); slept > 1)
      gameClock().noteSleep(slept);
    runFrame(duration<double>(now - last).count(), [&] { window.takeEvents(); });
    last = now;
    window.draw();
    std::this_thread::sleep_until(now + duration<double>(gameClock().shortestFrame()));
  }
  running.yes = false;
  scene().clear();
  dropMainThreadQueue();
}

}  // namespace engine
