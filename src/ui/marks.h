#pragma once

#include "engine/image.h"
#include "engine/scene.h"

namespace game {

// Makes a button, slider or field usable, or unusable and grey.
void setUsable(auto& control, bool yes) {
  control.setUsable(yes);
  control.object().template get<engine::Image>()->setAvailable(yes);
}

// Shows beside a requirement whether it is met.
inline void setCheck(engine::Image& sign, bool yes) { sign.setSprite(yes ? "button-ok" : "button-no"); }

// Highlights the background of the chosen entry of a list, or of the player's own.
inline void setChosen(engine::Image& ground, bool yes) {
  ground.setTint(yes ? engine::colourNamed("chosen") : engine::Colour{});
}

}  // namespace game
