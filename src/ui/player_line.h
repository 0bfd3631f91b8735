#pragma once

#include <cstdint>
#include <string>

#include "engine/component.h"

namespace game {

// The public data of a player. Empty and 0 members are left out of the line.
struct PlayerShown {
  std::string nation = "", name = "";
  int64_t vip = 0;
  std::string brotherhoodIcon = "", brotherhood = "";
  int64_t honor = 0;
};

// A player in one line: nation, name, VIP level, brotherhood, honour. Markup in names is shown as text.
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
