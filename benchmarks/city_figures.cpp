#include "benchmarks/figure.h"
#include "data/database.h"
#include "engine/files.h"
#include "engine/inside/window.h"
#include "engine/settings.h"
#include "game/hubs.h"
#include "rules/accounts.h"
#include "rules/startup.h"
#include "server/server.h"
#include "server/world/new_player.h"
#include "tests/folder.h"
#include "tests/stage/stage.h"

using bench::AtMost;
using namespace game;

namespace {

// The game of a late player, against a server of its own.
struct Late {
  explicit Late(engine::Vec2 window = {960, 640}) {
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
    const auto count = i.d->db["buildings"]["buildingCount"].n();
    server::build(i.d->db, i.d->db, "Bank", int(buildings - count), 10);
    stage->step(30);
  }

  static constexpr int buildings = 40;
  const Folder folder;
  Server server{{.state = folder.path / "world"}};
  std::optional<engine::Stage> stage;
};

double drawn(engine::Vec2 size, bool behindScreen) {
  Late late(size);
  engine::Window window("", false, size);
  if (behindScreen) hubs().u->open("trainUI");
  const auto frame = [&] {
    late.stage->step();
    window.draw();
  };
  for (int k = 0; k < 60; ++k) frame();  // until all is sharp
  return 1e3 * bench::secondsOf(frame);
}

}  // namespace

FIGURE("city/a frame of 40 buildings without drawing", "ms", AtMost{4}) {
  Late late;
  return 1e3 * bench::secondsOf([&] { late.stage->step(); });
}

// A fifth of a core at 30 frames a second; a phone's large screen may take more.
FIGURE("city/the same, drawn by the processor", "ms", AtMost{6.6}) { return drawn({960, 640}, false); }
FIGURE("city/behind a screen", "ms", AtMost{6.6}) { return drawn({960, 640}, true); }
FIGURE("city/on 2400 x 1080", "ms", AtMost{20}) { return drawn({2400, 1080}, false); }
FIGURE("city/on 2400 x 1080, behind a screen", "ms", AtMost{20}) { return drawn({2400, 1080}, true); }
