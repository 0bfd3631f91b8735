#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "game/data_engine.h"
#include "game/ui_engine.h"

namespace game {

// Names of the engine that rules and screens use often; all others are written as engine::...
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

// The two hubs of the running scene. Their object stands first in every scene, so both exist before any other
// component is made.
struct Hubs {
  DataEngine* i = nullptr;
  UIEngine* u = nullptr;
};
Hubs& hubs();

// Gives rules and components access to both hubs and to the texts.
class HubUser {
 protected:
  HubUser();
  DataEngine* const i;
  UIEngine* const u;

  // The text of a key in the player's language, with `values` in place of its placeholders [1], [2], ...
  std::string text(std::string_view key) const;
  std::string text(std::string_view key, std::initializer_list<std::string> values) const;
  bool hasText(std::string_view key) const;
};

// The base of the modules on the two hubs, except those in data/ and net/, which do not know the hubs. A
// module has one subject, and nothing else writes its fields.
class GameModule : public engine::Receiver, protected HubUser {
 public:
  virtual ~GameModule() = default;
};

// The base of components that need the hubs.
class GameComponent : public engine::Component, protected HubUser {};

}  // namespace game
