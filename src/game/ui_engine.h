#pragma once

#include <string_view>

#include "engine/component.h"
#include "game/module.h"

namespace game {

// The hub of the screen: one line a module. Rules and screens know it as `u`.
class UIEngine : public engine::Component {
 public:
  UIEngine();
  ~UIEngine() override;
};

}  // namespace game
