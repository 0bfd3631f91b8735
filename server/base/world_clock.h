#pragma once

#include "engine/clock.h"
#include "engine/files.h"

namespace game::server {

// The world's time. A restart never sets it back, as clients ignore data that seems older than what they
// have.
class WorldClock : public engine::Clock {
 public:
  WorldClock(const std::filesystem::path& state, double rate);
  ~WorldClock();

  void keep();  // to be called often: saves a time slightly in the future, in case the server is killed

 private:
  const engine::Files files_;
  const int64_t ahead_;
  int64_t savedTime_ = 0;
};

}  // namespace game::server
