#include "server/schedule.h"

#include "engine/log.h"

namespace game::server {

void Schedule::every(int64_t milliseconds, Event event) {
  in(milliseconds, [this, milliseconds, event = std::move(event)] {
    every(milliseconds, event);  // first, as the event may throw
    event();
  });
}

void Schedule::keepIn(const XSONObject& rounds, std::function<void()> changed) {
  rounds_ = rounds;
  changed_ = std::move(changed);
}

void Schedule::every(const std::string& name, int64_t milliseconds, Event event) {
  if (!rounds_.HasField(name)) rounds_.SetField(name, now() + milliseconds);
  at(std::min(rounds_[name].n(), now() + milliseconds), [this, name, milliseconds, event = std::move(event)] {
    rounds_.SetField(name, now() + milliseconds);
    changed_();
    every(name, milliseconds, event);  // first, as the event may throw
    event();
  });
}

void Schedule::runDue() {
  const auto until = clock_.now();
  while (!events_.empty() && events_.begin()->first <= until) {
    const auto due = events_.extract(events_.begin());
    happening_ = due.key();
    try {
      due.mapped()();
    } catch (const std::exception& fault) {
      engine::log().error(std::string("server, at a due event: ") + fault.what());
    }
  }
  happening_ = 0;
}

}  // namespace game::server
