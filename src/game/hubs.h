#pragma once

#include "game/data_engine.h"
#include "game/ui_engine.h"

namespace game {

using namespace engine;  // screens and rules speak of Text, Image, Vec3

// The two hubs of the running scene. Their object stands first in every scene, so they are there before
// anyone asks.
struct Hubs {
  DataEngine* i = nullptr;
  UIEngine* u = nullptr;
};
Hubs& hubs();

// A part of the player's game: one subject, whose fields nobody else writes.
class Rules : public engine::Receiver {
 public:
  virtual ~Rules() = default;

 protected:
  Rules();
  DataEngine* const i;
  UIEngine* const u;
};

// A component that knows the player's game and the screen.
class GameComponent : public engine::Component {
 protected:
  GameComponent();
  DataEngine* const i;
  UIEngine* const u;
};

}  // namespace game
