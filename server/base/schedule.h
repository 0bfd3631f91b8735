#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "engine/clock.h"
#include "server/base/store.h"

namespace game::server {

// Everything that is yet to happen in the world, in the order of its time: arrivals, battles, elections.
// However far the clock jumps, each event sees the time at which it was due.
class Schedule {
 public:
  using Event = std::function<void()>;

  Schedule(const engine::Clock& clock, Store& store);

  int64_t now() const { return happening_ ? happening_ : clock_.now(); }

  void at(int64_t time, Event event) { events_.emplace(time, std::move(event)); }
  void in(int64_t milliseconds, Event event) { at(now() + milliseconds, std::move(event)); }

  // A round of the world, the first after one period. The disk knows by its name when it comes next: a server
  // that runs for minutes a day has its rounds, too. Those that it missed come as one, when it starts.
  void every(const std::string& name, int64_t milliseconds, const Event& event);

  void runDue();

 private:
  void expect(const std::string& name, int64_t time, int64_t milliseconds, const Event& event);

  const engine::Clock& clock_;
  XSONObject rounds_;  // {name: its next time}
  std::multimap<int64_t, Event> events_;
  int64_t happening_ = 0;
};

}  // namespace game::server
