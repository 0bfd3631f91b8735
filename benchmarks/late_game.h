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

// The game of a late player, against a server of its own. He has all buildings that its tables allow.
struct Late {
  explicit Late(engine::Vec2 window = engine::smallestScreen) {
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

// The processor's time, as what else the machine does would spoil these figures.
inline double threadSeconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// Of so many; `step` is what happens in each, counted from 0.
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

// While so many clicks of the wheel bring the camera nearer, and pictures and texts sharpen after them.
inline double slowestFrameOfZooming(engine::Stage& stage, int clicks) {
  return slowestFrame(150, [&](int frame) { frame < clicks ? stage.wheel({480, 320}, -1) : stage.step(); });
}

}  // namespace game
