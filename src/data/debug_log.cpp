#include "data/debug_log.h"

#include "data/numbers.h"
#include "engine/log.h"

namespace game {

void xDebug::logException(const std::exception& error) {
  if (allowLog) write(true, std::string(error.what()) + "\n" + engine::thrownStackText());
}

void xDebug::startTimeTrace() { traced_ = std::chrono::steady_clock::now(); }

void xDebug::timeTrace(std::string_view step) {
  const auto now = std::chrono::steady_clock::now();
  const std::chrono::duration<double, std::milli> took = now - traced_;
  if (allowDebug)
    write(false, "time: " + std::string(step) + " took " + std::to_string(rounded(took.count())) + " ms");
  traced_ = now;
}

void xDebug::write(bool error, std::string_view text) {
  if (error)
    engine::log().error(text);
  else
    engine::log().info(text);
}

}  // namespace game
