#pragma once

#include <cstdint>
#include <string>

#include "engine/component.h"

namespace game {

// What others see of a player; what is empty or 0 has no place in his line.
struct PlayerShown {
  std::string nation = "", name = "";
  int64_t vip = 0;
  std::string brotherhoodIcon = "", brotherhood = "";
  int64_t honor = 0;
};

// Who somebody is, in one line. Names are shown as they were typed.
//
//   <use template="PlayerLine" name="sender"/>
//   sender->fill({.nation = mail["nation"].str(), .name = mail["sender"].str()});
class PlayerLine : public engine::Component {
 public:
  SCENE(engine::Image, nation, brotherhoodIcon);
  SCENE(engine::Text, who, vip, brotherhood);
  SCENE(class Amount, honor);

  void fill(const PlayerShown& player);
};

}  // namespace game
