#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Notices that lead a new player through the city: one at a time, each until it is finished, and never again.
// They are called n1, n2, ... n39, some with a letter behind the number. The scene files define them, and
// which deeds of the player end and begin them. So other modules only report a deed, and don't have to
// know the notices:
//
//   i->guide->did("train");
class Guide : public GameModule {
 public:
  void begin();              // once the city is loaded: starts the game, or a new player's tutorial
  void finishTutorial();     // starts normal play, and the links that pause during the tutorial
  bool isIntroOver() const;  // the farewell, notice n24, is finished, or the first day is over

  struct Deed {
    std::vector<std::string> ends = {};
    std::string begins = {};
    std::string task = {};  // the task that this deed completes
    bool waits = false;     // `begins` has to wait until nothing else is on show
  };
  void addDeed(std::string_view name, Deed deed) { deeds_.insert_or_assign(std::string(name), deed); }
  void did(std::string_view deed);  // a deed that no notice is about changes nothing

  void startNotice(std::string_view notice);   // not before the tutorial is over; most only on the first day
  void finishNotice(std::string_view notice);  // also one that never began
  void finishAndStartNotice(std::string_view finished, std::string_view next);
  void finishActiveNotice();

  bool startWaiting();  // starts the notice that has to wait; false when there is none

  // The player asks what to do next: starts the lesson of their open task, even if they have seen it before.
  void openGuideDetails();
  std::string openLesson() const;  // the task it teaches; "barrack" before the first task

  const std::string& active() const { return active_; }  // empty for none
  int changes() const { return changes_; }               // how often a notice began or ended
  bool isFinished(std::string_view notice) const;

 private:
  bool isFirstDay() const;
  XSONObject mark(std::string_view notice);
  void goOn(std::string_view notice, std::pair<int, int> lesson);
  void show(std::string_view notice);
  void teach(std::string_view task);
  void resumeNotices();
  void finishFirstConstructions();
  bool isPalaceGrowing() const;

  std::map<std::string, Deed, std::less<>> deeds_;
  std::string active_, waitingNotice_;
  int changes_ = 0;
  std::pair<int, int> lesson_;  // first and last notice of the current lesson; 0, 0 for none
};

}  // namespace game
