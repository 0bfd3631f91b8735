#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Notices that lead a newcomer through the city: one at a time, each until it is finished, and never again.
// They are called n1, n2, ... n39, some with a letter behind the number, and stand in the scene files, with
// the deeds that end and begin them. So whatever happens in the game says so in a line, and knows none of
// them:
//
//   i->guide->did("train");
class Guide : public GameModule {
 public:
  void begin();               // the city is there: the game, or for a newcomer the tutorial first
  void finishTutorial();      // the links may speak from now on
  bool isIntroduced() const;  // the player has heard all of the first day, or it is over

  struct Deed {
    std::vector<std::string> ends = {};
    std::string begins = {};
    std::string task = {};  // that the player has done by it
    bool waits = false;     // what it begins waits until nothing else is on show
  };
  void addDeed(std::string_view name, Deed deed) { deeds_.insert_or_assign(std::string(name), deed); }
  void did(std::string_view deed);  // one that no notice is about changes nothing

  void startNotice(std::string_view notice);   // not before the tutorial is over; most only on the first day
  void finishNotice(std::string_view notice);  // also one that never began
  void finishAndStartNotice(std::string_view finished, std::string_view next);
  void finishActiveNotice();

  bool startWaiting();  // false when none waits

  // The player asks what to do next: the lesson of his open task begins, also one that he has had before.
  void openGuideDetails();
  std::string openLesson() const;  // of which task; "barrack" before the first of them

  const std::string& active() const { return active_; }  // empty for none
  int changes() const { return changes_; }               // how often one began or ended
  bool isFinished(std::string_view notice) const;

 private:
  bool isFirstDay() const;
  XSONObject mark(std::string_view notice);
  void goOn(std::string_view notice, std::pair<int, int> lesson);
  void show(std::string_view notice);
  void teach(std::string_view task);
  void takeUpAgain();
  void finishFirstConstructions();
  bool isPalaceGrowing() const;

  std::map<std::string, Deed, std::less<>> deeds_;
  std::string active_, later_;
  int changes_ = 0;
  std::pair<int, int> lesson_;  // the numbers of its notices, which show again; none in between
};

}  // namespace game
