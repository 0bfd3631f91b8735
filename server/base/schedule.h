#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "engine/clock.h"
#include "server/base/store.h"

namespace game::server {

// The future events of the world (arrivals, battles, elections) in the order of their time. However far the
// clock jumps, `now()` is the due time of an event while that event runs.
class Schedule {
 public:
  using Event = std::function<void()>;

  Schedule(const engine::Clock& clock, Store& store);

  int64_t now() const { return eventTime_ ? eventTime_ : clock_.now(); }

  void at(int64_t time, Event event) { events_.emplace(time, std::move(event)); }
  void in(int64_t milliseconds, Event event) { at(now() + milliseconds, std::move(event)); }

  // Calls `event` every `milliseconds`, for the first time after one period. The next time is saved under
  // `name`, so that long periods pass although the server runs for minutes a day. Calls missed while it was
  // off are made up by a single one at its start.
  void every(const std::string& name, int64_t milliseconds, const Event& event);

  void runDue();

 private:
  void expect(const std::string& name, int64_t time, int64_t milliseconds, const Event& event);

  const engine::Clock& clock_;
  XSONObject rounds_;  // {name: its next time}
  std::multimap<int64_t, Event> events_;
  int64_t eventTime_ = 0;
};

}  // namespace game::server
