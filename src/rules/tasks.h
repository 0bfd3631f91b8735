#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "data/daily_tasks.h"
#include "data/xson_object.h"
#include "game/hubs.h"
#include "rules/quest_rules.h"

namespace game {

// The player's tasks and their rewards. The table "Tasks" lists them: 1 to 12 guide a new player, one after
// the other; 13 is the daily reward; all others are quests, which begin and end by what the player has
// reached. The daily tasks are separate: nineteen counters that other modules raise:
//
//   i->tasks->incDailyTaskNumber(daily::train, trained);
//   i->tasks->needUpdate();  // a building is ready: a quest may be done
class Tasks : public GameModule {
 public:
  // Call after something that may complete a quest: all quests are checked within some seconds, otherwise
  // twice a minute.
  void needUpdate() { nextCheck_ = 0; }
  void begin();  // once the player's data is complete
  void tick();
  void checkTasks();       // all of them, now
  void checkGuideTasks();  // only the guide's tasks, each frame for a new player
  void checkDailyReset();
  bool isGuideOver() const;
  void checkTaskKeys() const;  // for developers: logs quests that need something unknown

  // Completes a task that the player's data can't show, such as pressing a button.
  void finish(std::string_view id);
  void finishAll(std::string_view category);  // of those that the player was given

  // A quest is paid once. False when it is not done.
  bool claim(std::string_view id);
  void getAllRewards();

  // The quests to list: first completed ones, then some of each category.
  std::vector<std::string> quests() const;
  std::string getAvaiableQuestsNotice() const;  // one of the open ones, by chance; empty for none
  std::string getAvaiableGuideTask() const;     // "task13" when the guide is over
  bool isQuestFinished(std::string_view id) const;
  XSONObject getQuest(std::string_view id) const;      // the player's progress; no node for an unknown one
  XSONObject getQuestInfo(std::string_view id) const;  // its row of the table

  // The daily reward: once a day, without a task.
  bool isDailyRewardReady() const;
  void getDailyRewards();

  // The tasks of the day.
  void incDailyTaskNumber(std::string_view id, int64_t inc);
  void setDailyTaskNumber(std::string_view id, int64_t nr);
  struct DailyTask {
    enum class Lock : uint8_t { none, vip, palace, brotherhood };
    std::string id;
    int64_t current = 0, target = 0;
    bool rewarded = false;
    Lock lock = Lock::none;
    int64_t neededLv = 0;  // of what `lock` names
    bool isVIP = false;    // only for players with a VIP level
    bool isReady() const { return lock == Lock::none && !rewarded && current >= target; }
  };
  std::vector<DailyTask> dailyTasks() const;  // that are offered, also locked ones
  bool claimDailyTask(std::string_view id);   // opens its chest
  int64_t getDailyCountdown() const;          // milliseconds until all begin anew

 private:
  void eachQuest(const std::function<void(const std::string& id, const XSONObject& row)>& call) const;
  void checkQuest(const std::string& id, const XSONObject& row);
  void checkGuideTask(int number);
  void set(std::string_view id, std::string_view step);
  std::vector<std::string> unpaid() const;
  XSONObject dailyCounter(std::string_view id);
  bool lock(DailyTask& task, const XSONObject& rule) const;

  QuestRules rules_;
  int64_t nextCheck_ = 0;
};

}  // namespace game
