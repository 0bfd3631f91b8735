#include "game/hubs.h"

namespace game {

COMPONENT(DataEngine);

DataEngine::DataEngine() { hubs().i = this; }
DataEngine::~DataEngine() {
  if (hubs().i == this) hubs().i = nullptr;
}

}  // namespace game
