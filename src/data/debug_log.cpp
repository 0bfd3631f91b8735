#include "data/debug_log.h"

#include "engine/log.h"

namespace game {

void xDebug::logException(const std::exception& error) {
  if (allowLog) write(true, std::string(error.what()) + "\n" + engine::thrownStackText());
}

void xDebug::write(bool error, std::string_view text) {
  if (error)
    engine::log().error(text);
  else
    engine::log().info(text);
}

}  // namespace game
