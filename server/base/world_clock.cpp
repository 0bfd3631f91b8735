#include "server/base/world_clock.h"

#include <charconv>

#include "data/durations.h"
#include "engine/log.h"

namespace game::server {
namespace {

constexpr const char* file = "time.txt";
constexpr int64_t farthestAhead = 100 * 365 * dayMs;  // a saved time beyond this is damage, not a fast clock

}  // namespace

WorldClock::WorldClock(const std::filesystem::path& state, double rate)
    : files_(state), ahead_(int64_t(60'000 * std::max(1.0, rate))) {
  const auto text = files_.read(file).value_or("0");
  int64_t last = -1;
  std::from_chars(text.data(), text.data() + text.size(), last);
  if (last < 0 || last > now() + farthestAhead)
    engine::log().error("server: time.txt is damaged; the world's time is that of this machine");
  else if (last > now())
    advance(last - now());
  setRate(rate);
  keep();
}

WorldClock::~WorldClock() {
  try {
    files_.write(file, std::to_string(now()));
  } catch (const std::exception& fault) {
    engine::log().error(std::string("server: the time cannot be kept: ") + fault.what());
  }
}

void WorldClock::keep() {
  if (now() + ahead_ / 2 < savedTime_) return;
  const auto ahead = now() + ahead_;
  files_.write(file, std::to_string(ahead));
  savedTime_ = ahead;
}

}  // namespace game::server
