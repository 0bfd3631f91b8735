#pragma once

#include "game/hubs.h"
#include "tests/stage/written.h"

namespace game {

// A scene with the two hubs, without a game behind them.
struct HubStage : WrittenStage {
  explicit HubStage(const std::string& scene = "", Texts files = {})
      : WrittenStage("<panel name='Root' component='DataEngine UIEngine'/>" + scene, std::move(files)) {}
  UIEngine* const u = hubs().u;
};

}  // namespace game
