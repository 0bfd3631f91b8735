#include "server/schedule.h"

#include "engine/log.h"

namespace game::server {

void Schedule::every(int64_t milliseconds, Event event) {
  in(milliseconds, [this, milliseconds, event = std::move(event)] {
    every(milliseconds, event);  // first, as the event may throw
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
