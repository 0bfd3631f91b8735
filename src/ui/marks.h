#pragma once

#include "engine/image.h"

namespace game {

// A button, slider or field that cannot be used now is grey.
void setUsable(auto& control, bool yes) {
  control.setUsable(yes);
  control.object().template get<engine::Image>()->setAvailable(yes);
}

// The sign beside something that is needed: there is enough of it, or not.
inline void setCheck(engine::Image& sign, bool yes) { sign.setSprite(yes ? "button-ok" : "button-no"); }

}  // namespace game
