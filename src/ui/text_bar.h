#pragma once

#include <string_view>

#include "engine/component.h"

namespace game {

// A bar that fills, with words over it.
//
//   <use template="TextBar" name="matchBattle" width="90" fill="#d9534f"/>
//   matchBattle->set(0.4, "12:05");
class TextBar : public engine::Component {
 public:
  SCENE(engine::Image, filled);
  SCENE(engine::Text, words);

  void set(double part, std::string_view text);  // 0 empty .. 1 full
};

}  // namespace game
