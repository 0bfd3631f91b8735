#pragma once

#include <cstdint>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// How far the player has come with the tasks of the day.
class Tasks : public GameModule {
 public:
  void incDailyTaskNumber(std::string_view taskID, int64_t inc);
  void setDailyTaskNumber(std::string_view taskID, int64_t nr);

 private:
  XSONObject counter(std::string_view taskID);
};

}  // namespace game
