#include "rules/server_clock.h"

#include <algorithm>

#include "data/database.h"
#include "data/durations.h"
#include "data/numbers.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/settings.h"
#include "net/remote_database_x.h"
#include "rules/production.h"

namespace game {

void ServerClock::set(int64_t serverTime) {
  serverTime = std::max(serverTime, wokeAt_);
  constexpr int64_t tolerated = 5 * secondMs;
  constexpr int most = 14;
  const bool ahead = i->d->serverTime - serverTime > tolerated;
  errorTimes_ = ahead ? errorTimes_ + 1 : 0;
  if (errorTimes_ > most && engine::settings().number("checkTime", 1) != 0) i->r->stop("TimeLagError");
  // The machine has slept, while the city went on producing. `update` notes that production is paid up to the
  // sleep, and `collectOfflineProduction` pays the rest.
  const bool slept = i->phase == Phase::playing && serverTime - i->d->serverTime > minuteMs;
  if (slept) i->production->update();
  i->d->serverTime = serverTime;
  i->d->db["playerInfo"]["serverTime"].SetNumber(serverTime);
  if (slept)
    engine::guarded("what the city made meanwhile", [&] { i->production->collectOfflineProduction(); });
}

void ServerClock::frame() {
  // After a sleep the time is set at once, as the player may act before the next heartbeat. An answer since
  // the last frame may have set it already.
  if (const auto slept = engine::gameClock().slept(); slept > 0) {
    wokeAt_ = lastFrame_ + truncated(slept * 1000);
    set(i->d->serverTime);
  }
  const auto milliseconds = truncated(engine::gameClock().realFrameTime() * 1000);
  i->d->serverTime += milliseconds;
  i->d->db["playerInfo"]["serverTime"].IncNumber(milliseconds);
  lastFrame_ = i->d->serverTime;
}

}  // namespace game
