#include "server/base/world_clock.h"

#include "data/xson_object.h"
#include "engine/log.h"

namespace game::server {
namespace {

constexpr const char* file = "time.txt";

}  // namespace

WorldClock::WorldClock(const std::filesystem::path& state, double rate)
    : files_(state), ahead_(int64_t(60'000 * std::max(1.0, rate))) {
  const auto last = XSONObject::Parse(files_.read(file).value_or("0"));
  if (last.IsNumber() && last.n() > now()) advance(last.n() - now());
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
  if (now() + ahead_ / 2 < kept_) return;
  const auto ahead = now() + ahead_;
  files_.write(file, std::to_string(ahead));
  kept_ = ahead;
}

}  // namespace game::server
