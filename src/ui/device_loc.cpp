#include "ui/device_loc.h"

#include <iomanip>
#include <sstream>

#include "engine/log.h"
#include "engine/services.h"

namespace game {

COMPONENT(DeviceLoc);

engine::Routine DeviceLoc::getLocation() {
  using State = engine::Location::State;
  constexpr double accuracy = 10, distance = 10;  // metres
  auto& location = *engine::services().location;
  if (!location.allowed()) co_return;
  location.start(accuracy, distance);
  int waits = 20;
  for (; waits > 0 && location.state() == State::starting; --waits) co_await engine::seconds(1);
  if (waits == 0) {
    engine::log().info("Timed out");
  } else if (location.state() == State::failed) {
    engine::log().info("Unable to determine device location");
  } else {
    const auto [latitude, longitude, altitude, error, time] = location.reading();
    std::ostringstream text;
    text << std::setprecision(7) << "Location: " << latitude << ' ' << longitude << ' ' << altitude << ' '
         << error << ' ' << std::setprecision(15) << time;
    engine::log().info(text.str());
    location.stop();
  }
}

}  // namespace game
