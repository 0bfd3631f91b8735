#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "game/hubs.h"

namespace game {

// Short messages that appear over any screen and vanish by themselves: one after the other, or several at
// once in a list. `Overlays` draws them.
class Toasts : public GameModule {
 public:
  void push(std::string_view text, Tone tone, double delay);
  void pushFast(std::string_view text);  // in a line of its own, without waiting

  struct Line {
    std::string text;
    Tone tone;
    double left;  // seconds at full strength, then it fades
    double opacity = 1;
  };
  const Line* shown() const { return shown_ ? &line_ : nullptr; }
  const std::vector<Line>& list() const { return list_; }

  void advance(double seconds);

 private:
  struct Message {
    std::string text;
    Tone tone;
    double delay;
  };
  void showFirst();

  std::deque<Message> queue_;  // the first is on show, or waits for its delay
  bool shown_ = false;
  Line line_;
  std::vector<Line> list_;
};

}  // namespace game
