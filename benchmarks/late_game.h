#pragma once

#include <algorithm>
#include <ctime>
#include <optional>

#include "engine/files.h"
#include "engine/inside/window.h"
#include "engine/settings.h"
#include "game/hubs.h"
#include "running/accounts.h"
#include "running/startup.h"
#include "server/server.h"
#include "tests/folder.h"
#include "tests/stage/stage.h"

namespace game {

// The running game of a late player, who has all buildings that the tables allow, with a server of its own.
struct LateGame {
  explicit LateGame(engine::Vec2 window = engine::smallestScreen) {
    server.start();
    engine::setAssetFolder(PROJECT_FOLDER "/assets");
    engine::setDataFolder(folder.path / "machine");
    engine::settings().set("gatewayPort", server.port());
    stage.emplace("Game", window);
    auto& i = *hubs().i;
    stage->stepUntil([&] { return i.startup->panel() == Startup::Panel::servers; }, 20);
    i.startup->chooseServer(i.accounts->serverList()[0]["serverName"].str());
    i.accounts->login("emperor", "secret");
    stage->stepUntil([&] { return i.phase == Phase::playing; }, 20);
    stage->step(30);
  }

  const Folder folder;
  Server server{{.state = folder.path / "world", .readyCity = true}};
  std::optional<engine::Stage> stage;
};

// The CPU time of this thread in seconds, as other work on the machine would distort these figures.
inline double threadSeconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// The time of the slowest of so many frames, drawing included. `step` runs in each, with its number from 0.
template <class Step>
double slowestFrame(int frames, Step step) {
  engine::Window window("", false);
  window.draw();
  double slowest = 0;
  for (int frame = 0; frame < frames; ++frame) {
    const double begin = threadSeconds();
    step(frame);
    window.draw();
    slowest = std::max(slowest, threadSeconds() - begin);
  }
  return slowest;
}

// The slowest frame while so many clicks of the wheel zoom in, and until pictures and texts are sharp again.
inline double slowestFrameOfZooming(engine::Stage& stage, int clicks) {
  return slowestFrame(150, [&](int frame) { frame < clicks ? stage.wheel({480, 320}, -1) : stage.step(); });
}

}  // namespace game
