#include "rules/tasks.h"

#include <algorithm>
#include <map>

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "engine/log.h"
#include "engine/random.h"
#include "rules/brotherhood.h"
#include "rules/guide.h"
#include "rules/resources.h"
#include "rules/rewards.h"
#include "rules/sync.h"
#include "rules/vip.h"
#include "ui/badges.h"

namespace game {
namespace {

constexpr int lessons = 12, dailyTaskCount = 19;
constexpr std::string_view dailyReward = "task13";

std::string taskNamed(int number) { return "task" + std::to_string(number); }

bool isAssigned(const XSONObject& task) { return task["assigned"].n() == 1; }
bool isDone(const XSONObject& task) { return task["done"].n() == 1; }
bool isRewarded(const XSONObject& task) { return task["rewarded"].n() != 0; }
bool isClaimable(const XSONObject& task) { return isAssigned(task) && isDone(task) && !isRewarded(task); }

}  // namespace

XSONObject Tasks::getQuest(std::string_view id) const { return i->d->db["tasks"][id]; }
XSONObject Tasks::getQuestInfo(std::string_view id) const { return i->d->db["Tasks"][id]; }

bool Tasks::isQuestFinished(std::string_view id) const {
  const auto task = getQuest(id);
  return task.exists() && isDone(task);
}

// The server may leave the id of its database record among the tasks.
void Tasks::begin() {
  for (const char* list : {"tasks", "Tasks"}) i->d->db[list].RemoveField("_id");
  checkTasks();
}

void Tasks::tick() {
  constexpr int64_t period = 30 * secondMs;
  if (i->d->serverTime < nextCheck_) return;
  nextCheck_ = i->d->serverTime + period;
  checkTasks();
}

void Tasks::checkTasks() {
  checkGuideTasks();
  eachQuest([this](const auto& id, const auto& row) { checkQuest(id, row); });
}

void Tasks::checkTaskKeys() const {
  eachQuest([this](const auto& id, const auto& row) {
    for (const auto& fault : rules_.faults(row)) engine::log().error("tasks: of " + id + ", " + fault);
  });
}

// A faulty row stops only its own task.
void Tasks::eachQuest(const std::function<void(const std::string&, const XSONObject&)>& call) const {
  const auto table = i->d->db["Tasks"];
  const int filler = table.Count() - 1;  // the last row is no task
  for (int k = 0; k < filler; ++k) {
    const auto id = table.keyAt(k);
    if (id.starts_with("task")) engine::guarded(id, [&] { call(id, table[id]); });
  }
}

void Tasks::checkQuest(const std::string& id, const XSONObject& row) {
  const auto task = getQuest(id);
  if (!isAssigned(task)) {
    if (!rules_.isDue(row)) return;
    set(id, "assigned");
    if (row["category"].str() != "council") i->analysis->analysisEvent("TaskAssign" + id, "Assign", id, 1);
  } else if (!isDone(task) && rules_.isReached(row)) {
    set(id, "done");
    i->analysis->analysisEvent("TaskFinish" + id, "Finish", id, 1);
  }
}

void Tasks::checkGuideTasks() {
  for (int number = 1; number <= lessons; ++number)
    engine::guarded("guide task", [&] { checkGuideTask(number); });
}

// Both are needed: the player may have pressed the last task's button long before the task was given.
bool Tasks::isGuideOver() const {
  const auto last = getQuest(taskNamed(lessons));
  return last.exists() && isAssigned(last) && isDone(last);
}

void Tasks::checkGuideTask(int number) {
  const auto id = taskNamed(number);
  const auto row = getQuestInfo(id), task = getQuest(id);
  if (row["category"].str() != "guide") return;
  const auto mayBegin = [&] {
    if (number == 1)
      return i->d->db["buildings"]["palaceLv"].n() > 0 &&
             i->d->db["playerInfo"]["notice"]["n3Finished"].b(false);
    const auto before = getQuest(taskNamed(number - 1));
    return isAssigned(before) && isDone(before);
  };
  if (!isAssigned(task) && mayBegin()) set(id, "assigned");
  if (isAssigned(task) && !isDone(task) && rules_.isGuideTaskDone(row)) set(id, "done");
}

// A task can be done before it is given, when its button was pressed early. It can be claimed once both have
// happened.
void Tasks::set(std::string_view id, std::string_view step) {
  auto task = getQuest(id);
  task.SetField(step, 1);
  i->sync->setTask(id);
  if (isClaimable(task)) u->badges->newTaskDone = true;
}

// A day of the game doesn't begin at midnight, but at the first check 23 hours after the last day began.
void Tasks::checkDailyReset() {
  if (getDailyCountdown() > 0) return;
  i->d->db["playerInfo"].SetField("dailyNoticeUntil", i->d->serverTime + gameDayMs);
  for (int number = 1; number <= dailyTaskCount; ++number)
    i->d->db["playerInfo"]["dailyTask"].SetField(taskNamed(number),
                                                 XSONObject::obj({{"current", 0}, {"rewarded", false}}));
  i->sync->setDailyTaskData();
  set(dailyReward, "assigned");
  i->vip->incVIPPoints(1);
}

int64_t Tasks::getDailyCountdown() const {
  return i->d->timeLeft(i->d->db["playerInfo"], "dailyNoticeUntil", gameDayMs);
}

void Tasks::finish(std::string_view id) {
  const auto task = getQuest(id);
  if (!task.exists()) return engine::reportFault("a finished task", std::string(id) + " is none");
  if (isDone(task)) return;
  set(id, "done");
  needUpdate();
}

void Tasks::finishAll(std::string_view category) {
  for (const auto& [id, row] : i->d->db["Tasks"])
    if (row["category"].str("") == category && isAssigned(getQuest(id))) finish(id);
}

bool Tasks::claim(std::string_view id) {
  auto task = getQuest(id);
  if (!isClaimable(task)) return false;
  const auto row = getQuestInfo(id);
  const auto exp = row["expGained"].n(), gem = row["gem"].n(), timeSand = row["timeSand"].n();
  task.SetField("rewarded", 1);
  i->sync->setTask(id);
  i->resources->incExp(exp);
  i->resources->incGem(gem);
  i->resources->award("timeSand", timeSand);
  i->d->syncLocalDB();
  i->guide->did("claimQuest");
  u->say("RewardsClaimed", Tone::good);

  constexpr int64_t notable = 10;
  const std::string name(id);
  i->analysis->analysisEvent("TaskRewarded" + name, "Rewarded", name, 1);
  if (gem >= notable) i->analysis->analysisEvent("GemFromTask", "0", name, gem);
  needUpdate();
  return true;
}

void Tasks::getAllRewards() {
  for (const auto& id : quests()) claim(id);
  checkTasks();
}

// Tasks that the player was given and not paid for yet, sorted by number. Skips those that the table no
// longer has.
std::vector<std::string> Tasks::unpaid() const {
  std::vector<std::string> ids;
  for (const auto& [id, task] : i->d->db["tasks"])
    if (getQuestInfo(id).exists() && isAssigned(task) && !isRewarded(task)) ids.push_back(id);
  std::ranges::sort(ids, {}, [](const auto& id) { return std::pair(id.size(), std::string_view(id)); });
  return ids;
}

std::vector<std::string> Tasks::quests() const {
  const auto most = [](const std::string& category) { return category.ends_with("crolls") ? 1 : 2; };
  std::vector<std::string> done, open;
  std::map<std::string, int> listed;
  for (const auto& id : unpaid()) {
    if (id == dailyReward) continue;
    if (isQuestFinished(id)) {
      done.push_back(id);
      continue;
    }
    const auto category = getQuestInfo(id)["category"].str();
    if (listed[category]++ < most(category)) open.push_back(id);
  }
  done.insert(done.end(), open.begin(), open.end());
  return done;
}

std::string Tasks::getAvaiableQuestsNotice() const {
  std::map<std::string, std::string> open;  // the first of each category
  for (const auto& id : unpaid())
    if (!isQuestFinished(id)) open.emplace(getQuestInfo(id)["category"].str(), id);
  if (open.empty()) return "";
  return std::next(open.begin(), engine::chance().whole(0, int64_t(open.size())))->second;
}

std::string Tasks::getAvaiableGuideTask() const {
  if (!isGuideOver())
    for (int number = 1; number <= lessons; ++number)
      if (const auto task = getQuest(taskNamed(number)); task.exists() && isAssigned(task) && !isDone(task))
        return taskNamed(number);
  return std::string(dailyReward);
}

bool Tasks::isDailyRewardReady() const { return isAssigned(getQuest(dailyReward)); }

void Tasks::getDailyRewards() {
  if (!isDailyRewardReady()) return;
  const auto row = getQuestInfo(dailyReward);
  const auto exp = row["expGained"].n(), timeSand = row["timeSand"].n(), gem = row["gem"].n();
  getQuest(dailyReward).SetField("assigned", 0);
  i->sync->setTask(dailyReward);
  i->resources->incExp(exp);
  i->resources->award("timeSand", timeSand);
  i->resources->incGem(gem);
  i->vip->incVIPPoints(1);
  i->d->syncLocalDB();
  u->toast(text("DailyRewardHint", {std::to_string(exp), std::to_string(timeSand), std::to_string(gem)}),
           Tone::good);
  for (const auto& [event, amount] :
       {std::pair("DailyRewardGem", gem), {"DailyRewardExp", exp}, {"DailyRewardTimesand", timeSand}})
    i->analysis->analysisEvent(event, "", "", amount);
}

XSONObject Tasks::dailyCounter(std::string_view id) {
  auto dailyTask = i->d->db["playerInfo"]["dailyTask"];
  dailyTask.AddField(id, XSONObject::obj({{"current", 0}, {"rewarded", false}}));
  return dailyTask[id]["current"];
}

void Tasks::incDailyTaskNumber(std::string_view id, int64_t inc) {
  dailyCounter(id).IncNumber(inc);
  i->sync->setDailyTaskData();
}

void Tasks::setDailyTaskNumber(std::string_view id, int64_t nr) {
  if (auto current = dailyCounter(id); current.n() != nr) {
    current.SetNumber(nr);
    i->sync->setDailyTaskData();
  }
}

std::vector<Tasks::DailyTask> Tasks::dailyTasks() const {
  std::vector<DailyTask> offered;
  for (const auto& [id, progress] : i->d->db["playerInfo"]["dailyTask"])
    engine::guarded(id, [&, id = id, progress = progress] {
      const auto rule = i->d->db["gameSettings"]["dailyTask"][id];
      DailyTask task{.id = id,
                     .current = progress["current"].n(),
                     .target = rule["target"].n(),
                     .rewarded = progress["rewarded"].b()};
      if (lock(task, rule)) offered.push_back(task);
    });
  return offered;
}

// Sets why a task is locked. False when it isn't offered to the player at all.
bool Tasks::lock(DailyTask& task, const XSONObject& rule) const {
  using enum DailyTask::Lock;
  const auto locked = [&](DailyTask::Lock by, int64_t level = 0) {
    task.lock = by;
    task.neededLv = level;
    return true;
  };
  if (const auto level = rule["unlockVIP"]; level.exists()) {
    task.isVIP = true;
    const auto missing = level.n() - i->vip->getVIPLevel();
    if (missing > 1) return false;
    if (missing == 1) return locked(vip, level.n());
  }
  const auto& unlock = rule["unlock"].str();
  const bool isMember = i->brotherhood->isPlayerInBrotherhood();
  if (unlock == "any") return true;
  if (unlock == "nobro") return !isMember;
  if (unlock == "inbro") return isMember || locked(brotherhood);
  const auto level = i->d->db["gameSettings"]["pvpControl"][unlock].n();  // throws for an unknown rule
  return i->d->db["buildings"]["palaceLv"].n() >= level || locked(palace, level);
}

bool Tasks::claimDailyTask(std::string_view id) {
  const auto offered = dailyTasks();
  const auto task = std::ranges::find(offered, id, &DailyTask::id);
  if (task == offered.end() || !task->isReady()) return false;
  const auto kingship = i->d->db["gameSettings"]["pvpControl"]["kingshipUnlockPalaceLv"].n();
  const bool isKing = i->d->db["buildings"]["palaceLv"].n() >= kingship;
  const auto prizes = isKing ? i->rewards->getChestContent() : i->rewards->getScrollItems();
  i->d->db["playerInfo"]["dailyTask"][id].SetField("rewarded", true);
  i->sync->setDailyTaskData();
  i->rewards->claimRewards(prizes);
  i->d->syncLocalDB();
  return true;
}

}  // namespace game
