#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "data/xson_object.h"
#include "engine/clock.h"

namespace game::server {

// Everything that is yet to happen in the world, in the order of its time: arrivals, battles, elections.
// However far the clock jumps, each event sees the time at which it was due.
class Schedule {
 public:
  using Event = std::function<void()>;

  explicit Schedule(const engine::Clock& clock) : clock_(clock) {}

  int64_t now() const { return happening_ ? happening_ : clock_.now(); }

  void at(int64_t time, Event event) { events_.emplace(time, std::move(event)); }
  void in(int64_t milliseconds, Event event) { at(now() + milliseconds, std::move(event)); }

  // The first time comes after one period.
  void every(int64_t milliseconds, Event event);
  // The same with a name, by which its next time outlives a restart: what fell due meanwhile happens once.
  void every(const std::string& name, int64_t milliseconds, Event event);
  void keepIn(const XSONObject& rounds, std::function<void()> changed);

  void runDue();

 private:
  const engine::Clock& clock_;
  std::multimap<int64_t, Event> events_;
  int64_t happening_ = 0;
  XSONObject rounds_ = XSONObject::obj();  // {name: its next time}
  std::function<void()> changed_ = [] {};
};

}  // namespace game::server
