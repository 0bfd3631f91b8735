#pragma once

#include <deque>
#include <functional>
#include <string>
#include <string_view>

#include "game/hubs.h"

namespace game {

// The windows over the city: at most one screen, possibly for a building, with panels over it; or the bar of
// buttons of a tapped building. On top of these come a yes/no question, and messages with an OK button.
// Screens and panels are known by their names in the scene.
class Popups : public GameModule {
 public:
  void open(std::string_view screen, std::string_view building = "");  // in place of whatever is open
  void openOver(std::string_view panel);                               // as the screen, if none is open
  void close();                                                        // the topmost
  void close(std::string_view name);  // if it is open; closing the screen closes all panels, too
  void closeAll();                    // the bar of buttons, too
  bool isOpen() const { return !open_.empty(); }
  bool isOpen(std::string_view name) const;
  Ref<Object> top() const { return isOpen() ? open_.back() : nullptr; }

  void openButtons(std::string_view building);
  void closeButtons();
  bool hasButtons() const { return bool(buttons_); }

  // Nothing is open: the main buttons show, and the ground of the city answers to a tap.
  bool isNothingOpen() const { return !isOpen() && !hasButtons(); }

  const std::string& building() const { return building_; }  // building id; empty for none

  // Asks a yes/no question. It is dropped without an answer when the screen that it was asked over closes, or
  // when `asker` is deleted.
  void ask(std::string_view text, const engine::Receiver* asker, std::function<void()> yes,
           std::function<void()> no = {});
  void answer(bool yes);
  std::string_view question() const;  // empty for none

  // Queues a message with an OK button; the next one shows when it is closed.
  void popInfo(std::string_view text) { infos_.emplace_back(text); }
  void closeInfo();
  std::string_view info() const { return infos_.empty() ? std::string_view() : infos_.front(); }

  void frame();

 private:
  struct Question {
    std::string text;
    std::function<void()> yes, no;
    Ref<Object> over;
    std::weak_ptr<const int> asker;
  };
  void close(size_t from, size_t to);

  List<Object> open_;  // the screen, then the panels over it
  Ref<Object> buttons_;
  std::string building_;
  Question question_;
  std::deque<std::string> infos_;
};

}  // namespace game
