#include "rules/guide.h"

#include <algorithm>
#include <charconv>

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "engine/log.h"
#include "rules/buildings.h"
#include "rules/tasks.h"
#include "rules/units.h"

namespace game {
namespace {

constexpr int lastOfFirstDay = 33;

// 10 for "n10a"; 0 for a text without a number, which is no notice.
int numberOf(std::string_view notice) {
  const auto isLetter = [](char c) { return c == 'n' || (c >= 'a' && c <= 'g') || (c >= 'A' && c <= 'G'); };
  std::string digits(notice);
  std::erase_if(digits, isLetter);
  int number = 0;
  const auto* last = digits.data() + digits.size();
  if (std::from_chars(digits.data(), last, number).ptr == last && number > 0) return number;
  engine::log().error("guide: no notice is called " + std::string(notice));
  return 0;
}

// The notices that teach a task, by their numbers, and with which of them it begins.
struct Lesson {
  std::string_view task;
  int first, last, begin = first;
};
constexpr Lesson lessons[] = {{"barrack", 1, 4, 4}, {"task1", 6, 6},   {"task2", 7, 7},    {"task3", 8, 10},
                              {"task4", 11, 12},    {"task5", 13, 14}, {"task6", 15, 15},  {"task7", 16, 16},
                              {"task8", 17, 17},    {"task9", 18, 18}, {"task10", 19, 19}, {"task11", 20, 20},
                              {"task12", 21, 24}};

}  // namespace

// Whether the player has finished a notice. No node for an unknown one, and before the tutorial is over.
XSONObject Guide::mark(std::string_view notice) {
  auto playerInfo = i->d->db["playerInfo"];
  if (numberOf(notice) == 0 || !playerInfo["tutorialFinished"].b(false)) return {};
  const auto name = std::string(notice) + "Finished";
  playerInfo.AddField("notice", XSONObject::obj());
  playerInfo["notice"].AddField(name, false);
  return playerInfo["notice"][name];
}

// A player with a palace doesn't need the tutorial: they know it already, or closed the game in the middle of
// it.
void Guide::begin() {
  const auto db = i->d->db;
  db["playerInfo"].AddField("tutorialFinished", false);
  i->phase = db["playerInfo"]["tutorialFinished"].b() ? Phase::playing : Phase::tutorial;
  if (i->phase == Phase::tutorial && db["buildings"]["palaceNr"].n() > 0)
    finishTutorial();
  else if (i->phase == Phase::playing && isFirstDay())
    resumeNotices();
}

// After a restart on the first day: shows the way to the next lesson again, until the player has followed it.
void Guide::resumeNotices() {
  const auto notices = i->d->db["playerInfo"]["notice"];
  if (i->d->db["buildings"]["barrackNr"].n() == 0) {
    lesson_ = {1, 3};
    show("n1");
  } else if (notices["n5Finished"].exists()) {
    startNotice("n5");
  }
}

void Guide::finishTutorial() {
  i->d->db["playerInfo"].SetField("tutorialFinished", true);
  i->phase = Phase::playing;
  startNotice("n1");
  i->analysis->analysisEvent("tutorialFinished", "", "", 0);
}

bool Guide::isFirstDay() const { return i->d->serverTime - i->d->db["playerInfo"]["createTime"].n() < dayMs; }

bool Guide::isIntroOver() const {
  const auto playerInfo = i->d->db["playerInfo"];
  return playerInfo["tutorialFinished"].b(false) && (!isFirstDay() || isFinished("n24"));
}

bool Guide::isFinished(std::string_view notice) const {
  return i->d->db["playerInfo"]["notice"][std::string(notice) + "Finished"].b(false);
}

void Guide::startNotice(std::string_view notice) {
  if (numberOf(notice) <= lastOfFirstDay && !isFirstDay()) return;
  if (const auto finished = mark(notice); !finished.exists() || finished.b()) return;
  lesson_ = {};
  show(notice);
}

void Guide::show(std::string_view notice) {
  active_ = notice;
  ++changes_;
  i->analysis->analysisEvent("Notice" + active_, "Start", active_, 0);
}

void Guide::finishNotice(std::string_view notice) {
  const std::string name(notice);  // a copy: `notice` may refer to `active_`, which is cleared below
  auto finished = mark(name);
  if (!finished.exists()) return;
  if (active_ == name) {
    active_.clear();
    lesson_ = {};
    ++changes_;
  }
  if (finished.b()) return;
  finished.SetBool(true);
  i->analysis->analysisEvent("Notice" + name, "Finish", name, 0);
}

void Guide::finishAndStartNotice(std::string_view finished, std::string_view next) {
  if (finished.empty() || next.empty())
    return engine::log().error("guide: no notice to finish or to start: " + std::string(finished) + ", " +
                               std::string(next));
  const auto lesson = active_ == finished ? lesson_ : std::pair<int, int>();
  const std::string name(next);
  finishNotice(finished);
  goOn(name, lesson);
}

// Notices of the current lesson are shown even if the player has finished them before.
void Guide::goOn(std::string_view notice, std::pair<int, int> lesson) {
  const int number = numberOf(notice);
  if (number < lesson.first || number > lesson.second || number == 0) return startNotice(notice);
  lesson_ = lesson;
  show(notice);
}

void Guide::did(std::string_view name) {
  const auto found = deeds_.find(name);
  if (found == deeds_.end()) return;
  const auto& deed = found->second;
  if (!deed.task.empty()) i->tasks->finish(deed.task);
  const bool isAsked = std::ranges::find(deed.ends, active_) != deed.ends.end();
  const auto lesson = isAsked ? lesson_ : std::pair<int, int>();
  for (const auto& notice : deed.ends) finishNotice(notice);
  if (deed.waits)
    waitingNotice_ = deed.begins;
  else if (!deed.begins.empty())
    goOn(deed.begins, lesson);
}

void Guide::finishActiveNotice() {
  if (!active_.empty()) finishNotice(active_);
}

bool Guide::startWaiting() {
  const auto notice = std::exchange(waitingNotice_, {});
  if (!notice.empty()) startNotice(notice);
  return !notice.empty();
}

void Guide::openGuideDetails() {
  finishNotice("n5");
  if (active_ == "n6c") finishNotice("n6c");
  if (i->buildings->hasOpenPurchase()) {  // the building that was bought has to be placed first
    lesson_ = {3, 3};
    return show("n3");
  }
  i->tasks->checkGuideTasks();
  teach(openLesson());
}

// Tasks begin once the new player has placed a building.
std::string Guide::openLesson() const {
  const bool hasBarrack = i->d->db["buildings"]["barrackNr"].n() > 0;
  auto task = !hasBarrack && !isFinished("n3") ? "barrack" : i->tasks->getAvaiableGuideTask();
  if (task == "task3" && !i->units->hasOwnSoldiers()) task = "task2";  // first train somebody who can fight
  if (task == "task2" && !hasBarrack) task = "barrack";
  if (task == "task11" && isPalaceGrowing()) task = i->tasks->isQuestFinished("task12") ? "task13" : "task12";
  return task;
}

void Guide::teach(std::string_view task) {
  if (task == "task2" || task == "task11") {
    const bool isCampNew = i->d->db["playerInfo"]["maxPopulation"].n() == 0;
    finishFirstConstructions();
    if (isCampNew) {  // the camp is new: show what it is for
      lesson_ = {6, 7};
      return show("n6d");
    }
  }
  if (task == "task2" && i->units->getCurrentPopulation() >= i->units->getMaxPopulation()) {
    i->tasks->finish(task);  // the camp is full
    return teach("task3");
  }
  const auto* lesson = std::ranges::find(lessons, task, &Lesson::task);
  if (lesson == std::end(lessons)) return u->open("dailyTaskUI");
  lesson_ = {lesson->first, lesson->last};
  show("n" + std::to_string(lesson->begin));
}

// Completes first constructions at once, as the lesson needs these buildings, or free builders.
void Guide::finishFirstConstructions() {
  for (const auto& [id, record] : i->buildings->all())
    if (record["lv"].n() == 0) i->buildings->finishNow(id);
}

bool Guide::isPalaceGrowing() const {
  return std::ranges::any_of(i->buildings->all(), [](const auto& building) {
    return building.record["type"].str() == "Palace" && building.record["upgrading"].b();
  });
}

}  // namespace game
