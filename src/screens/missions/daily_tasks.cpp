#include "data/database.h"
#include "data/times.h"
#include "data/typed_text.h"
#include "engine/animation.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/tasks.h"
#include "ui/amount.h"
#include "ui/cover.h"
#include "ui/marks.h"
#include "ui/rows.h"
#include "ui/text_bar.h"

namespace game {
namespace {

// A task of the day with its chest.
class CtlDailyTaskItem : public GameComponent {
 public:
  SCENE(Text, taskContent);
  SCENE(Image, chest, vipIcon);
  SCENE(TextBar, process);
  SCENE(Cover, lockCover);
  ACTIONS(claimRewards);

  void fill(const Tasks::DailyTask& task);
  void claimRewards() { i->tasks->claimDailyTask(id_); }

 private:
  void showLock(const Tasks::DailyTask& task);
  std::string id_;
};
COMPONENT(CtlDailyTaskItem);

void CtlDailyTaskItem::fill(const Tasks::DailyTask& task) {
  id_ = task.id;
  taskContent->setText(text(id_ + "Daily", {getLightGreenText(std::to_string(task.target))}));
  chest->setSprite(task.rewarded ? "chestOpen" : "chest");
  chest->setAvailable(task.rewarded || task.isReady());
  chest->get<engine::Animation>()->play(task.isReady() ? "ready" : "closed");
  process->set(task.target > 0 ? double(task.current) / double(task.target) : 1,
               std::to_string(task.current) + "/" + std::to_string(task.target));
  vipIcon->show(task.isVIP);
  showLock(task);
}

void CtlDailyTaskItem::showLock(const Tasks::DailyTask& task) {
  using enum Tasks::DailyTask::Lock;
  switch (task.lock) {
    case none:
      return lockCover->lift();
    case vip:
      return lockCover->lock(text("VIPLv", {std::to_string(task.neededLv)}));
    case palace:
      return lockCover->waitForPalace(task.neededLv);
    case brotherhood:
      return lockCover->lock(text("BtnBrotherhood"));
  }
}

// The page with all tasks of the day, and the reward for the day itself.
class CtlDailyTaskUI : public GameComponent {
 public:
  SCENE(Text, nextDay);
  SCENE(Image, rewardChest);
  SCENE(Amount, exp, timeSand, gem);
  SCENE(Button, claimDaily);
  SCENE(Object, dailyTasks);
  ACTIONS(getDailyRewards);

  void eachFrame() override;
  void getDailyRewards() { i->tasks->getDailyRewards(); }
};
COMPONENT(CtlDailyTaskUI);

void CtlDailyTaskUI::eachFrame() {
  nextDay->setText(getCountdownText(i->tasks->getDailyCountdown()));
  const auto reward = i->tasks->getQuestInfo("task13");
  exp->set(reward["expGained"].n());
  timeSand->set(reward["timeSand"].n());
  gem->set(reward["gem"].n());
  const bool isReady = i->tasks->isDailyRewardReady();
  rewardChest->setSprite(isReady ? "vipChest" : "vipChestOpen");
  rewardChest->get<engine::Animation>()->play(isReady ? "ready" : "closed");
  setUsable(*claimDaily, isReady);
  showRows<CtlDailyTaskItem>(dailyTasks, "DailyTaskItem", i->tasks->dailyTasks());
}

}  // namespace
}  // namespace game
