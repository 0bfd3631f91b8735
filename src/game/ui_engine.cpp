#include "game/hubs.h"

namespace game {

COMPONENT(UIEngine);

UIEngine::UIEngine() { hubs().u = this; }
UIEngine::~UIEngine() {
  if (hubs().u == this) hubs().u = nullptr;
}

}  // namespace game
