#pragma once

#include <string>

#include "game/hubs.h"

namespace game {

// A line of text at a building, over a bar if there is something to wait for.
class StatusPanel : public engine::Component {
 public:
  SCENE(Text, countdown);
  SCENE_MAYBE(Image, process);
  SCENE(Colour, quietText) = {};
  SCENE(Colour, quietPlate) = {};

  void update(const std::string& text, float done = 1);
  void rest(const std::string& text);  // text in quiet colours, without a bar

 private:
  void write(const std::string& text, bool runs);
};

}  // namespace game
