#pragma once

#include "engine/clock.h"
#include "engine/files.h"

namespace game::server {

// The world's time. A restart never sets it back: clients hold what they were told, and drop what seems to be
// older.
class WorldClock : public engine::Clock {
 public:
  WorldClock(const std::filesystem::path& state, double rate);
  ~WorldClock();

  void keep();  // often: so the disk knows a time that is still to come, should the server be killed

 private:
  const engine::Files files_;
  const int64_t ahead_;
  int64_t kept_ = 0;
};

}  // namespace game::server
