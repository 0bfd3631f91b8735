#include "server/base/schedule.h"

#include <algorithm>

#include "engine/log.h"

namespace game::server {
namespace {

constexpr const char* file = "rounds.json";

}  // namespace

Schedule::Schedule(const engine::Clock& clock, Store& store) : clock_(clock), rounds_(store.read(file)) {
  if (!rounds_.exists()) rounds_ = XSONObject::obj();
  store.put(file, rounds_);
}

void Schedule::every(const std::string& name, int64_t milliseconds, const Event& event) {
  const auto latest = now() + milliseconds;  // a saved time may come from a version with a longer period
  expect(name, std::clamp(rounds_[name].n(latest), now(), latest), milliseconds, event);
}

void Schedule::expect(const std::string& name, int64_t time, int64_t milliseconds, const Event& event) {
  rounds_.SetField(name, time);
  at(time, [this, name, milliseconds, event] {
    expect(name, now() + milliseconds, milliseconds, event);  // before the event, as that may throw
    event();
  });
}

void Schedule::runDue() {
  const auto until = clock_.now();
  while (!events_.empty() && events_.begin()->first <= until) {
    const auto due = events_.extract(events_.begin());
    eventTime_ = due.key();
    try {
      due.mapped()();
    } catch (const std::exception& fault) {
      engine::log().error(std::string("server, at a due event: ") + fault.what());
    }
  }
  eventTime_ = 0;
}

}  // namespace game::server
