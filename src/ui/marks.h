#pragma once

#include "engine/image.h"
#include "engine/scene.h"

namespace game {

// A button, slider or field that cannot be used now is grey.
void setUsable(auto& control, bool yes) {
  control.setUsable(yes);
  control.object().template get<engine::Image>()->setAvailable(yes);
}

// The sign beside something that is needed: there is enough of it, or not.
inline void setCheck(engine::Image& sign, bool yes) { sign.setSprite(yes ? "button-ok" : "button-no"); }

// The ground of the chosen one of several entries, or of the player's own.
inline void setChosen(engine::Image& ground, bool yes) {
  ground.setTint(yes ? engine::colourNamed("chosen") : engine::Colour{});
}

}  // namespace game
