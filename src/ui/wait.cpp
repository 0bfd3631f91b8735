#include "ui/wait.h"

#include "data/lng_manager.h"
#include "engine/random.h"
#include "net/remote_database_x.h"

namespace game {

void Wait::frame() {
  if (waiting && i->r->busySeconds() > maxWaitTime) i->r->commandFailed();
}

std::string Wait::getQuote() const {
  constexpr int quotes = 86;
  return i->lng->getLocalizedText("Quote" + std::to_string(chance().whole(1, quotes + 1)));
}

}  // namespace game
