#include "ui/wait.h"

#include <algorithm>

#include "data/lng_manager.h"
#include "engine/clock.h"
#include "engine/pointer.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "ui/view.h"

namespace game {

bool Wait::send(std::string_view name, const BSONObject& parameter, Refused refused) {
  until(name);
  return i->r->queue(name, parameter, std::move(refused));
}

void Wait::stop() {
  begun_ = false;
  longest_ = maxWaitTime;
  commands_.clear();
}

bool Wait::isWaiting() const {
  return begun_ || u->view->isChanging() ||
         std::ranges::any_of(commands_, [this](const auto& name) { return i->r->isAwaited(name); });
}

bool Wait::isFor(std::string_view command) const {
  return std::ranges::find(commands_, command) != commands_.end();
}

void Wait::frame() {
  std::erase_if(commands_, [this](const auto& name) { return !i->r->isAwaited(name); });
  const bool waits = isWaiting();
  if (std::exchange(hasWaited_, waits) && !waits) engine::forgetTap();
  if (!waits) return;
  engine::gameClock().hurry();
  if (i->r->busySeconds() > longest_) i->r->commandFailed();
}

std::string Wait::getQuote() const {
  constexpr int quotes = 86;
  return text("Quote" + std::to_string(engine::chance().whole(1, quotes + 1)));
}

}  // namespace game
