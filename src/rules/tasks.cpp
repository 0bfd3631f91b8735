#include "rules/tasks.h"

#include "data/database.h"
#include "rules/sync.h"

namespace game {

XSONObject Tasks::counter(std::string_view taskID) {
  auto dailyTask = i->d->db["playerInfo"]["dailyTask"];
  if (!dailyTask.HasField(taskID))
    dailyTask.SetField(taskID, XSONObject::obj({{"current", 0}, {"rewarded", false}}));
  return dailyTask[taskID]["current"];
}

void Tasks::incDailyTaskNumber(std::string_view taskID, int64_t inc) {
  counter(taskID).IncNumber(inc);
  i->sync->setDailyTaskData();
}

void Tasks::setDailyTaskNumber(std::string_view taskID, int64_t nr) {
  if (auto current = counter(taskID); current.n() != nr) {
    current.SetNumber(nr);
    i->sync->setDailyTaskData();
  }
}

}  // namespace game
