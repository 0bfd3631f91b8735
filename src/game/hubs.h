#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "game/data_engine.h"
#include "game/ui_engine.h"

namespace game {

// What rules and screens say of the engine every day; all else is engine::...
using engine::Button;
using engine::Colour;
using engine::Image;
using engine::InputField;
using engine::List;
using engine::Object;
using engine::Pointer;
using engine::Ref;
using engine::Routine;
using engine::Scroll;
using engine::Slider;
using engine::Text;
using engine::Vec2;
using engine::Vec3;

// The two hubs of the running scene. Their object stands first in every scene, so they are there before
// anyone asks.
struct Hubs {
  DataEngine* i = nullptr;
  UIEngine* u = nullptr;
};
Hubs& hubs();

// Who knows the player's game and the screen, and has words for both.
class HubUser {
 protected:
  HubUser();
  DataEngine* const i;
  UIEngine* const u;

  // The text of a key in the player's language, with values in the places that it keeps for them: [1], [2].
  std::string text(std::string_view key) const;
  std::string text(std::string_view key, std::initializer_list<std::string> values) const;
  bool hasText(std::string_view key) const;
};

// A part of the player's game, or of what the screen offers to all: one subject, whose fields nobody else
// writes.
class GameModule : public engine::Receiver, protected HubUser {
 public:
  virtual ~GameModule() = default;
};

// A component that knows the player's game and the screen.
class GameComponent : public engine::Component, protected HubUser {};

}  // namespace game
