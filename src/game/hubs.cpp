#include "game/hubs.h"

#include <stdexcept>

#include "data/lng_manager.h"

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

HubUser::HubUser() : i(there(hubs().i)), u(there(hubs().u)) {}

std::string HubUser::text(std::string_view key) const { return i->lng->getLocalizedText(key); }
std::string HubUser::text(std::string_view key, std::initializer_list<std::string> values) const {
  return i->lng->getLocalizedText(key, values);
}
bool HubUser::hasText(std::string_view key) const { return i->lng->hasText(key); }

}  // namespace game
