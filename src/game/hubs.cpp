#include "game/hubs.h"

#include <stdexcept>

namespace game {
namespace {

template <class Hub>
Hub* there(Hub* hub) {
  if (!hub) throw std::logic_error("the object with the hubs must stand first in the scene");
  return hub;
}

}  // namespace

Hubs& hubs() {
  static Hubs hubs;
  return hubs;
}

Rules::Rules() : i(there(hubs().i)), u(there(hubs().u)) {}
GameComponent::GameComponent() : i(there(hubs().i)), u(there(hubs().u)) {}

}  // namespace game
