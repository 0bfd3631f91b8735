#pragma once

#include <string_view>

#include "engine/component.h"

namespace game {

// A line of text that scrolls through its frame, `passes` times or without end.
class Marquee : public engine::Component {
 public:
  SCENE(engine::Text, textContent);
  SCENE(float, speed) = 30;  // units a second
  SCENE(bool, endless);

  void run(std::string_view text, int passes);
  bool finished() const { return passesLeft_ <= 0 && !endless; }

  void shown() override { restart(); }
  void eachFrame() override;

 private:
  void restart();

  int passesLeft_ = 0;
};

}  // namespace game
