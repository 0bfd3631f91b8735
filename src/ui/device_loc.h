#pragma once

#include "engine/component.h"
#include "engine/routine.h"

namespace game {

// Reads once where the device is and writes it to the log.
class DeviceLoc : public engine::Component {
 public:
  engine::Routine getLocation();
};

}  // namespace game
